import type { CartEntry } from '@/domain/classic/cart'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { isSameId } from '@/domain/values'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { writeDraft } from '@/store/drafts'
import { putVisitAside, readVisit, takeVisitBack, type Visit } from '@/store/visit'
import type { BeforeCopy } from '@/use/bill'
import { onCartChange, readCart, removeCart, useUnanswered, writeCart } from '@/use/classic/cart'

/** Their menu tells which of them may be written, and what may be printed. */
export const MENU = 69

/** What is sold, taken back, exchanged and handed over on one stop of a vehicle: a cart for each. */
export const KINDS = CLASSIC_KINDS.vehicleSale
const CARTS = KINDS.map(({ cart }) => cart!)
const readCarts = () => Object.fromEntries(CARTS.map((cart) => [cart, readCart(cart)]))

/** The carts of a shop. */
interface KeptCarts extends Visit {
  /** They are the ones that are being filled. */
  isOpen?: boolean
  unanswered?: string
  [cart: string]: unknown
}
type Kept = Record<string, KeptCarts>
const KEPT = 'inStoreCarInfo'
const readKept = () => readStored<Kept>(KEPT) ?? {}
const writeKept = (kept: Kept) => writeDraft(KEPT, kept, 'waits')

/** All four are sent as one, so the first speaks for them. */
export const useUnansweredSale = () => useUnanswered(CARTS[0]!)

/**
 * Other shops use the same four carts, and they end with the visit and the session. So they are also kept with their
 * shop, as they are after every change.
 */
onCartChange(CARTS, () => {
  const kept = readKept()
  const owner = Object.keys(kept).find((id) => kept[id]!.isOpen)
  // What was sold belongs to no shop any more.
  if (!owner) return
  const carts = { ...kept[owner], ...readCarts(), unanswered: useUnansweredSale().value }
  writeKept({ ...kept, [owner]: carts })
})

/** Fills the four carts for a shop. */
function openCarts(id: string, lists: Partial<KeptCarts> = {}) {
  const closed = Object.entries(readKept()).map(([shop, kept]) => [shop, { ...kept, isOpen: false }])
  writeKept({ ...Object.fromEntries(closed), [id]: { ...readVisit(), isOpen: true } })
  for (const cart of CARTS) writeCart(cart, { list: (lists[cart] as CartEntry[] | undefined) ?? [] })
  useUnansweredSale().value = lists.unanswered
}

/** Takes up the carts of a shop where they were left. */
export const takeCarts = ({ id }: { id: string }) => openCarts(id, readKept()[id])

/**
 * Fills the carts with the goods of a saved sale, which is no part of the open visit. What waits for the same shop
 * gives way only with the user's consent.
 */
export async function placeCopy(
  sale: Visit,
  lists: readonly (readonly CartEntry[])[],
  first?: BeforeCopy,
): Promise<boolean> {
  const { customerID = '', customerName = '' } = sale
  const own = readKept()[customerID]
  const isBegun = CARTS.some((cart) => (own?.[cart] as unknown[] | undefined)?.length)
  const text = `${customerName}有未提交的车销单，复制后将被替换，是否继续？`
  if (isBegun && !(await confirm({ title: '提示', text, confirmText: '继续' }))) return false
  await first?.()
  putVisitAside(sale)
  openCarts(customerID, Object.fromEntries(CARTS.map((cart, at) => [cart, lists[at]])))
  return true
}

/** The copy was sold, or waits for its shop: the carts of the visit lie open again. */
export function closeCopy() {
  takeVisitBack()
  const { customerID: id } = readVisit()
  if (id && readKept()[id]) takeCarts({ id })
}

/** The carts have been sold. Whoever hears of it works with the open visit. */
export function finishSale(customerID = '') {
  takeVisitBack()
  CARTS.forEach(removeCart)
  const kept = Object.entries(readKept()).filter(([id]) => !isSameId(id, customerID))
  if (kept.length) writeKept(Object.fromEntries(kept))
  else removeStored(KEPT)
}
