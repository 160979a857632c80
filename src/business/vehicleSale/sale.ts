import { counted, type CartSums } from '@/domain/classic/cart'
import type { SpotPart } from '@/domain/classic/onTheSpot'
import { readCart } from '@/use/classic/cart'
import { KINDS } from './carts'

/** Where the goods of each cart, and what they come to, stand in the sale that is sent. */
const LISTS = [
  ['saleItemList', 'saleTotalAmt'],
  ['returnItemList', 'returnTotalAmt'],
  ['exchangeItemList', 'exchangeTotalAmt'],
  ['returnMeetItemList', 'returnMeetTotalAmt'],
] as const

/** A cart in which messages count sets as one line. */
const numbered = (sums: CartSums): CartSums => ({
  ...sums,
  list: sums.list.map((entry, at) => ({ ...entry, lineNum: at + 1 })),
})

export const partsOf = (carts: readonly CartSums[]): SpotPart[] =>
  KINDS.map((kind, at) => ({ kind, sums: numbered(carts[at]!) }))

export const readParts = () => partsOf(KINDS.map(({ cart }) => counted(readCart(cart!))))

/** All goods of a sale. A save wants its lists as texts. */
export const saleFields = (parts: readonly SpotPart[], listOf: (goods: readonly object[]) => unknown) =>
  Object.fromEntries(
    LISTS.flatMap(([list, amount], at) => {
      const { saleList, amt } = parts[at]!.sums
      return [
        [list, listOf(saleList)],
        [amount, amt],
      ]
    }),
  )
