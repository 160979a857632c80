import type { OrderDetail } from '@/api/visitOrders'
import { savedLines } from '@/business/visitOrder/savedOrder'
import type { BillLine } from '@/domain/bill/line'
import { sumsText, totalOf } from '@/domain/bill/parts'
import { num } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** What was sold, given back and exchanged. Promotions count as sold, whatever group they stand in. */
export function totalsOf({ billType, itemDetail, totalAmt }: OrderDetail) {
  const groups = itemDetail ?? []
  const amountOf = (kind: string) =>
    num(groups.find(({ billPromotionType }) => billPromotionType === kind)?.sumTotalAmt)
  const countOf = (isCounted: (line: BillLine) => boolean) =>
    sumsText(totalOf(groups.flatMap(savedLines).filter(isCounted)).sums)
  const isOf = (kind: string) => (line: BillLine) => !line.planID && line.billPromotionType === kind

  const [sold, returned] = [amountOf('XS'), amountOf('XT')]
  return {
    total: Math.abs(billType === 'DH' ? num(totalAmt) : toFixedRe(sold - returned)),
    sold,
    returned,
    counts: {
      sold: countOf((line) => !!line.planID || isOf('XS')(line)),
      returned: countOf(isOf('XT')),
      exchanged: countOf(isOf('XH')),
    },
  }
}
