import { computed, shallowRef } from 'vue'
import { counted, type CartEntry, type CartSums } from '@/domain/classic/cart'
import { withFirstMaterials } from '@/domain/classic/materials'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { onShow } from '@/runtime/page'
import { readPower } from '@/store/session'

interface StoredCart extends Partial<Pick<CartSums, 'amt' | 'saleList'>> {
  list?: CartEntry[]
}

export const readCart = (key: string) => readStored<StoredCart>(key)?.list ?? []

/** Beside the cart, which is always written as a whole. */
const noteKey = (key: string) => `${key}Unanswered`

export function emptyCart(key: string) {
  writeStored(key, { list: [] })
  removeStored(noteKey(key))
}

/** Puts a changed entry back into a cart that another page shows. */
export const replaceInCart = (key: string, at: number, entry: CartEntry) =>
  writeStored(key, { list: readCart(key).map((each, index) => (index === at ? entry : each)) })

/** The bill has been saved. */
export const removeCart = (key: string) => removeStored(key, noteKey(key))

/** What was sent from a cart and had no answer, in words. It outlives the app. */
export function useUnanswered(key: string) {
  const note = shallowRef(readStored<string>(noteKey(key)))
  return computed({
    get: () => note.value,
    set(text) {
      note.value = text
      writeStored(noteKey(key), text)
    },
  })
}

/**
 * An unfinished bill for a page that puts goods into it. Whoever adds goods stores them alone; their sums are kept by
 * the cart's own page.
 */
export function useCart(key: string) {
  const list = shallowRef<readonly CartEntry[]>(readCart(key))
  // Other pages change it too.
  onShow(() => (list.value = readCart(key)))
  return {
    list,
    change(entries: readonly CartEntry[]) {
      list.value = entries
      writeStored(key, { list: entries })
    },
  }
}

/** The same for the page that shows it, with all that it comes to. Not every cart is stored with all of it. */
export function useCountedCart(
  key: string,
  { hasSums = true, hasSaleList = hasSums }: { hasSums?: boolean; hasSaleList?: boolean } = {},
) {
  const cart = shallowRef(counted(readCart(key)))
  const store = () => {
    const { list, amt, saleList } = cart.value
    writeStored(key, { list, ...(hasSums && { amt }), ...(hasSaleList && { saleList }) })
  }
  function change(entries: readonly CartEntry[]) {
    cart.value = counted(entries)
    store()
  }
  onShow(() => {
    const hasMaterials = readPower().isMaterialManage === 'Y'
    change(hasMaterials ? readCart(key).map(withFirstMaterials) : readCart(key))
  })
  return {
    cart,
    list: computed(() => cart.value.list),
    change,
    /** Puts a changed entry back; it is found by its place. */
    replace: (at: number, entry: CartEntry) =>
      change(cart.value.list.map((each, index) => (index === at ? entry : each))),
    insert: (at: number, entry: CartEntry) =>
      change([...cart.value.list.slice(0, at), entry, ...cart.value.list.slice(at)]),
    remove: (isGone: (entry: CartEntry, at: number) => boolean) =>
      change(cart.value.list.filter((entry, at) => !isGone(entry, at))),
  }
}

export type CountedCart = ReturnType<typeof useCountedCart>
