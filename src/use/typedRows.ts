import type { BillId } from '@/api/bills'
import { getNowFormatDate } from '@/domain/dates'
import { readStored } from '@/platform/storage'
import { onUnload } from '@/runtime/page'
import { writeDraft } from '@/store/drafts'

const KEY = 'typedRows'

interface Kept<T> {
  day: string
  /** The bill's own lines, over which it was typed. */
  lines: string
  typed: T
}

/** Any other sale changes what there is of a goods. */
const textOf = (lines: unknown) =>
  JSON.stringify(lines, (field, value) => (field.startsWith('availableQty') ? undefined : value))

/**
 * What the user finds of a saved bill's goods: more or less than it says. A killed app and an ended session lose nothing
 * of it that day; it ends with its page.
 */
export function useTypedRows<T>({ billType, billNo }: BillId) {
  const id = `${billType}/${billNo}`
  const day = getNowFormatDate(new Date())
  const keptToday = () =>
    Object.fromEntries(
      Object.entries(readStored<Record<string, Kept<T>>>(KEY) ?? {}).filter(([, kept]) => kept.day === day),
    )
  const write = (kept?: Kept<T>) => writeDraft(KEY, { ...keptToday(), [id]: kept }, 'untilLogout')

  let lines: string | undefined
  let isTyped = false
  function forget() {
    if (isTyped) write()
    isTyped = false
  }
  onUnload((isSessionOver) => isSessionOver || forget())

  return {
    /** The bill was read. The first time this answers what was left there, if its lines are still the same. */
    begin(read: unknown): T | undefined {
      const isFirst = lines === undefined
      // What stands on the page was typed over the former ones.
      if (!isTyped) lines = textOf(read)
      const left = isFirst ? keptToday()[id] : undefined
      if (!left) return undefined
      isTyped = true
      if (left.lines === lines) return left.typed
      forget()
      return undefined
    },
    keep(typed: T) {
      isTyped = true
      write({ day, lines: lines!, typed })
    },
    forget,
  }
}
