import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { isSameId } from '@/domain/values'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { readVisit, type Visit } from '@/store/visit'
import { readCart, removeCart, useUnanswered } from '@/use/classic/cart'

/** What is sold, taken back, exchanged and handed over on one stop of a vehicle: a cart for each. */
export const KINDS = CLASSIC_KINDS.vehicleSale
const CARTS = KINDS.map(({ cart }) => cart!)
const readCarts = () => Object.fromEntries(CARTS.map((cart) => [cart, readCart(cart)]))

/** The carts of a shop, as they lay when it was left. */
interface KeptCarts extends Visit {
  /** They are the ones that are being filled. */
  isOpen?: boolean
  unanswered?: string
  [cart: string]: unknown
}
type Kept = Record<string, KeptCarts>
const KEPT = 'inStoreCarInfo'
const readKept = () => readStored<Kept>(KEPT) ?? {}

/** All four are sent as one, so the first speaks for them. */
export const useUnansweredSale = () => useUnanswered(CARTS[0]!)

/** Keeps the carts with their shop: other shops use the same four. */
export function keepCarts() {
  const kept = readKept()
  const owner = Object.keys(kept).find((id) => kept[id]!.isOpen) ?? readVisit().customerID ?? ''
  // After a sale or the end of a visit there are none.
  const isThere = CARTS.some((cart) => readStored(cart))
  if (!isThere || !kept[owner]) return
  const carts = { ...kept[owner], ...readCarts(), unanswered: useUnansweredSale().value }
  writeStored(KEPT, { ...kept, [owner]: carts })
}

/** Takes up the carts of a shop where they were left. */
export function takeCarts({ id }: { id: string }) {
  keepCarts()
  const { [id]: own, ...others } = readKept()
  const carts = Object.fromEntries(CARTS.map((cart) => [cart, own?.[cart] ?? []]))
  for (const [cart, list] of Object.entries(carts)) writeStored(cart, { list })
  const unanswered = own?.unanswered
  useUnansweredSale().value = unanswered
  const closed = Object.entries(others).map(([shop, kept]) => [shop, { ...kept, isOpen: false }])
  writeStored(KEPT, {
    ...Object.fromEntries(closed),
    [id]: { ...readVisit(), ...carts, unanswered, isOpen: true },
  })
}

/** The carts have been sold. */
export function finishSale(customerID = '') {
  CARTS.forEach(removeCart)
  const kept = Object.entries(readKept()).filter(([id]) => !isSameId(id, customerID))
  if (kept.length) writeStored(KEPT, Object.fromEntries(kept))
  else removeStored(KEPT)
}
