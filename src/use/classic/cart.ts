import { computed, customRef, shallowRef, type Ref } from 'vue'
import { counted, isSet, type CartEntry, type CartSums } from '@/domain/classic/cart'
import type { ClassicKind } from '@/domain/classic/kind'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { settledLine } from '@/domain/classic/line'
import { withItsMaterials } from '@/domain/classic/materials'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { onShow } from '@/runtime/page'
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

/** The entries with a changed one in the place of the former, and with what its goods bring now. */
const withChanged = (key: string, list: readonly CartEntry[], at: number, entry: CartEntry) =>
  list.map((each, index) => (index !== at ? each : hasMaterials(key) ? withItsMaterials(entry, each) : entry))

/** Puts a changed entry back into a cart that another page shows. */
export const replaceInCart = (key: string, at: number, entry: CartEntry) =>
  writeCart(key, { list: withChanged(key, readCart(key), at, entry) })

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
  function change(entries: readonly CartEntry[]) {
    list.value = entries
    writeCart(key, { list: entries })
  }
  return {
    list,
    change,
    replace: (at: number, entry: CartEntry) => change(withChanged(key, list.value, at, entry)),
  }
}

/** The same for the page that shows it, with all that it comes to. Not every cart is stored with all of it. */
export function useCountedCart(
  key: string,
  { hasSums = true, hasSaleList = hasSums }: { hasSums?: boolean; hasSaleList?: boolean } = {},
) {
  const cart = shallowRef(counted([]))
  const store = () => {
    const { list, amt, saleList } = cart.value
    writeCart(key, { list, ...(hasSums && { amt }), ...(hasSaleList && { saleList }) })
  }
  function change(entries: readonly CartEntry[]) {
    cart.value = counted(hasMaterials(key) ? entries.map((entry) => withItsMaterials(entry)) : entries)
    store()
  }
  const load = () => change(readCart(key))
  // A cart may be drawn only after its page was shown.
  load()
  onShow(load)
  return {
    cart,
    list: computed(() => cart.value.list),
    change,
    /** Puts a changed entry back; it is found by its place. */
    replace: (at: number, entry: CartEntry) => change(withChanged(key, cart.value.list, at, entry)),
    insert: (at: number, entry: CartEntry) =>
      change([...cart.value.list.slice(0, at), entry, ...cart.value.list.slice(at)]),
    remove: (isGone: (entry: CartEntry, at: number) => boolean) =>
      change(cart.value.list.filter((entry, at) => !isGone(entry, at))),
  }
}

export type CountedCart = ReturnType<typeof useCountedCart>

/** Lines of a saved bill may have been paid otherwise than their quantities and prices say. */
export const settleCopied = ({ list, change }: Pick<CountedCart, 'list' | 'change'>) =>
  change(list.value.map((each) => (isSet(each) ? each : settledLine(each))))
