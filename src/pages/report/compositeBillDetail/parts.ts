import type { BillLine } from '@/domain/bill/line'
import type { Plan, PlanLine } from '@/domain/bill/plans'
import { num, UNITS, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** A promotion as a saved bill gives it: its price and its sets have names of their own. */
type SavedPlan = Plan & { planTotalAmt?: Figure; groupCount?: Figure; planEndDate?: string; remark?: string }

/** A bill that was written as a part of another one. */
export interface Part {
  billNo: string
  billType: string
  typeName: string
  billStatus?: string
  billStatusStr?: string
  sumTotalAmt?: Figure
  itemNumber?: Figure
  itemList?: (BillLine | SavedPlan)[] | null
}

export interface CompositeDetail {
  billNo: string
  customerName?: string
  salesmanID?: string
  entryDateTime?: string
  detailList?: Part[] | null
}

const isPlan = (line: BillLine | SavedPlan): line is SavedPlan => !!line.planID

function planLineOf(
  { planTotalAmt, groupCount, planEndDate, ...plan }: SavedPlan,
  billType: string,
): PlanLine {
  const itemList = (plan.itemList ?? []).map((goods) => {
    const perSet = Object.fromEntries(UNITS.map((unit) => [unit.perSet, num(goods[unit.qty])]))
    const amt = toFixedRe(UNITS.reduce((sum, unit) => sum + num(goods[unit.qty]) * num(goods[unit.price]), 0))
    return { ...goods, ...perSet, amt, totalAmt: amt }
  })
  const own = { billType, itemList, totalAmt: num(planTotalAmt), qty: num(groupCount), endDate: planEndDate }
  return { ...plan, ...own } as unknown as PlanLine
}

/** The lines as a cart shows them. */
export const linesOf = ({ billType, itemList }: Part): BillLine[] =>
  (itemList ?? []).map((line) => (isPlan(line) ? planLineOf(line, billType) : { ...line, billType }))

const LETTERS = ['大', '中', '小']

/** "2大5小": goods of different units can't be counted otherwise. */
function quantityText(lines: readonly BillLine[]) {
  const sums = UNITS.map((unit) => toFixedRe(lines.reduce((sum, line) => sum + num(line[unit.qty]), 0)))
  return sums.map((sum, at) => (sum > 0 ? `${sum}${LETTERS[at]}` : '')).join('')
}

/** What was sold, given back, exchanged and handed over. Promotions count as sold, whatever part they stand in. */
export function totalsOf(parts: readonly Part[]) {
  const amountOf = (billType: string) =>
    num(parts.filter((part) => part.billType === billType).at(-1)?.sumTotalAmt)
  const promoted = parts.flatMap(({ itemList }) =>
    (itemList ?? []).filter(isPlan).flatMap((plan) => plan.itemList ?? []),
  )
  const goodsOf = (billType: string) =>
    parts
      .filter((part) => part.billType === billType)
      .flatMap(({ itemList }) => (itemList ?? []).filter((line): line is BillLine => !isPlan(line)))
  const sold = amountOf('XSD')
  const returned = amountOf('XST')
  return {
    sold,
    returned,
    total: Math.abs(toFixedRe(sold - returned)),
    quantities: {
      sold: quantityText([...goodsOf('XSD'), ...promoted]),
      returned: quantityText(goodsOf('XST')),
      exchanged: quantityText(goodsOf('CHD')),
      handedOver: quantityText(goodsOf('HHD')),
    },
  }
}
