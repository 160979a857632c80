import { textOfAll, withGoodsMaterials, withMaterials } from '@/domain/lineMaterials'
import { toFixedRe } from '@/domain/rounding'
import { settledLine, type BillLine } from './line'
import { amountOf } from './prices'
import { num, UNITS, type Figure, type Prices, type Quantities, type UnitNames } from './units'

/** A promotion: goods that are sold together, in sets. */
export interface Plan {
  planID: string
  planDesc: string
  endDate?: string
  /** Days left. */
  distanceEndDate?: Figure
  /** Price of one set. */
  totalAmt?: Figure
  /** The goods of one set. */
  itemList?: BillLine[] | null
}

/** A promotion-set line: it stands among the sales and holds its goods, multiplied by the sets. */
export interface PlanLine extends BillLine {
  planID: string
  planDesc: string
  qty: number
  itemList: BillLine[]
}

export const isPlanLine = (line: BillLine): line is PlanLine => !!line.planID

/** The goods of a plan keep the quantities of one set beside those of all. */
export function member<G extends Quantities & Prices & { [field: string]: unknown }>(goods: G, sets: number) {
  const perSet = Object.fromEntries(
    UNITS.map(({ qty, perSet }) => [perSet, num(goods[perSet] ?? goods[qty])]),
  )
  const all = Object.fromEntries(
    UNITS.map(({ qty, perSet: field }) => [qty, toFixedRe(perSet[field]! * sets)]),
  )
  const line = { ...goods, ...perSet, ...all }
  return { ...line, amt: amountOf(line) }
}

/** `fields`: what the lines of its bill carry; a line that is there already has them. */
export const planLine = (plan: Plan | PlanLine, sets: number, fields: Partial<BillLine> = {}): PlanLine => ({
  ...(plan as PlanLine),
  ...fields,
  qty: sets,
  totalAmt: num(plan.totalAmt),
  itemList: (plan.itemList ?? []).map((goods) => member(goods, sets)),
})

/** The same with the display materials that its goods bring. */
export function withPlanMaterials(line: PlanLine): PlanLine {
  const itemList = line.itemList.map((goods) =>
    goods.isInitMaterial ? withMaterials(goods, 'picked') : withGoodsMaterials(goods),
  )
  return { ...line, itemList, materialPlacementContent: textOfAll(itemList) }
}

/** The goods of a promotion with what one set holds; where no set is left they were counted for two. */
export function perSetLine<G extends BillLine>(goods: G, sets: number): G {
  const perSet = UNITS.map((unit) => [unit.perSet, toFixedRe(num(goods[unit.qty]) / (sets || 2))])
  return { ...goods, ...Object.fromEntries(perSet) }
}

/** A promotion as a saved bill gives it: its price and its sets have names of their own. */
export interface SavedPlan {
  planID: string
  planDesc?: string
  planTotalAmt?: Figure
  groupCount?: Figure
  planEndDate?: string
  distanceEndDate?: Figure
}

/** The same as it stands in an unfinished bill. Its goods were saved with the quantities of all sets. */
export function planAgain(saved: SavedPlan, goods: readonly BillLine[] = []): PlanLine {
  const { planTotalAmt, groupCount, planEndDate, ...plan } = saved
  const qty = num(groupCount)
  const itemList = goods.map((line) => settledLine(perSetLine(line, qty)))
  return { ...plan, itemList, qty, totalAmt: num(planTotalAmt), endDate: planEndDate } as unknown as PlanLine
}

/** What all sets cost together. */
export const planAmount = ({ totalAmt, qty }: PlanLine) => toFixedRe(num(totalAmt) * qty)

/** What one set holds of a goods: "￥45x2箱 ￥3x1瓶". */
export const perSetText = (goods: BillLine) =>
  UNITS.filter((unit) => goods[unit.name] && num(goods[unit.perSet]))
    .map((unit) => `￥${num(goods[unit.price])}x${num(goods[unit.perSet])}${goods[unit.name]}`)
    .join(' ')

export const perSetQty = (goods: BillLine) =>
  UNITS.filter((unit) => goods[unit.name] && num(goods[unit.perSet]))
    .map((unit) => `${num(goods[unit.perSet])}${goods[unit.name]}`)
    .join(' ')

/** The same of an offered plan, prices before quantities: "45元/箱 3元/瓶 2箱 1瓶". */
export function offerText(goods: UnitNames & Quantities & Prices) {
  const units = UNITS.filter((unit) => goods[unit.name] && num(goods[unit.qty]))
  const prices = units.map((unit) => `${num(goods[unit.price])}元/${goods[unit.name]}`)
  return [...prices, ...units.map((unit) => `${num(goods[unit.qty])}${goods[unit.name]}`)].join(' ')
}
