/*
 * Asks the user before receipts are signed or refused, then hands the bill numbers and a request
 * to the caller's `deal`. Signing needs a way of payment first, refusing a plain yes. The request
 * takes its bill numbers from `deal`, so `deal` settles which ones are sent.
 */
import { refuseOrders, signOrders } from '@/api/orderReceipts'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import type { BatchOperation } from '@/use/tickedList'

type Deal = (billNos: string[], operation: BatchOperation) => Promise<boolean>

/** How the customer pays for what he signs. */
const PAYMENTS = { 现款: '1', 挂账: '2' } as const

/** `isSingle`: its own button was tapped, not that for the ticked ones. */
export async function signAsLeft(billNos: string[], deal: Deal, isSingle = false) {
  const way = await openOverlay<keyof typeof PAYMENTS>(ChoiceSheet, {
    title: '提示',
    text: isSingle
      ? '签收数量为出库数量，请选择结算方式'
      : `已选${billNos.length}条，签收数量为出库数量，\n请选择结算方式`,
    choices: Object.keys(PAYMENTS),
  })
  // Closing the sheet without a choice ends here, before `deal` is called.
  if (!way) return
  const run = (chosen: string[]) => signOrders(chosen, { isPayAmt: PAYMENTS[way] })
  await deal(billNos, { success: '签收成功', run })
}

export const refuseAll = (billNos: string[], deal: Deal) =>
  confirm({
    title: '提示',
    text: '此操作将会把所有选中单据全部拒收，是否继续？',
    confirmText: '是',
    cancelText: '否',
    run: () => deal(billNos, { success: '拒收成功', run: (chosen) => refuseOrders(chosen) }),
  })
