/*
 * Takes a transfer from the screen to the server, or to the printer without saving it. Submitting
 * checks the lines, opens a dialog for the remark and the way of saving, sends, and then leaves
 * the page with the print type that the rights allow. The dialog writes the remark into the
 * transfer and the chosen way into `billStatus`, so it has to come before sending. Both saving and
 * printing pass through `sentTransfer`.
 */
import type { BillId } from '@/api/bills'
import { fetchRepetition, saveTransfer } from '@/api/transfers'
import type { Transfer, TransferState } from '@/business/transfer/draft'
import { chooseWay, PRINT_SAVED, sendWarned } from '@/business/transfer/saving'
import SubmitDialog from '@/business/transfer/SubmitDialog.vue'
import { listProblem, sumsText } from '@/domain/bill/parts'
import { num } from '@/domain/bill/units'
import { toast } from '@/platform/feedback'
import { openOverlay } from '@/runtime/overlay'
import { readUser } from '@/store/session'
import { leaveSaved } from '@/use/print/leaveSaved'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { printTypeAfterSave, type Rights } from '@/use/rights'
import { useSubmit } from '@/use/submit'

const LOADING = 18

export const sumsOf = ({ billSalQty, billMedQty, billInvQty }: Transfer) =>
  sumsText({ sal: num(billSalQty), mid: num(billMedQty), inv: num(billInvQty) })

/** The transfer as the server takes it. */
function sentTransfer({ unanswered: _, itemList = [], remark = '', ...transfer }: Transfer) {
  // The signed-in user becomes the salesman, replacing one the transfer already had, because these
  // fields are spread after it. `unanswered` and the `keyValue` of each line stay behind.
  const { id: salesmanID, userName: salesmanName } = readUser() ?? {}
  return {
    ...transfer,
    ...{ remark, billType: 'DBD', salesmanID, salesmanName },
    itemList: itemList.map(({ keyValue: __, ...line }) => line),
  }
}

/** These warehouses may have had a transfer already, and not only the one that is being changed. */
async function warningFor(transfer: Transfer) {
  const text = await fetchRepetition(transfer)
  // While a saved transfer is changed, a text that names its own number is no reason to warn and
  // becomes empty.
  return transfer.isEdit && transfer.billNo && text.includes(transfer.billNo) ? '' : text
}

/** Saves the transfer on screen, or prints it as it is. */
export function useTransferSubmit(
  { transfer, change, unanswered, finish }: TransferState,
  rights: Rights,
  menuID: number,
) {
  // Set by `choose` in the dialog and read in `send`. It outlives one submission, and each choice
  // replaces it.
  let billStatus: 'A' | 'B' | undefined

  const submission = useSubmit<BillId>({
    check: () => listProblem(transfer.value.itemList),
    describe() {
      const { outWarehouseName, inWarehouseName } = transfer.value
      return `${outWarehouseName}>>${inWarehouseName} ${sumsOf(transfer.value)}`
    },
    unanswered,
    ask: () =>
      openOverlay<boolean>(SubmitDialog, {
        title: '添加备注',
        warnedTitle: '提示',
        placeholder: '整单备注（选填）',
        // A function, so that the warning is asked for with the transfer as it stands at that
        // moment.
        warn: () => warningFor(transfer.value),
        former: transfer.value.remark ?? '',
        keep: (remark: string) => change({ remark }),
        // No way chosen gives undefined, which `!!` turns into false for the dialog.
        choose: async () => !!(billStatus = await chooseWay(rights)),
      }),

    async send() {
      const { type, isEdit } = transfer.value
      // `sendWarned` fills in the flag, so one function serves for '0' and '1'. `billStatus`
      // follows the spread and so replaces a status that the transfer carries.
      const send = (isEarlyWarn: '0' | '1') =>
        saveTransfer(
          { billSource: 'A', ...sentTransfer(transfer.value), billStatus, isEarlyWarn },
          type === 2 && isEdit,
        )
      return sendWarned(send)
    },

    saved: finish,
    leave: async (saved) =>
      leaveSaved({
        ...saved,
        delta: menuID === LOADING ? 2 : 3,
        printType: await printTypeAfterSave(rights, PRINT_SAVED),
      }),
  })

  return {
    submit: submission.submit,
    isBusy: submission.isBusy,
    // The lines must pass the same check as for saving, but no remark is asked for and
    // `billStatus` is not set.
    async print() {
      const problem = listProblem(transfer.value.itemList)
      if (problem) return toast(problem)
      await navigateToPrint({ ...sentTransfer(transfer.value), isPrintBtn: true })
    },
  }
}
