import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import { isPlanLine } from '@/domain/bill/plans'
import { toFixedRe } from '@/domain/rounding'

/** Sales as the server takes them: the goods of a promotion stand in its place, and all lines are counted anew. */
export const flatSales = (lines: readonly BillLine[]): BillLine[] =>
  lines
    .flatMap((line) =>
      isPlanLine(line)
        ? line.itemList.map((goods) => ({
            ...goods,
            planID: line.planID,
            planDesc: line.planDesc,
            ...(line.remark && { remark: line.remark }),
          }))
        : [line],
    )
    .map((line, index) => ({ ...line, lineNum: index + 1 }))

/** Sales and returns that are settled apart, each with its amount. */
export interface BillPart {
  text: string
  /** What the server calls the part: "A" the sales, "B" the returns. */
  paymentBillType: 'A' | 'B'
  amount: number
  isReceivable: boolean
}

export const billParts = ({ saleTotalAmt = 0, returnTotalAmt = 0 }: CompositeCart): BillPart[] => [
  { text: '销售应收', paymentBillType: 'A', amount: saleTotalAmt, isReceivable: true },
  { text: '退货应付', paymentBillType: 'B', amount: returnTotalAmt, isReceivable: false },
]

/** The totals of the whole bill, whichever part is on screen. */
export function wholeAmounts({ saleTotalAmt = 0, returnTotalAmt = 0 }: CompositeCart) {
  const totalAmtAll = toFixedRe(saleTotalAmt - returnTotalAmt)
  return { totalAmt: Math.abs(totalAmtAll), totalAmtAll }
}
