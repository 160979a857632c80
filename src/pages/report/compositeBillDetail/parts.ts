import { isPlan, type SavedPart } from '@/business/compositeBill/savedBill'
import type { BillLine } from '@/domain/bill/line'
import { num, UNITS } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

const LETTERS = ['大', '中', '小']

/** "2大5小": goods of different units can't be counted otherwise. */
function quantityText(lines: readonly BillLine[]) {
  const sums = UNITS.map((unit) => toFixedRe(lines.reduce((sum, line) => sum + num(line[unit.qty]), 0)))
  return sums.map((sum, at) => (sum > 0 ? `${sum}${LETTERS[at]}` : '')).join('')
}

/** What was sold, given back, exchanged and handed over. Promotions count as sold, whatever part they stand in. */
export function totalsOf(parts: readonly SavedPart[]) {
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
