import { num, UNITS } from '@/domain/bill/units'
import type { CartEntry } from '@/domain/classic/cart'

const goodsIn = (lines: readonly Partial<CartEntry>[]) =>
  lines.map((line) => [line.itemID, ...UNITS.map(({ qty }) => num(line[qty]))].join()).sort()

/** Whether two lists hold the same goods, as much of each, in whatever order. */
export const isSameGoods = (one: readonly Partial<CartEntry>[], other: readonly Partial<CartEntry>[]) =>
  goodsIn(one).join(';') === goodsIn(other).join(';')
