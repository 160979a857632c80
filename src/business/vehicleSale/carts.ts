import type { CartEntry } from '@/domain/classic/cart'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { isSameId } from '@/domain/values'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { putVisitAside, readVisit, takeVisitBack, type Visit } from '@/store/visit'
import { readCart, removeCart, useUnanswered } from '@/use/classic/cart'

/** Their menu tells which of them may be written, and what may be printed. */
export const MENU = 69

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

/** Fills the four carts for a shop. */
function openCarts(id: string, lists: KeptCarts = {}) {
  const carts = Object.fromEntries(CARTS.map((cart) => [cart, lists[cart] ?? []]))
  for (const [cart, list] of Object.entries(carts)) writeStored(cart, { list })
  const { unanswered } = lists
  useUnansweredSale().value = unanswered
  const { [id]: _, ...others } = readKept()
  const closed = Object.entries(others).map(([shop, kept]) => [shop, { ...kept, isOpen: false }])
  writeStored(KEPT, {
    ...Object.fromEntries(closed),
    [id]: { ...readVisit(), ...carts, unanswered, isOpen: true },
  })
}

/** Takes up the carts of a shop where they were left. */
export function takeCarts({ id }: { id: string }) {
  keepCarts()
  openCarts(id, readKept()[id])
}

/**
 * Fills the carts with the goods of a saved sale, which is no part of the open visit. What waits for the same shop
 * gives way only with the user's consent.
 */
export async function placeCopy(sale: Visit, lists: readonly (readonly CartEntry[])[]): Promise<boolean> {
  keepCarts()
  const { customerID = '', customerName = '' } = sale
  const own = readKept()[customerID]
  const isBegun = CARTS.some((cart) => (own?.[cart] as unknown[] | undefined)?.length)
  const text = `${customerName}有未提交的车销单，复制后将被替换，是否继续？`
  if (isBegun && !(await confirm({ title: '提示', text, confirmText: '继续' }))) return false
  putVisitAside(sale)
  openCarts(customerID, Object.fromEntries(CARTS.map((cart, at) => [cart, lists[at]])))
  return true
}

/** The copy was sold, or waits for its shop: the carts of the visit lie open again. */
export function closeCopy() {
  keepCarts()
  takeVisitBack()
  const { customerID: id } = readVisit()
  if (id && readKept()[id]) takeCarts({ id })
}

/** The carts have been sold. Whoever hears of it works with the open visit. */
export function finishSale(customerID = '') {
  takeVisitBack()
  CARTS.forEach(removeCart)
  const kept = Object.entries(readKept()).filter(([id]) => !isSameId(id, customerID))
  if (kept.length) writeStored(KEPT, Object.fromEntries(kept))
  else removeStored(KEPT)
}
