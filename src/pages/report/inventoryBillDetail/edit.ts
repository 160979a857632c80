import type { SavedCount } from '@/api/stocktaking'
import { keepOlderCount, takeUpOlderCount } from '@/business/stocktaking/olderCount'
import { openSheet, takeUpCount } from '@/business/stocktaking/start'
import { COUNT_RESULTS } from '@/domain/stocktaking'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { readPower } from '@/store/session'

const STOCKTAKING = 19

const headOf = ({ warehouseID = '', warehouseName = '', remark, billNo, billType }: SavedCount) => ({
  ...{ warehouseID, warehouseName, billNo, billType },
  remark: remark ?? '',
})

/** Goes on with a saved count, on the pages that the company uses. An unfinished one gives way only if the user agrees. */
export async function editCount(count: SavedCount, changed: () => void) {
  const lines = count.detailList ?? []
  if (readPower().checkOptimize === 'Y') {
    if (await takeUpCount(headOf(count), async () => lines))
      await openSheet(STOCKTAKING, { submitSuccess: changed })
    return
  }

  const former = takeUpOlderCount()
  const text = `${former?.warehouseName ?? ''}有${former?.list.length}行盘点还没有提交，继续将清空这些商品，是否继续？`
  if (former && !(await confirm({ title: '提示', text, confirmText: '继续' }))) return
  const { salesmanID = '', salesmanName = '', entryUserID = '', entryUserName = '' } = count
  const people = { salesmanID, salesmanName, entryUserID, entryUserName }
  const head = { ...headOf(count), ...people, type: 2, isEdit: true, current: 1 }
  const list = lines.map((line) => ({
    ...line,
    profitAndlossStr: line.profitAndlossStatus && COUNT_RESULTS[line.profitAndlossStatus],
  }))
  keepOlderCount({ ...head, list })
  const page = await navigateTo('/pages/functions/inventory/inventoryExhibition')
  page.emit('defaultParams', head)
}
