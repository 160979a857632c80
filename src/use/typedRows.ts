import type { BillId } from '@/api/bills'
import { getNowFormatDate } from '@/domain/dates'
import { readStored } from '@/platform/storage'
import { onUnload } from '@/runtime/page'
import { writeDraft } from '@/store/drafts'

const KEY = 'typedRows'
/** A tap is answered first: hundreds of rows take a while to write. */
const PAUSE = 100

interface Kept<T> {
  day: string
  /** The bill's own lines, over which it was typed. */
  lines: string
  typed: T
}

/** Any other sale changes what there is of a goods. */
const textOf = (lines: unknown = []) =>
  JSON.stringify(lines, (field, value) => (field.startsWith('availableQty') ? undefined : value))

/**
 * What the user finds of a saved bill's goods: more or less than it says. A killed app and an ended session lose nothing
 * of it that day; it ends with its page.
 */
export function useTypedRows<T>({ billType, billNo }: BillId) {
  const id = `${billType}/${billNo}`
  const today = () => getNowFormatDate(new Date())
  const keptToday = () =>
    Object.fromEntries(
      Object.entries(readStored<Record<string, Kept<T>>>(KEY) ?? {}).filter(([, { day }]) => day === today()),
    )
  const write = (kept?: Kept<T>) => writeDraft(KEY, { ...keptToday(), [id]: kept }, 'untilLogout')

  /** The bill's lines as they were read last, and those over which the user types. */
  let read: string | undefined
  let lines: string | undefined
  let isTyped = false
  let timer: ReturnType<typeof setTimeout> | undefined
  function forget() {
    // What was left there waits until the bill can be read.
    if (read === undefined) return
    clearTimeout(timer)
    write()
    isTyped = false
    lines = read
  }
  onUnload((isSessionOver) => isSessionOver || forget())

  return {
    /** The bill was read. The first time this answers what was left there, if its lines are still the same. */
    begin(found: unknown): T | undefined {
      const isFirst = read === undefined
      read = textOf(found)
      // What stands on the page was typed over the former ones.
      if (!isTyped) lines = read
      const left = isFirst ? keptToday()[id] : undefined
      if (left?.lines !== read) return undefined
      isTyped = true
      return left.typed
    },
    keep(typed: T) {
      isTyped = true
      clearTimeout(timer)
      timer = setTimeout(() => write({ day: today(), lines: lines!, typed }), PAUSE)
    },
    forget,
  }
}
