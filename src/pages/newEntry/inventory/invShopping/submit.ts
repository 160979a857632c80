/*
 * Saves a count, completes it or gives it up. `save` and `complete` share one submission and
 * differ in `isPosted`, which each sets before it starts. The submission asks for a remark, takes
 * in what others have saved, sends the sheet and leaves the page. Giving up goes through a sender
 * of its own, and `isBusy` covers both.
 */
import { computed } from 'vue'
import type { BillId } from '@/api/bills'
import { giveUpCount, saveCount } from '@/api/stocktaking'
import { bookingText, withOthers } from '@/business/stocktaking/saving'
import type { useSheet } from '@/business/stocktaking/sheet'
import { prepareSheet, sheetLine } from '@/business/stocktaking/start'
import NoteDialog from '@/components/bill/NoteDialog.vue'
import { sentCount } from '@/domain/stocktaking'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { leaveSaved } from '@/use/print/leaveSaved'
import { renewPages } from '@/use/renewal'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSend } from '@/use/send'
import { useSubmit } from '@/use/submit'

const PRINT = '9'

/** Saves the count on screen, completes it, or gives it up. */
export function useCountSubmit(
  { sheet, change, unanswered, reread, finish }: ReturnType<typeof useSheet>,
  menuID: number,
) {
  const { channel } = usePage()
  const rights = askRights(menuID)
  // Read in `send`, long after the button was tapped, so it has to be set before `submit` is
  // called.
  let isPosted = false
  let isNew = false

  /** What colleagues have saved meanwhile would be replaced: it goes along. */
  async function takeInOthers(): Promise<boolean> {
    // A failed request counts as no answer and stops the submission, so a sheet that may lack the
    // others' lines is not sent.
    const count = await withOthers(sheet.value, sheetLine).catch(() => undefined)
    if (!count) return false
    if (count !== 'ended') {
      change(count)
      return true
    }
    // The count has ended meanwhile, so the sheet is prepared anew for the same warehouse and read
    // again. A failure in preparing is passed over, and the result is false either way: the user
    // has to submit again.
    const { warehouseID = '', ...warehouse } = sheet.value
    await prepareSheet({ ...warehouse, warehouseID }).catch(() => false)
    reread()
    if (!sheet.value.list?.length) toast('盘点已经结束')
    return false
  }

  const submission = useSubmit<BillId>({
    check: () => (sheet.value.list?.length ? undefined : '请添加商品'),
    describe: () => `${sheet.value.warehouseName ?? ''}盘点${sheet.value.list?.length}行`,
    unanswered,
    async ask() {
      const remark = await openOverlay<string>(NoteDialog, {
        title: '添加备注',
        former: sheet.value.remark,
        isOptional: true,
      })
      // Undefined means that the dialog was closed. An empty remark is an answer and goes on.
      if (remark === undefined) return false
      change({ remark })
      return takeInOthers()
    },
    send() {
      // `counting`, `known` and `unanswered` are taken out and not sent. `billType` becomes 'PKD'
      // where the sheet has none.
      const { list = [], counting: _, known: __, unanswered: ___, billType = 'PKD', ...head } = sheet.value
      return saveCount({ ...head, billType, ...sentCount(list) }, { isPosted })
    },
    success: () => '保存成功',
    saved() {
      // Noted before `finish()` is called, because `leave` needs it later and should not depend on
      // the sheet by then.
      isNew = sheet.value.from !== 'report'
      channel.emit('submitSuccess')
      finish()
    },
    leave: async (saved) =>
      leaveSaved({
        ...saved,
        // A new count was begun in the list of warehouses.
        delta: isNew ? 3 : 2,
        printType: await printTypeAfterSave(rights, PRINT),
      }),
  })
  const { send, isBusy } = useSend()

  return {
    isBusy: computed(() => submission.isBusy.value || isBusy.value),
    save() {
      // Resets what `complete` may have left behind: after a completion that was broken off, a
      // plain save would otherwise be sent as posted.
      isPosted = false
      return submission.submit()
    },
    async complete() {
      const text = bookingText(sheet.value.list ?? [])
      if (!(await confirm({ title: '提示', text, closeOnOverlay: false }))) return
      // Set after the confirmation, so a refused question changes nothing.
      isPosted = true
      await submission.submit()
    },
    giveUp: () =>
      confirm({
        title: '提示',
        text: '你确定要放弃盘点么？',
        closeOnOverlay: false,
        run: () => {
          // Read when the user confirms, not when the question opens.
          const { billNo = '', warehouseID = '' } = sheet.value
          return send(() => giveUpCount({ billNo, warehouseID }), {
            success: '',
            pause: 0,
            done() {
              finish()
              channel.emit('submitSuccess')
              renewPages()
            },
          })
        },
      }),
  }
}
