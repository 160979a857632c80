import { computed, ref, type Ref } from 'vue'
import { COST, type PriceRow } from '@/business/goodsFile/prices'
import { num, type Figure } from '@/domain/bill/units'
import { mergeEdit, mergeRows } from '@/domain/mergeEdit'
import { convertedPrices, pricesBy, type Conversions, type PriceField } from '@/domain/unitPrices'
import type { GoodsForm } from './form'

/** The units that hold smaller ones: their names, how many, and their prices. */
const CONVERTED = [
  { unit: 'salUnitName', field: 'conversion', price: 'salUnitPrice' },
  { unit: 'midUnitName', field: 'midConversion', price: 'midUnitPrice' },
] as const

export type GoodsPrices = ReturnType<typeof usePrices>

/** Prices, and the conversions by which they were reckoned. */
interface Reckoned {
  rows: PriceRow[]
  by: Conversions
}
export const conversionsOf = ({
  conversion,
  midConversion,
}: Pick<GoodsForm, keyof Conversions>): Conversions => ({
  conversion: conversion ?? '',
  midConversion: midConversion ?? '',
})

/** The price of a unit follows once the unit holds another number of smallest ones. */
const reckon = ({ rows, by }: Reckoned, now: Conversions) =>
  CONVERTED.filter(({ field }) => num(now[field]) && num(now[field]) !== num(by[field])).reduce(
    (list, { price }) => list.map((row) => convertedPrices(row, price, now)),
    rows,
  )

/** What the goods costs, in each of its units. */
export function usePrices(goods: Ref<Pick<GoodsForm, 'salUnitName' | 'midUnitName' | keyof Conversions>>) {
  const rows = ref<PriceRow[]>([])
  const conversions = computed(() => conversionsOf(goods.value))
  /** The conversions by which the prices were reckoned. */
  const former = ref(conversions.value)

  /** While a number is typed, no price follows. */
  function convert() {
    const now = { ...former.value }
    for (const { unit, field } of CONVERTED)
      if (goods.value[unit] && num(conversions.value[field])) now[field] = conversions.value[field]
    rows.value = reckon({ rows: rows.value, by: former.value }, now)
    former.value = now
  }

  return {
    rows,
    conversions,
    former,
    convert,
    open(given: PriceRow[], reckonedBy = conversions.value) {
      rows.value = given
      former.value = reckonedBy
      convert()
    },
    change({ columnName }: PriceRow, field: PriceField, typed: Figure) {
      const prices = { ...pricesBy(field, typed, conversions.value), typed: field }
      rows.value = rows.value.map((row) => (row.columnName === columnName ? { ...row, ...prices } : row))
      former.value = conversions.value
    },
    /** What an edit saves: the prices that the user has changed, and the others as they stand now. */
    merge(opened: Reckoned, current: Reckoned) {
      const edited = { rows: rows.value, by: former.value }
      const by = mergeEdit(opened.by, edited.by, current.by)
      const now = reckon(current, by)
      // The cost of stored goods is changed by itself, and stands there already.
      const typed = reckon(edited, by).map(
        (row) => (row.columnName === COST && now.find(({ columnName }) => columnName === COST)) || row,
      )
      return mergeRows(reckon(opened, by), typed, now, 'columnName')
    },
    /** No price changes with a unit that goes. That of another one in its place follows from the smallest unit's. */
    drop(price: PriceField) {
      rows.value = rows.value.map((row) => (row.typed === price ? { ...row, typed: undefined } : row))
    },
  }
}
