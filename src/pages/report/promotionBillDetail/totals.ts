/*
 * Sums up a saved order by the kinds of its line groups. An order of type DH takes its total from
 * the order itself; others take sold less returned. Either way the sign is dropped. Without
 * `itemDetail` there are no lines to count.
 */
import type { OrderDetail } from '@/api/visitOrders'
import { savedLines } from '@/business/visitOrder/savedOrder'
import { countsOf } from '@/domain/bill/parts'
import { num } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** What was sold, given back and exchanged. */
export function totalsOf({ billType, itemDetail, totalAmt }: OrderDetail) {
  const groups = itemDetail ?? []
  const amountOf = (kind: string) =>
    num(groups.find(({ billPromotionType }) => billPromotionType === kind)?.sumTotalAmt)
  const [sold, returned] = [amountOf('XS'), amountOf('XT')]
  return {
    total: Math.abs(billType === 'DH' ? num(totalAmt) : toFixedRe(sold - returned)),
    sold,
    returned,
    counts: countsOf(groups.flatMap(savedLines), 'billPromotionType', {
      sold: 'XS',
      returned: 'XT',
      exchanged: 'XH',
    }),
  }
}
