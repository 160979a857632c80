import type { SavedCountLine } from '@/api/stocktaking'
import { areSaid, COUNT_RESULTS, countLines, type CountLine } from '@/domain/stocktaking'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { useKeptBill } from '@/use/keptBill'
import { keepCount, nextCount, type OwnCount } from './saving'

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
export interface OlderCount extends OwnCount, Partial<CountHead> {
  list: readonly CountLine[]
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
}

const KEY = 'inventoryList'

const readOlderCount = () => readStored<OlderCount>(KEY)
export const keepOlderCount = (count: OlderCount) => keepCount(KEY, count)
export const removeOlderCount = () => removeStored(KEY)

/** A line of a saved count as these pages have it. */
export const olderLine = (line: SavedCountLine): CountLine & { profitAndlossStr?: string } => ({
  ...line,
  profitAndlossStr: line.profitAndlossStatus && COUNT_RESULTS[line.profitAndlossStatus],
})

/** Lines of a new count, or corrections to a saved one. */
const hasUnsaved = ({ list, isEdit, known }: OlderCount) =>
  isEdit ? !areSaid(known?.lines ?? {}, list) : list.length > 0

/** What the user has begun and not saved. */
export function waitingCount(): OlderCount | undefined {
  const count = readOlderCount()
  return count && hasUnsaved(count) ? count : undefined
}

/** It gives way to another count only when the user agrees. */
export async function mayReplace({ warehouseName = '', list }: OlderCount): Promise<boolean> {
  const text = `${warehouseName}有${list.length}行盘点还没有提交，继续将清空这些商品，是否继续？`
  return !!(await confirm({ title: '提示', text, confirmText: '继续' }))
}

/** The counted lines on screen; every change is kept. */
export function useOlderCount() {
  const { bill: count, ...kept } = useKeptBill<OlderCount>({
    ...{ record: KEY, read: readOlderCount, keep: keepOlderCount, list: 'list', blank: { list: [] } },
    counted: (changed) => ({ ...changed, list: countLines(changed.list) }),
    next: nextCount,
  })
  return {
    ...kept,
    count,
    /** Corrections to a saved count aren't offered on the page where new ones begin. */
    hasCorrections: () => !!count.value.isEdit && hasUnsaved(count.value),
  }
}
