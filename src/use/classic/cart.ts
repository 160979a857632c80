import { computed, customRef, shallowRef, type Ref } from 'vue'
import { counted, isSet, type CartEntry, type CartSums } from '@/domain/classic/cart'
import type { ClassicKind } from '@/domain/classic/kind'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { settledLine } from '@/domain/classic/line'
import { withItsMaterials } from '@/domain/classic/materials'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { onShow, onUnload } from '@/runtime/page'
import { hold } from '@/runtime/waiting'
import { writeDraft } from '@/store/drafts'
import { readPower } from '@/store/session'

interface StoredCart extends Partial<Pick<CartSums, 'amt' | 'saleList'>> {
  list?: readonly CartEntry[]
}

export const readCart = (key: string) => readStored<StoredCart>(key)?.list ?? []

/** Beside the cart, which is always written as a whole. */
const noteKey = (key: string) => `${key}Unanswered`

/** Who follows a cart, by its key. */
const followers = new Map<string, () => void>()
/** `follow` runs after every change of these carts, and of what is noted beside them. */
export const onCartChange = (keys: readonly string[], follow: () => void) =>
  keys.forEach((key) => followers.set(key, follow))

/** A bill has several kinds of lines; in what is asked here they are alike. */
const kindIn = (cart: string) =>
  Object.values(CLASSIC_KINDS)
    .flat()
    .find((kind) => kind.cart === cart)

/** A cart and what is noted beside it are kept equally long. */
export function keepWithCart(cart: string, key: string, value: unknown) {
  const life = kindIn(cart)?.cartLife
  if (life) writeDraft(key, value, life)
  else writeStored(key, value)
  followers.get(cart)?.()
}
export const writeCart = (key: string, cart: StoredCart) => keepWithCart(key, key, cart)

export function emptyCart(key: string) {
  writeCart(key, { list: [] })
  removeStored(noteKey(key))
}

const hasMaterials = (key: string) => readPower().isMaterialManage === 'Y' && !!kindIn(key)?.hasMaterials

let lastKey = 0
/** The entries, each with a key by which it is found again. None is ever given twice, in whatever bill. */
const withKeys = (entries: readonly CartEntry[]): readonly CartEntry[] =>
  entries.map((entry) => {
    if (entry.keyValue) return entry
    lastKey = Math.max(lastKey + 1, Date.now())
    return { ...entry, keyValue: String(lastKey) }
  })

type Edit = (entries: readonly CartEntry[]) => readonly CartEntry[]

/**
 * A cart after a change of what stands there now: others may have written since a page read it. What goods bring along
 * follows their quantities.
 */
function edited(key: string, edit: Edit): readonly CartEntry[] {
  const former = withKeys(readCart(key))
  const entries = withKeys(edit(former))
  if (!hasMaterials(key)) return entries
  const before = new Map(former.map((entry) => [entry.keyValue, entry]))
  return entries.map((entry) => withItsMaterials(entry, before.get(entry.keyValue)))
}

/** For a page that isn't about the whole cart. Answers its entries. */
export function changeCart(key: string, edit: Edit) {
  const list = edited(key, edit)
  writeCart(key, { list })
  return list
}

/** Answers on their way that will change a cart. */
const awaited = new Set<Promise<unknown>>()
export function awaitAnswer(work: Promise<unknown>) {
  const end = () => void awaited.delete(work)
  awaited.add(work)
  work.then(end, end)
}

/**
 * Before the page opens on which a cart goes on: what is still to come belongs to it. Answers whether the user has waited
 * for it.
 */
export async function isAnswered(): Promise<boolean> {
  return !awaited.size || !!(await hold(Promise.allSettled(awaited).then(() => true)))
}

/** The bill has been saved. */
export function removeCart(key: string) {
  removeStored(key, noteKey(key))
}

/** Whether the bill, as it was begun, may take more of a goods than there is. */
export const mayExceedStock = ({ head }: ClassicKind) =>
  !!head && readStored<Record<string, unknown>>(head[0])?.[head[1]] === 'Y'

const readNote = (key: string) => readStored<string>(noteKey(key))
/** Whether the bill in the cart may have been saved. */
export const isUnanswered = (key: string) => !!readNote(key)

/** What was sent from a cart and had no answer, in words. It outlives the app. */
export const useUnanswered = (key: string): Ref<string | undefined> =>
  customRef((track, trigger) => ({
    get() {
      track()
      return readNote(key)
    },
    set(text) {
      keepWithCart(key, noteKey(key), text)
      trigger()
    },
  }))

/** Once its page has closed, a cart may hold another bill: what comes late changes nothing there. */
function whileOpen(change: (edit: Edit) => void) {
  let isClosed = false
  onUnload(() => (isClosed = true))
  return (edit: Edit) => void (isClosed || change(edit))
}

/**
 * An unfinished bill for a page that puts goods into it. Whoever adds goods stores them alone; their sums are kept by
 * the cart's own page.
 */
export function useCart(key: string) {
  const list = shallowRef<readonly CartEntry[]>([])
  // Other pages change it, too.
  const reread = () => void (list.value = readCart(key))
  reread()
  onShow(reread)
  return { list, change: whileOpen((edit) => (list.value = changeCart(key, edit))) }
}

/** The same for the page that shows it, with all that it comes to. Not every cart is stored with all of it. */
export function useCountedCart(
  key: string,
  { hasSums = true, hasSaleList = hasSums }: { hasSums?: boolean; hasSaleList?: boolean } = {},
) {
  const cart = shallowRef(counted([]))
  const change = whileOpen((edit) => {
    cart.value = counted(edited(key, edit))
    const { list, amt, saleList } = cart.value
    writeCart(key, { list, ...(hasSums && { amt }), ...(hasSaleList && { saleList }) })
  })
  const load = () => change((entries) => entries)
  // A cart may be drawn only after its page was shown.
  load()
  onShow(load)
  return { cart, list: computed(() => cart.value.list), change }
}

export type CountedCart = ReturnType<typeof useCountedCart>

/** Lines of a saved bill may have been paid otherwise than their quantities and prices say. */
export const settleCopied = ({ change }: Pick<CountedCart, 'change'>) =>
  change((entries) => entries.map((each) => (isSet(each) ? each : settledLine(each))))
