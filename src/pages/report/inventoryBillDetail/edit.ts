/*
 * Opens a saved stocktaking bill for editing, on one of two pages as the `checkOptimize` power
 * says. On the older page, lines still waiting on the phone are first joined with the saved ones.
 * The result is stored, and the page then gets its head through an event. If the user backs out of
 * a question, no page is opened.
 */
import type { SavedCount } from '@/api/stocktaking'
import {
  keepOlderCount,
  mayReplace,
  olderLine,
  waitingCount,
  type OlderCount,
} from '@/business/stocktaking/olderCount'
import { withSaved } from '@/business/stocktaking/saving'
import { openSheet, takeUpCount } from '@/business/stocktaking/start'
import { isSameId } from '@/domain/values'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { readPower } from '@/store/session'

const STOCKTAKING = 19

const headOf = ({ warehouseID = '', warehouseName = '', remark, billNo, billType }: SavedCount) => ({
  ...{ warehouseID, warehouseName, billNo, billType },
  remark: remark ?? '',
})

/** What the phone has counted of the same warehouse and not saved; undefined when the user keeps it for later. */
async function linesBegun({ billNo, warehouseID }: SavedCount): Promise<OlderCount | undefined> {
  // An empty list means going on with the saved lines alone; `undefined` would stop the edit.
  const none = { list: [] }
  const waiting = waitingCount()
  if (!waiting) return none
  if (!isSameId(waiting.warehouseID, warehouseID)) return (await mayReplace(waiting)) ? none : undefined
  const goesOn = await confirm({
    title: '提示',
    text: `${waiting.warehouseName}有${waiting.list.length}行盘点还没有提交，是否在这张盘点单中继续？`,
    confirmText: '继续',
    cancelText: '重新开始',
    closeOnOverlay: false,
  })
  // No answer is not the same as 重新开始, which gives `false` and drops the waiting lines.
  if (goesOn === undefined) return undefined
  // `known` holds only for the bill it was gathered for, so it goes when the numbers differ.
  return goesOn ? { ...waiting, known: waiting.billNo === billNo ? waiting.known : undefined } : none
}

/** Goes on with a saved count, on the pages that the company uses. An unfinished one gives way only if the user agrees. */
export async function editCount(count: SavedCount, changed: () => void) {
  if (readPower().checkOptimize === 'Y') {
    if (await takeUpCount(headOf(count), async () => count))
      await openSheet(STOCKTAKING, { submitSuccess: changed })
    return
  }

  const { salesmanID = '', salesmanName = '', entryUserID = '', entryUserName = '' } = count
  const people = { salesmanID, salesmanName, entryUserID, entryUserName }
  const head = { ...headOf(count), ...people, type: 2, isEdit: true, current: 1 }
  const begun = await linesBegun(count)
  // `head` is spread last, so the saved bill's number, remark and people win over those of the
  // waiting count.
  const edited = begun && (await withSaved({ ...begun, ...head }, count, olderLine))
  if (!edited) return
  keepOlderCount(edited)
  const page = await navigateTo('/pages/functions/inventory/inventoryExhibition')
  page.emit('defaultParams', head)
}
