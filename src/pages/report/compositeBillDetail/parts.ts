/*
 * Sums up a composite bill: amounts come from the parts' own sums, counts from their unfolded
 * lines. The total has no sign, so 40.1 sold against 100 returned gives 59.9, and `returned >
 * sold` must tell the direction.
 */
import { linesOf, type SavedPart } from '@/business/compositeBill/savedBill'
import { countsOf } from '@/domain/bill/parts'
import { num } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** What was sold, given back, exchanged and handed over. */
export function totalsOf(parts: readonly SavedPart[]) {
  const amountOf = (billType: string) =>
    num(parts.filter((part) => part.billType === billType).at(-1)?.sumTotalAmt)
  const [sold, returned] = [amountOf('XSD'), amountOf('XST')]
  return {
    total: Math.abs(toFixedRe(sold - returned)),
    sold,
    returned,
    counts: countsOf(parts.flatMap(linesOf), 'billType', {
      sold: 'XSD',
      returned: 'XST',
      exchanged: 'CHD',
      handedOver: 'HHD',
    }),
  }
}
