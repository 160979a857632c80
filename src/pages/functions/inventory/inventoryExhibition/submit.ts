/*
 * Sends a finished count after the user has agreed to it. `ask` settles whether it becomes a draft
 * or is booked and leaves that in `isPosted`, which `send` reads afterwards. An edited count first
 * takes in what others have saved, so `send` must read `count` only after that.
 */
import type { BillId } from '@/api/bills'
import { listBooks, saveCount } from '@/api/stocktaking'
import { olderLine, type useOlderCount } from '@/business/stocktaking/olderCount'
import { asksToGoOn, bookingText, leftOver, withOthers } from '@/business/stocktaking/saving'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { sentCount, withBooks } from '@/domain/stocktaking'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { readPower } from '@/store/session'
import { leaveSaved } from '@/use/print/leaveSaved'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'

const PRINT = '9'
const DRAFT = '提交草稿'
const POST = '直接记账'

/** Saves what was counted, as a draft or for good. */
export function useOlderSubmit({ count, change, unanswered, finish }: ReturnType<typeof useOlderCount>) {
  const rights = askRights()
  let isPosted = false

  /** What colleagues have saved of an edited count meanwhile would be replaced: it goes along. */
  async function takeInOthers(): Promise<boolean> {
    if (!count.value.isEdit) return true
    const joined = await withOthers(count.value, olderLine)
    if (!joined) return false
    if (joined !== 'ended') {
      change(joined)
      return true
    }
    // The edited count has ended. If goods are left over, the user may go on with them as a new
    // count.
    const left = await leftOver(count.value)
    // The server says best why it takes none of them.
    if (!left.length) return true
    if (await asksToGoOn(count.value, left)) {
      const rows = await listBooks(count.value.warehouseID ?? '')
      const isNew = { type: undefined, isEdit: undefined, billNo: undefined }
      // Without type, number and edit mark the rest counts as a new one. The function still
      // answers false, so this submission stops and the new count needs one of its own.
      change({ ...isNew, known: undefined, unanswered: undefined, list: withBooks(left, rows, true) })
    }
    return false
  }

  /** Nothing is booked without a word where goods would be lost. */
  function mayBook() {
    // Asks only if the power is `B` or a line is outdated; otherwise it answers true at once.
    const { list } = count.value
    const isSafe = readPower().unCheckItem !== 'B' && !list.some(({ isOutdated }) => isOutdated)
    return isSafe || confirm({ title: '提示', text: bookingText(list), closeOnOverlay: false })
  }

  return useSubmit<BillId>({
    check: () => (count.value.list.length ? undefined : '无数据，请先选择商品'),
    describe: () => `${count.value.warehouseName ?? ''}盘点${count.value.list.length}行`,
    unanswered,
    async ask() {
      if (readPower().isRecordInvCheck === 'Y') {
        const way = await openOverlay<string>(ChoiceSheet, { title: '操作', choices: [DRAFT, POST] })
        isPosted = way === POST
        // Closing the sheet stops everything. A draft skips the question about lost goods, as it
        // books nothing.
        if (!way || (isPosted && !(await mayBook()))) return false
      } else {
        isPosted = false
        const text = '是否将已盘列表中的商品提交？'
        const question = { title: '提交', text, confirmText: '提交', closeOnOverlay: false }
        if (!(await confirm(question))) return false
      }
      // If the others' lines cannot be fetched, nothing is sent, since saving could replace them.
      return takeInOthers().catch(() => false)
    },
    send() {
      // `unanswered` and `known` are taken out and do not go to the server.
      const { list, unanswered: _, known: __, ...head } = count.value
      const isEdit = head.type === 2 && !!head.isEdit
      return saveCount({ ...head, ...sentCount(list) }, { isPosted, isEdit })
    },
    saved: finish,
    leave: async (saved) =>
      leaveSaved({
        ...saved,
        // The page of the saved count closes, too.
        delta: count.value.type === 2 ? 3 : 2,
        printType: await printTypeAfterSave(rights, PRINT),
      }),
  })
}
