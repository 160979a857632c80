import {
  fetchCount,
  findOpenCount,
  listBooks,
  startCount,
  type SavedCount,
  type SavedCountLine,
} from '@/api/stocktaking'
import { counted, withBooks, withDateCount, type CountLine } from '@/domain/stocktaking'
import { isSameId } from '@/domain/values'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { markPlace } from '@/runtime/stack'
import { hold } from '@/runtime/waiting'
import { asksToGoOn, leftOver, withSaved } from './saving'
import { keepSheet, linesOf, readSheet, type CountSheet } from './sheet'

type Warehouse = Pick<CountSheet, 'warehouseName' | 'isOverOut' | 'isOverInv'> & { warehouseID: string }

/** A line of a saved count as the sheet has it. */
export const sheetLine = (line: SavedCountLine): CountLine =>
  withDateCount({
    ...counted({
      ...line,
      availableQty: line.availableQtyShow,
      availableQtyFormat: line.availableQtyFormatShow,
      itemSpec: line.newItemSpec,
      productDateList: [],
    }),
    isNotEdit: true,
  })

/** A count that nobody has saved gives way to another one only when the user agrees. */
async function mayReplace(): Promise<boolean> {
  const sheet = readSheet()
  const { length } = linesOf(sheet)
  if (!length) return true
  const text = `${sheet.warehouseName ?? ''}有${length}行盘点还没有保存，继续将清空这些商品，是否继续？`
  return !!(await confirm({ title: '提示', text, confirmText: '继续' }))
}

/**
 * What the phone has counted for a bill that has ended without it, and what goes on in the count that comes now.
 * Undefined when the user would rather keep another one, or has gone.
 */
async function linesToTakeAlong({ warehouseID }: CountSheet): Promise<readonly CountLine[] | undefined> {
  const former = readSheet()
  const own = { ...former, list: linesOf(former) }
  if (own.list.length && own.billNo && isSameId(own.warehouseID, warehouseID)) {
    const left = await hold(leftOver(own))
    if (!left?.length) return left
    const goesOn = await asksToGoOn(own, left)
    if (goesOn === undefined) return undefined
    if (goesOn) return left
  }
  return (await mayReplace()) ? [] : undefined
}

/** They are compared with what the books say by now. Undefined when the user has gone. */
async function inBooks(lines: readonly CountLine[], warehouseID: string) {
  if (!lines.length) return []
  const rows = await hold(listBooks(warehouseID))
  return rows && withBooks(lines, rows)
}

/**
 * Puts a count that the server knows onto the sheet: what was saved of it, together with what the phone has. Answers
 * false when the user keeps another count, or has gone.
 */
export async function takeUpCount(
  fields: CountSheet & { billNo: string; warehouseID: string },
  load: () => Promise<SavedCount>,
): Promise<boolean> {
  const { warehouseID, warehouseName } = fields
  const former = readSheet()
  const list = linesOf(former)
  const isBegun = former.billNo === fields.billNo && list.length > 0
  const left = isBegun ? [] : await linesToTakeAlong(fields)
  const taken = left && (await inBooks(left, warehouseID))
  if (!taken) return false
  const own: CountSheet = isBegun
    ? { ...former, warehouseID, warehouseName, list, counting: undefined }
    : { ...fields, list: taken }
  const saved = await hold(load()).catch((error) => {
    // What was begun can go on without: it is read again before it is sent.
    if (!isBegun) throw error
    return null
  })
  if (saved === undefined) return false
  const count = saved ? await withSaved(own, saved, sheetLine) : own
  if (count) keepSheet({ ...count, from: 'report' })
  return !!count
}

/** A sheet for a warehouse that nobody is counting; its count begins at once where lines go on in it. */
async function beginSheet(warehouse: Warehouse): Promise<boolean> {
  const left = await linesToTakeAlong(warehouse)
  if (!left) return false
  const { warehouseID, warehouseName } = warehouse
  const isStillHere = markPlace()
  const { billNo } = left.length ? await startCount({ warehouseID, warehouseName }) : { billNo: '' }
  // Nothing moves there any more.
  const list = isStillHere() && (await inBooks(left, warehouseID))
  if (!list) return false
  keepSheet({
    ...readSheet(),
    ...warehouse,
    ...{ from: 'functions', remark: '', billNo, list },
    ...{ counting: undefined, known: undefined, unanswered: undefined },
  })
  return true
}

/**
 * Prepares the sheet of a warehouse: an empty one, or the count that is under way there, if the user wants to go on with
 * it. Answers false when he doesn't, or has gone.
 */
export async function prepareSheet({ warehouseID, warehouseName, isOverOut, isOverInv }: Warehouse) {
  const warehouse = { warehouseID, warehouseName, isOverOut, isOverInv }
  const found = await hold(findOpenCount(warehouseID))
  if (!found) return false
  const { isFreeze, billNo = '' } = found
  if (isFreeze !== 'Y') return beginSheet(warehouse)

  const question = { title: '提示', text: '当前库房正在盘点中...', closeOnOverlay: false }
  if (!billNo) {
    await confirm({ ...question, showCancel: false, confirmText: '取消' })
    return false
  }
  while (await confirm({ ...question, confirmText: '继续盘点' })) {
    const load = () => fetchCount({ billNo, billType: 'PKD' })
    // After a failure, of which the request client has told, the user may try again.
    const isTaken = await takeUpCount({ ...warehouse, billNo }, load).catch(() => undefined)
    if (isTaken !== undefined) return isTaken
  }
  return false
}

export const openSheet = (menuID: number, answers?: Parameters<typeof navigateTo>[2]) =>
  navigateTo('/pages/newEntry/inventory/invShopping', { menuID }, answers)

/** Opens the sheet of the warehouse that the user has chosen. */
export async function takeStock(menuID: number, warehouse: Warehouse) {
  if (await prepareSheet(warehouse)) await openSheet(menuID)
}
