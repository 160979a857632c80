/*
 * An order that already exists becomes a delivery by one of two ways, chosen by its kind. "XSY"
 * and "XTY" are handed to the settlement page together with their sum; any other kind is
 * confirmed, sent and left through the submission built here. Both ways use the same check of the
 * cart, and both read the cart when the user acts, so later changes to its lines count.
 */
import { saveDelivery, type SavedOrder } from '@/api/salesOrders'
import { deliveryBody, endDelivery, type DeliveredOrder } from '@/business/salesOrder/delivery'
import { cartProblem } from '@/domain/classic/cart'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { readHead } from '@/use/classic/beginBill'
import { leaveSaved } from '@/use/print/leaveSaved'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import { unansweredOrder } from '@/use/unansweredOrder'
import { orderHead, type CartOfOrder } from './order'

/** Delivers an order as it lies in the cart. What is sold or taken back is settled on a page of its own. */
export function useDelivery({ head, kind, bill }: CartOfOrder) {
  const { channel } = usePage()
  const { billNo = '', billType = '', billDate, remark = '', type } = head
  const order: DeliveredOrder = { billNo, billType, isDelivery: true, billDate }
  // Asked for when the page opens, since the answer is needed only after saving, in `leave`.
  const rights = askRights()
  const unanswered = unansweredOrder(billNo)
  const check = () => cartProblem(bill.list.value, kind, readPower())

  const submission = useSubmit<SavedOrder>({
    check,
    ask: () =>
      confirm({ title: '操作', text: '你确定要转单么？', confirmText: '提交', closeOnOverlay: false }),
    describe: () => `${readHead().customerName ?? ''} ${billNo}`,
    unanswered,
    send() {
      const { amt } = bill.cart.value
      const none = { discountAmt: '0', prePayAmt: '0', arrearAmt: '0', othersPayAmt: '0' }
      const unpaid = { payType: '', payMethod: '', accountID: '', accountName: '', isDirect: 'Y' }
      // The whole amount goes as cash and the other ways of paying as "0": a cart of 60 is sent
      // with `cashsPayAmt` 60 and `arrearAmt` "0".
      const settled = { ...orderHead(bill.cart.value, head), ...none, ...unpaid, cashsPayAmt: amt }
      return saveDelivery({ ...deliveryBody(order, bill.cart.value, settled), brandArrearAndPrepayList: '' })
    },
    saved() {
      unanswered.value = undefined
      endDelivery()
      channel.emit('submitSuccess')
    },
    async leave(saved) {
      await leaveSaved({ ...saved, delta: 3, printType: await printTypeAfterSave(rights, '9') })
    },
  })

  // Runs the check itself, because this way never passes through `useSubmit`.
  async function settle() {
    const problem = check()
    if (problem) return toast(problem)
    const { amt } = bill.cart.value
    const page = await navigateTo('/pages/functions/settlement', { isNew: 1 })
    // Goods taken back turn the sign, as the settlement page expects: a return of 60 arrives as
    // -60, a sale of 60 as 60.
    page.emit('sum', { sum: billType === 'XTY' ? -amt : amt, remark, type, receiveParams: order })
  }
  const isPaid = billType === 'XSY' || billType === 'XTY'
  // `submit` has to stand after the spread, or the one of `submission` would win for paid kinds
  // too.
  return { ...submission, unanswered, submit: isPaid ? settle : submission.submit }
}
