import { toShopPoint } from '@/api/visits'
import { counted, type CartSums } from '@/domain/classic/cart'
import type { SpotPart } from '@/domain/classic/onTheSpot'
import { offsetDistance } from '@/domain/distance'
import { toGcj02 } from '@/domain/gcj02'
import { locate } from '@/platform/location'
import { readPower } from '@/store/session'
import type { Visit } from '@/store/visit'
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

/**
 * Whether the user has gone too far from where he signed in to sell there. A copied sale has no such place, and nobody
 * is held up because the phone doesn't know where it is.
 */
export async function isTooFar({ singeLongitude, singeLatitude }: Visit): Promise<boolean> {
  const { isAllowOffsetDistance, offsetDistance: limit } = readPower()
  const isLimited = isAllowOffsetDistance === 'Y' && Number(limit) > 0
  if (!isLimited || !Number(singeLongitude) || !Number(singeLatitude)) return false
  const here = await locate()
    .then((fix) => toShopPoint(toGcj02(fix)))
    .catch(() => undefined)
  if (!here) return false
  const { longitude, latitude } = here
  const distance = offsetDistance(
    Number(singeLongitude),
    Number(singeLatitude),
    Number(longitude),
    Number(latitude),
  )
  return distance > Number(limit)
}
