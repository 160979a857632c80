import type { CompositeCart } from '@/domain/bill/compositeCart'
import { toFixedRe } from '@/domain/rounding'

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
