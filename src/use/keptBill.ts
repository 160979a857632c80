import { computed, shallowRef, type ShallowRef } from 'vue'
import { onStoredElsewhere } from '@/platform/storage'
import { onUnload } from '@/runtime/page'

interface Kept<C> {
  /** Where it lies on the phone, perhaps among others. */
  record: string
  /** As it is stored now. What the page shows tells which one, where there are several. */
  read(shown?: C): C
  keep(bill: C): void
  /** The bill with what follows from its lines. */
  counted(bill: C): C
  linesOf(bill: C): readonly unknown[] | undefined
}

/**
 * The unfinished bill of a page that has no customer. It is stored at every change, so that neither a closed page nor a
 * killed app loses a line, and follows what another window of the browser does with it.
 */
export function useKeptBill<C extends { unanswered?: string }>({
  record,
  read,
  keep,
  counted,
  linesOf,
}: Kept<C>) {
  const bill = shallowRef(counted(read())) as ShallowRef<C>
  let isClosed = false
  const close = () => void (isClosed = true)
  const reread = () => void (isClosed || (bill.value = counted(read(bill.value))))
  onUnload(close)
  // Only what is shown changes: two windows would else answer each other for ever.
  onUnload(onStoredElsewhere([record], reread))

  function change(fields: Partial<C>, from = bill.value) {
    // An answer may come when the page, or even its user, has gone.
    if (isClosed) return
    const next = { ...from, ...fields }
    // With its last line a bill is another one.
    if (linesOf(bill.value)?.length && !linesOf(next)?.length) delete next.unanswered
    bill.value = counted(next)
    keep(bill.value)
  }

  return {
    bill,
    reread,
    change,
    /** What answers from now on belongs to no bill. */
    close,
    isClosed: () => isClosed,
    /** In words, what was sent of it and had no answer: it may have been saved. */
    unanswered: computed({
      get: () => bill.value.unanswered,
      set: (unanswered) => change({ unanswered } as Partial<C>),
    }),
  }
}
