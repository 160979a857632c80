import { shallowRef } from 'vue'
import { countLines, type CountLine } from '@/domain/stocktaking'
import { readStored, removeStored } from '@/platform/storage'
import { onUnload } from '@/runtime/page'
import { writeDraft } from '@/store/drafts'

/** What is counted on the older pages, and who counts. */
export interface CountHead {
  warehouseID: string
  warehouseName: string
  warehouseType?: string
  warehouseTypeStr?: string
  salesmanID?: string
  salesmanName?: string
  entryUserID: string
  entryUserName: string
  billType: string
  remark?: string
  /** A saved count that is being changed has all three. */
  type?: number
  isEdit?: boolean
  billNo?: string
  /** The list that is shown first: 1 is what was counted. */
  current?: number
}

/** The unfinished count of the older pages; each user has one. */
export interface OlderCount extends Partial<CountHead> {
  list: readonly CountLine[]
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
}

const KEY = 'inventoryList'

export const readOlderCount = () => readStored<OlderCount>(KEY)
/** Its user finds it again, even after somebody else has used the phone. */
export const keepOlderCount = (count: OlderCount) => writeDraft(KEY, count, 'waits')
export const removeOlderCount = () => removeStored(KEY)

/** The count that waits to go on. What remains of a saved one that was being changed would be booked as a new count. */
export function takeUpOlderCount(): OlderCount | undefined {
  const count = readOlderCount()
  if (count && (count.isEdit || !count.list.length)) {
    removeOlderCount()
    return undefined
  }
  return count
}

/** The counted lines on screen; every change is kept. */
export function useOlderCount() {
  const count = shallowRef<OlderCount>({ list: [] })
  let isClosed = false
  onUnload(() => {
    // Who leaves a saved count as it was doesn't want these lines.
    if (!isClosed && count.value.isEdit) removeOlderCount()
    isClosed = true
  })

  function change(fields: Partial<OlderCount>) {
    // An answer may come when the page, or even its user, has gone.
    if (isClosed) return
    const changed = { ...count.value, ...fields }
    count.value = { ...changed, list: countLines(changed.list) }
    keepOlderCount(count.value)
  }
  return {
    count,
    change,
    begin: (head: CountHead) => change({ ...readOlderCount(), ...head }),
    finish() {
      isClosed = true
      count.value = { ...count.value, list: [] }
      removeOlderCount()
    },
  }
}
