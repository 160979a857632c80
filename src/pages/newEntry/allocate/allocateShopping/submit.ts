import { computed } from 'vue'
import type { BillId } from '@/api/bills'
import { saveTransfer } from '@/api/transfers'
import type { Transfer, TransferState } from '@/business/transfer/draft'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { sumsText } from '@/domain/bill/parts'
import { hasQty, num } from '@/domain/bill/units'
import { hasMenuRights } from '@/domain/edition'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { readPower, readUser, readUserType } from '@/store/session'
import { leaveSaved } from '@/use/print/leaveSaved'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import SubmitDialog from './SubmitDialog.vue'

const LOADING = 18
const [POST, PRINT] = ['6', '9']
const DRAFT_WAY = '提交草稿'
const POST_WAY = '直接记账'
/** The server wants to hear once more that the transfer is meant so. */
const EARLY_WARNING = '100'

export const sumsOf = ({ billSalQty, billMedQty, billInvQty }: Transfer) =>
  sumsText({ sal: num(billSalQty), mid: num(billMedQty), inv: num(billInvQty) })

function problemOf({ itemList = [] }: Transfer) {
  if (!itemList.length) return '请添加商品'
  const empty = itemList.find((line) => !hasQty(line))
  return empty && `第${empty.lineNum}行商品"${empty.itemName}"数量不能为0`
}

/** The transfer as the server takes it. */
const sentTransfer = ({ unanswered: _, itemList = [], remark = '', ...transfer }: Transfer) => ({
  ...transfer,
  remark,
  billType: 'DBD',
  itemList: itemList.map(({ keyValue: __, ...line }) => line),
})

/** Whoever may post asks himself each time; the others save drafts, which the office approves. */
function mayPost(rights: readonly string[]) {
  if (hasMenuRights(readPower())) return rights.includes(POST!)
  return !['003', '004'].includes(readUserType() ?? '')
}

/** Saves the transfer on screen, or prints it as it is. */
export function useTransferSubmit(
  { transfer, change, finish }: TransferState,
  rights: { readonly value: readonly string[] },
  menuID: number,
) {
  let billStatus = 'A'

  const submission = useSubmit<BillId>({
    check: () => problemOf(transfer.value),
    describe() {
      const { outWarehouseName, inWarehouseName } = transfer.value
      return `${outWarehouseName}>>${inWarehouseName} ${sumsOf(transfer.value)}`
    },
    unanswered: computed({
      get: () => transfer.value.unanswered,
      set: (unanswered) => change({ unanswered }),
    }),

    ask: () =>
      openOverlay<boolean>(SubmitDialog, {
        pair: transfer.value,
        former: transfer.value.remark ?? '',
        keep: (remark: string) => change({ remark }),
        async choose() {
          const choices = [DRAFT_WAY, POST_WAY]
          const chosen = mayPost(rights.value)
            ? await openOverlay<string>(ChoiceSheet, { title: '操作', choices })
            : DRAFT_WAY
          billStatus = chosen === POST_WAY ? 'B' : 'A'
          return !!chosen
        },
      }),

    async send() {
      const { id: salesmanID, userName: salesmanName } = readUser() ?? {}
      const { type, isEdit } = transfer.value
      const send = (isEarlyWarn: '0' | '1') =>
        saveTransfer(
          {
            billSource: 'A',
            ...sentTransfer(transfer.value),
            ...{ salesmanID, salesmanName, billStatus, isEarlyWarn },
          },
          type === 2 && isEdit,
        )
      const answer = await send('0')
      if (String(answer.code) !== EARLY_WARNING) return answer
      const question = { title: '提示', text: answer.message ?? '', confirmText: '继续' }
      return (await confirm(question)) ? send('1') : answer
    },

    saved: finish,
    leave: (saved) =>
      leaveSaved({
        ...saved,
        delta: menuID === LOADING ? 2 : 3,
        printType: printTypeAfterSave(rights.value, PRINT),
      }),
  })

  return {
    submit: submission.submit,
    isBusy: submission.isBusy,
    async print() {
      const problem = problemOf(transfer.value)
      if (problem) return toast(problem)
      await navigateToPrint({ ...sentTransfer(transfer.value), isPrintBtn: true })
    },
  }
}
