/*
 * Turns the sums of what is owed and what is paid in advance into two tiles, worded for customers
 * or suppliers. While the sums are missing, both tiles are still returned, so the layout has its
 * places.
 */
import type { BalanceSums } from '@/api/balances'
import type { FigureTile } from '@/components/report/FigureTiles.vue'

const [OWED, IN_ADVANCE] = [1, 2]

/** With how many something is open, and how much. */
export function balanceTiles(
  sums: BalanceSums | undefined,
  partner: 'customer' | 'supplier',
): FigureTile<number>[] {
  const isCustomer = partner === 'customer'
  const figure = (amount: BalanceSums['arrearTotalAmt']) =>
    sums && (isCustomer ? `${amount || 0}元` : `￥${amount || 0}`)
  // Without sums the count is a dash, as in "应收(–家)"; with sums, a missing count becomes 0.
  const label = (name: string, count: BalanceSums['arrearCount']) => `${name}(${sums ? count || 0 : '–'}家)`
  return [
    {
      value: OWED,
      label: label(isCustomer ? '应收' : '应付', sums?.arrearCount),
      figure: figure(sums?.arrearTotalAmt),
      color: 'red',
    },
    {
      value: IN_ADVANCE,
      label: label(isCustomer ? '预收' : '预付', sums?.prePayCount),
      figure: figure(sums?.prePayTotalAmt),
      color: 'blue',
    },
  ]
}
