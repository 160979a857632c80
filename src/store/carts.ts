import { shallowRef } from 'vue'
import { readStored, writeStored } from '@/platform/storage'

/**
 * The draft of the entry page in use, stored under the key of its bill: either one draft, or one for each supplier.
 * A change makes a new record: a cart of 300 lines is quick as long as only what changed is new.
 */
export const dataInfo = shallowRef<object>({})

type Drafts = Record<string, object>
type Id = string | number

export function getCartData({ desc }: { desc: string }) {
  dataInfo.value = readStored<object>(desc) ?? {}
}

export function getCartDataByID({ desc, id = '' }: { desc: string; id?: Id }) {
  dataInfo.value = readStored<Drafts>(desc)?.[id] ?? {}
}

/** The stored draft stays. */
export function clearCartData() {
  dataInfo.value = {}
}

/** `isSet` makes the record the current draft too; one that was changed in place already is. */
export function setCartData({ desc, data, isSet }: { desc: string; data: object; isSet?: boolean }) {
  writeStored(desc, data)
  if (isSet) dataInfo.value = data
}

export function setCartDataByID(draft: { desc: string; id?: Id; data: object; isSet?: boolean }) {
  const { desc, id, data, isSet } = draft
  if (!id) return
  writeStored(desc, { ...readStored<Drafts>(desc), [id]: data })
  if (isSet) dataInfo.value = data
}
