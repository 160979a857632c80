import { computed, ref, type Ref } from 'vue'
import type { PriceRow } from '@/business/goodsFile/prices'
import { num, type Figure } from '@/domain/bill/units'
import { convertedPrices, pricesBy, type Conversions, type PriceField } from '@/domain/unitPrices'
import type { GoodsForm } from './form'

/** The units that hold smaller ones: their names, how many, and their prices. */
const CONVERTED = [
  { unit: 'salUnitName', field: 'conversion', price: 'salUnitPrice' },
  { unit: 'midUnitName', field: 'midConversion', price: 'midUnitPrice' },
] as const

export type GoodsPrices = ReturnType<typeof usePrices>

/** What the goods costs, in each of its units. */
export function usePrices(goods: Ref<Pick<GoodsForm, 'salUnitName' | 'midUnitName' | keyof Conversions>>) {
  const rows = ref<PriceRow[]>([])
  const conversions = computed((): Conversions => {
    const { conversion, midConversion } = goods.value
    return { conversion: conversion ?? '', midConversion: midConversion ?? '' }
  })
  /** The conversions by which the prices were reckoned. */
  const former = ref(conversions.value)

  /** The price of a unit follows once the unit holds another number of smallest ones; while it is typed, nothing does. */
  function convert() {
    const now = conversions.value
    for (const { unit, field, price } of CONVERTED) {
      if (!goods.value[unit] || !num(now[field]) || num(now[field]) === num(former.value[field])) continue
      rows.value = rows.value.map((row) => convertedPrices(row, price, now))
      former.value = { ...former.value, [field]: now[field] }
    }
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
    /** No price changes with a unit that goes. That of another one in its place follows from the smallest unit's. */
    drop(price: PriceField) {
      rows.value = rows.value.map((row) => (row.typed === price ? { ...row, typed: undefined } : row))
    },
  }
}
