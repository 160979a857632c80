import { fetchCount, findOpenCount, type SavedCountLine } from '@/api/stocktaking'
import { smallestQty } from '@/domain/bill/units'
import { counted, countKey, withDateCount, type CountLine } from '@/domain/stocktaking'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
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

/** Two with the same words say the same. */
const wordsOf = (lines: readonly CountLine[]) =>
  lines.map((line) => `${countKey(line)}=${smallestQty(line)}`).join(' ')

/** Somebody else has gone on with the count and saved it: the phone's lines would replace his. */
function prefersSaved(saved: number, own: number) {
  const text = `这张盘点单已被保存为${saved}行，与本机未保存的${own}行不同。使用哪一份？`
  const [confirmText, cancelText] = ['已保存的', '本机的']
  return confirm({ title: '提示', text, confirmText, cancelText, closeOnOverlay: false })
}

/**
 * Puts a count that the server knows onto the sheet: with the phone's lines where it has some of this very count, else
 * with those that were saved. Answers false when the user keeps another count.
 */
export async function takeUpCount(
  fields: CountSheet & { billNo: string },
  loadLines: () => Promise<readonly SavedCountLine[]>,
): Promise<boolean> {
  const former = readSheet()
  const own = former.billNo === fields.billNo ? linesOf(former) : []
  if (!own.length && !(await mayReplace())) return false
  const saved = await loadLines().catch((error) => {
    if (!own.length) throw error
  })
  const known = saved ? wordsOf(saved) : former.known
  const isSame = known === (former.known ?? '') || known === wordsOf(own)
  if (own.length && (!saved || isSame || !(await prefersSaved(saved.length, own.length)))) {
    const { warehouseID, warehouseName } = fields
    keepSheet({
      ...former,
      warehouseID,
      warehouseName,
      known,
      from: 'report',
      list: own,
      counting: undefined,
    })
  } else keepSheet({ ...fields, known, from: 'report', list: saved!.map(sheetLine) })
  return true
}

/**
 * Prepares the sheet of a warehouse: an empty one, or the count that is under way there, if the user wants to go on with
 * it. Answers false when he doesn't.
 */
export async function prepareSheet({ warehouseID, warehouseName, isOverOut, isOverInv }: Warehouse) {
  const warehouse = { warehouseID, warehouseName, isOverOut, isOverInv }
  const { isFreeze, billNo = '' } = await findOpenCount(warehouseID)
  if (isFreeze !== 'Y') {
    if (!(await mayReplace())) return false
    const fresh = { from: 'functions', remark: '', billNo: '', list: [] } as const
    keepSheet({
      ...readSheet(),
      ...warehouse,
      ...fresh,
      counting: undefined,
      known: undefined,
      unanswered: undefined,
    })
    return true
  }

  const question = { title: '提示', text: '当前库房正在盘点中...', closeOnOverlay: false }
  if (!billNo) {
    await confirm({ ...question, showCancel: false, confirmText: '取消' })
    return false
  }
  while (await confirm({ ...question, confirmText: '继续盘点' })) {
    const load = () => fetchCount({ billNo, billType: 'PKD' }).then(({ detailList }) => detailList ?? [])
    // After a failure, of which the request client has told, the user may try again.
    const isTaken = await takeUpCount({ ...warehouse, billNo, remark: '' }, load).catch(() => undefined)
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
