import { toFixedRe } from '@/domain/rounding'

interface Rule<R> {
  /** The most that a row takes; a row may also have to give, below 0. */
  cap(row: R): number
  /** The row that is filled before the others. */
  first?(row: R): boolean
}

/**
 * Spreads an amount over rows and gives a share for each, in row order. Each row is filled to its cap before the
 * next one gets anything; a row that has to give makes room in the others. What no row can take is left over.
 */
export function spread<R>(
  rows: readonly R[],
  amount: number,
  { cap, first = () => false }: Rule<R>,
): number[] {
  const caps = rows.map((row) => toFixedRe(cap(row)))
  const order = rows.map((row, index) => ({ index, isFirst: first(row) }))
  order.sort((a, b) => Number(b.isFirst) - Number(a.isFirst) || a.index - b.index)

  const shares = caps.map((most) => (amount > 0 ? Math.min(0, most) : 0))
  let left = toFixedRe(amount - shares.reduce((sum, share) => sum + share, 0))
  for (const { index } of order) {
    const share = Math.min(left, caps[index]! - shares[index]!)
    if (share <= 0) continue
    shares[index] = toFixedRe(shares[index]! + share)
    left = toFixedRe(left - share)
  }
  return shares
}
