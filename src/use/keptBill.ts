import { computed, shallowRef, type ShallowRef } from 'vue'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { onStoredElsewhere, removeStored } from '@/platform/storage'
import { onUnload } from '@/runtime/page'
import { GONE } from './unanswered'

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
  /** What it is about, where lines make no sense in a bill about something else. */
  about?(bill: C): unknown
}

/**
 * The unfinished bill of a page that has no customer. It is stored at every change, so that neither a closed page nor a
 * killed app loses a line, and follows what another window of the browser does with it.
 */
export function useKeptBill<C extends { unanswered?: string }>(kept: Kept<C>) {
  const { record, read, keep, list, blank, counted, next, about = () => '' } = kept
  const bill = shallowRef(counted(read() ?? blank)) as ShallowRef<C>
  const showNext = () =>
    void (bill.value = counted({ ...next(bill.value), [list]: [], unanswered: undefined }))

  let isClosed = false
  /** Another window has begun one about something else in its place. */
  let isReplaced = false

  function reread() {
    if (isClosed) return
    const found = read(bill.value)
    isReplaced = !!found && !isSameId(about(found), about(bill.value))
    if (found && !isReplaced) bill.value = counted(found)
    else showNext()
  }
  // Only what is shown changes: two windows would else answer each other for ever.
  onUnload(onStoredElsewhere([record], reread))
  onUnload(() => (isClosed = true))

  /** Answers false when the bill is gone; the user knows by then. Pages above this one may have written into it. */
  function change(fields: Partial<C>, from = read(bill.value) ?? bill.value): boolean {
    // An answer may come when the page, or even its user, has gone.
    if (isClosed) return false
    if (isReplaced) {
      toast(GONE)
      return false
    }
    const changed = { ...from, ...fields }
    // With its last line a bill is another one.
    if (!(changed[list] as readonly unknown[] | undefined)?.length) delete changed.unanswered
    bill.value = counted(changed)
    keep(bill.value)
    return true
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
      if (!isReplaced) removeStored(record)
    },
  }
}
