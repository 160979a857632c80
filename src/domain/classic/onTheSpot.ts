import { num } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { cartProblem, isSet, type CartEntry, type CartSums } from './cart'
import type { ClassicKind, ClassicRights } from './kind'

/** Goods that change hands in the shop or at the counter, of one kind: sold, given back, exchanged, owed. */
export interface SpotPart {
  kind: ClassicKind
  sums: CartSums
}

/** What the customer pays; below 0 he gets money back. */
export const spotTotal = (parts: readonly SpotPart[]) =>
  toFixedRe(
    parts.reduce((total, { kind, sums }) => {
      if (kind.isBarter) return total
      return total + (kind.billType === 'XST' ? -sums.amt : sums.amt)
    }, 0),
  )

const isWithoutPrice = (entry: CartEntry) =>
  !isSet(entry) &&
  entry.isLargess === 'Z' &&
  !(num(entry.salUnitPrice) + num(entry.midUnitPrice) + num(entry.invUnitPrice))

/** What stands against handing the goods over, in words. Some bills sell nothing for 0, if the enterprise forbids it. */
export function spotProblem(
  parts: readonly SpotPart[],
  rights: ClassicRights,
  { isPriceNeeded = false } = {},
): string | undefined {
  if (parts.every(({ sums }) => !sums.list.length)) return '无数据，请先加入购物车'
  for (const { kind, sums } of parts)
    for (const entry of sums.list) {
      const problem = cartProblem([entry], kind, rights)
      if (problem) return `${kind.text}中${problem}`
      const isChecked = isPriceNeeded && kind.billType === 'XSD' && rights.isAllowPriceIsZero === 'N'
      if (isChecked && isWithoutPrice(entry))
        return `${kind.text}中第${entry.lineNum}行商品"${entry.itemName}"价格不允许为0`
    }
  return undefined
}
