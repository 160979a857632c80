import type { Ref } from 'vue'
import { saveComposite, type SavedBill } from '@/api/settlement'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { toast } from '@/platform/feedback'
import { emitAppEvent } from '@/runtime/appEvents'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { VISIT, type CompositeBill } from '@/business/compositeBill/cart'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { getBtnPower, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import { directSave } from '@/business/compositeBill/checkout'

const STATUS: Record<string, { billStatus: 'A' | 'B'; right: string }> = {
  保存: { billStatus: 'A', right: '12' },
  结账: { billStatus: 'B', right: '23' },
}

/** Saves a bill that carries no money from the cart, as a draft to be reviewed ("A") or checked out ("B"). */
export function useDirectSave(bill: CompositeBill, menuID: number, rights: Ref<readonly string[]>) {
  let billStatus: 'A' | 'B' = 'A'

  const submission = useSubmit<SavedBill>({
    check: () => undefined,
    describe: () => bill.cart.value.customerName ?? '',
    unanswered: bill.unanswered,
    async ask() {
      const allowed = Object.keys(STATUS).filter((name) => rights.value.includes(STATUS[name]!.right))
      const chosen = allowed.length > 1 ? await chooseHow(allowed) : allowed[0]
      if (!chosen) return false
      billStatus = STATUS[chosen]!.billStatus
      if (allowed.length > 1) return true
      return confirm({ title: '操作', text: '你确定要提交么？', confirmText: '提交', closeOnOverlay: false })
    },
    send: () => saveComposite({ ...directSave(bill.cart.value), billStatus }),
    saved: bill.finish,
    async leave({ ZHD }) {
      emitAppEvent('updateSign', { msg: '页面更新' })
      await new Promise((resolve) => setTimeout(resolve, 1200))
      const printType = printTypeAfterSave(rights.value)
      await navigateToPrint({ billType: 'ZHD', billNo: ZHD, delta: menuID === VISIT ? 2 : 1, printType })
      submission.again()
    },
  })

  const chooseHow = (choices: string[]) => openOverlay<string>(ChoiceSheet, { title: '操作', choices })

  return async () => {
    // No right may also mean that the rights could not be read.
    if (!Object.values(STATUS).some(({ right }) => rights.value.includes(right)))
      rights.value = await getBtnPower('', menuID)
    if (!Object.values(STATUS).some(({ right }) => rights.value.includes(right)))
      return toast('您没有保存或结账的权限，请联系管理员')
    await submission.submit()
  }
}
