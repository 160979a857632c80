import { computed, shallowRef, type ShallowRef } from 'vue'
import { removeStored } from '@/platform/storage'
import { onUnload } from '@/runtime/page'

interface Kept<C> {
  /** Where it lies on the phone, perhaps among others. */
  record: string
  /** As it is stored now, if it still is. What the page shows tells which one, where there are several. */
  read(shown?: C): C | undefined
  keep(bill: C): void
  /** The field that holds its lines. */
  list: keyof C
  /** What a page begins with that finds none. */
  blank: C
  /** The bill with what follows from its lines. */
  counted(bill: C): C
  /** What the page goes on with once the bill is sent: another one begins there. */
  next(bill: C): C
}

/**
 * The unfinished bill of a page that has no customer. It is stored at every change, so that neither a closed page nor a
 * killed app loses a line.
 */
export function useKeptBill<C extends { unanswered?: string }>(kept: Kept<C>) {
  const { record, read, keep, list, blank, counted, next } = kept
  const bill = shallowRef(counted(read() ?? blank)) as ShallowRef<C>
  const showNext = () =>
    void (bill.value = counted({ ...next(bill.value), [list]: [], unanswered: undefined }))

  let isClosed = false
  function reread() {
    if (isClosed) return
    const found = read(bill.value)
    if (found) bill.value = counted(found)
    else showNext()
  }
  onUnload(() => (isClosed = true))

  /** Pages above this one may have written into it. */
  function change(fields: Partial<C>, from = read(bill.value) ?? bill.value) {
    // An answer may come when the page, or even its user, has gone.
    if (isClosed) return
    const changed = { ...from, ...fields }
    // With its last line a bill is another one.
    if (!(changed[list] as readonly unknown[] | undefined)?.length) delete changed.unanswered
    bill.value = counted(changed)
    keep(bill.value)
  }

  return {
    bill,
    reread,
    change,
    /** In words, what was sent of it and had no answer: it may have been saved. */
    unanswered: computed({
      get: () => bill.value.unanswered,
      set: (unanswered) => change({ unanswered } as Partial<C>),
    }),
    /** It is saved, and its page about to close. Only for a bill that has the record to itself. */
    finish() {
      showNext()
      isClosed = true
      removeStored(record)
    },
  }
}
