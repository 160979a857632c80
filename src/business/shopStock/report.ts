import type { ListedGoods } from '@/api/classicGoods'
import type { ReportDetail } from '@/api/shopStock'
import { num, qtyText, UNITS, type QtyField, type Quantities, type UnitNames } from '@/domain/bill/units'
import type { ClassicLine } from '@/domain/classic/line'
import { toFixedRe } from '@/domain/rounding'
import { isSameId } from '@/domain/values'

type Counted = Record<QtyField, number>

/** How much of a goods a shop has of one flavour and production date. */
export interface CountedPart extends Counted {
  flavorID: string
  flavorDesc: string
  productionDate: string
  remark: string
  unitQtyFormat: string
}

/** A goods of a stock report; all its parts together. */
export interface CountedGoods extends ListedGoods, UnitNames, Counted {
  unitQtyFormat: string
  appendList: CountedPart[]
}

const sumOf = (parts: readonly Quantities[]) =>
  Object.fromEntries(
    UNITS.map(({ qty }) => [qty, toFixedRe(parts.reduce((sum, part) => sum + num(part[qty]), 0))]),
  ) as Counted

/** The goods with these parts; those of the same flavour and date become one, in the place of the first. */
function withParts(goods: ListedGoods & UnitNames, parts: readonly CountedPart[]): CountedGoods {
  const told = <T extends Counted>(part: T) => ({ ...part, unitQtyFormat: qtyText({ ...goods, ...part }) })
  const merged = new Map<string, CountedPart>()
  for (const part of parts) {
    const key = `${part.flavorID} ${part.productionDate}`
    const first = merged.get(key)
    merged.set(key, told({ ...(first ?? part), ...sumOf(first ? [first, part] : [part]) }))
  }
  const appendList = [...merged.values()]
  return { ...goods, ...told(sumOf(appendList)), appendList }
}

/** The goods after something was entered: anew, or in place of the part that was opened. */
export function withEntered(
  goods: ListedGoods & Partial<CountedGoods>,
  entered: ClassicLine,
  at?: number,
): CountedGoods {
  const { flavorID = '', flavorDesc = '', productionDate = '', remark = '' } = entered
  const { salUnitName, midUnitName, invUnitName, salUnitConversion, midUnitConversion } = entered
  const units = { salUnitName, midUnitName, invUnitName, salUnitConversion, midUnitConversion }
  const part = { flavorID, flavorDesc, productionDate, remark, ...sumOf([entered]), unitQtyFormat: '' }
  const parts = goods.appendList ?? []
  if (at !== undefined)
    return withParts(
      { ...goods, ...units },
      parts.map((each, index) => (index === at ? part : each)),
    )
  // What was noted last of the same goods holds.
  const noted = parts.map((each) =>
    each.flavorID === flavorID && each.productionDate === productionDate ? { ...each, remark } : each,
  )
  return withParts({ ...goods, ...units }, [...noted, part])
}

export const withoutPart = (goods: CountedGoods, at: number) =>
  withParts(
    goods,
    goods.appendList.filter((_, index) => index !== at),
  )

/** The list with this goods as it is now; without parts it leaves, and a new one comes last. */
export function withGoods(list: readonly CountedGoods[], goods: CountedGoods): CountedGoods[] {
  const isThis = ({ itemID }: CountedGoods) => isSameId(itemID, goods.itemID)
  if (!goods.appendList.length) return list.filter((each) => !isThis(each))
  return list.some(isThis) ? list.map((each) => (isThis(each) ? goods : each)) : [...list, goods]
}

/** What goes to the server: one row for each part. */
export const detailsOf = (list: readonly CountedGoods[]) =>
  list.flatMap(({ itemID: itemId, appendList }) =>
    appendList.map(
      ({
        productionDate: manufactureDate,
        flavorID: flavorId,
        remark,
        salUnitQty,
        midUnitQty,
        invUnitQty,
      }) => ({
        ...{ itemId, manufactureDate, salUnitQty, midUnitQty, invUnitQty, flavorId, remark },
      }),
    ),
  )

const NO_DATE = '0001-01-01'

/** A stored report by goods, in the order of their first rows. Nothing is merged: it shows what was sent. */
export function goodsIn(details: readonly ReportDetail[]): CountedGoods[] {
  const found = new Map<string, CountedGoods>()
  for (const detail of details) {
    const { itemId, manufactureDate, flavorId, flavorDesc, remark, unitDesc } = detail
    const part: CountedPart = {
      ...sumOf([detail]),
      flavorID: flavorId ?? '',
      flavorDesc: flavorDesc ?? '',
      productionDate: !manufactureDate || manufactureDate === NO_DATE ? '' : manufactureDate,
      remark: remark ?? '',
      unitQtyFormat: detail.unitQtyFormat || qtyText(detail),
    }
    const first = found.get(itemId)
    const appendList = [...(first?.appendList ?? []), part]
    const goods = first ?? {
      ...detail,
      itemID: itemId,
      itemName: detail.itemName ?? '',
      itemSpec: unitDesc ?? '',
    }
    const sums = sumOf(appendList)
    found.set(itemId, { ...goods, ...sums, unitQtyFormat: qtyText({ ...goods, ...sums }), appendList })
  }
  return [...found.values()]
}
