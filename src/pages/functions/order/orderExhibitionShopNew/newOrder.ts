/*
 * A new order goes from the cart through a last dialog to the server. The customer's usual way of
 * paying is loaded as soon as the page opens, and the dialog waits for it. `notes` is the state
 * they share: the dialog gets that very object, and the body is built from it on sending. After
 * success the stored cart is removed before the page is left.
 */
import { reactive } from 'vue'
import { fetchPayMethod, type SavedOrder } from '@/api/salesOrders'
import { ORDER_CART } from '@/business/salesOrder/delivery'
import { unlessLost } from '@/common/request'
import { cartProblem } from '@/domain/classic/cart'
import { hasMenuRights } from '@/domain/edition'
import { openOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { markPlace } from '@/runtime/stack'
import { hold } from '@/runtime/waiting'
import { readPower } from '@/store/session'
import { readHead } from '@/use/classic/beginBill'
import { removeCart, useUnanswered } from '@/use/classic/cart'
import { useLoaded } from '@/use/loaded'
import { leaveSaved } from '@/use/print/leaveSaved'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import { orderBody, priorityOf, sendOrder, type CartOfOrder, type OrderNotes } from './order'
import OrderDialog from './OrderDialog.vue'

/** Sends what lies in the cart as an order of its own. */
export function useNewOrder({ head, kind, bill }: CartOfOrder) {
  const { channel } = usePage()
  const power = readPower()
  const rights = askRights()
  const isCopied = head.type === 2

  const notes = reactive<OrderNotes>({ payType: undefined, remark: head.remark ?? '' })
  // Without menu rights "A" is taken and nothing is asked. Otherwise the server's letter is
  // translated, so "D" becomes "B"; a lost request leaves the value undefined, to be asked for
  // again.
  const usual = useLoaded<OrderNotes['payType']>(
    async () =>
      hasMenuRights(power)
        ? priorityOf(await fetchPayMethod(head.customerID ?? '').catch(unlessLost('')))
        : 'A',
    undefined,
  )
  const hasPayment = kind.billType === 'XSY'
  /** The last look at the order. Where nobody knows how the customer pays, the user chooses it there. */
  async function look() {
    // Marked before the wait, because the user may leave meanwhile; the dialog would then open
    // over another page.
    const isStillHere = markPlace()
    // Only "XSY" waits for the habit. For the other kinds it may still be undefined, and
    // `orderBody` then puts "A".
    const payType = hasPayment ? await hold(usual.whenRead()) : usual.value
    if (!isStillHere()) return false
    // Fills a gap only, so what was chosen in an earlier look stays when the order is sent again.
    notes.payType ??= payType
    return openOverlay<boolean>(OrderDialog, { notes, total: bill.cart.value.amt, hasPayment })
  }

  const unanswered = useUnanswered(ORDER_CART)
  const submission = useSubmit<SavedOrder>({
    check: () => cartProblem(bill.list.value, kind, power),
    ask: look,
    describe: () => `${readHead().customerName ?? ''} ￥${bill.cart.value.amt}`,
    unanswered,
    // Built at the moment of sending, after the dialog has written its choices into `notes`.
    send: () => sendOrder(orderBody(bill.cart.value, head, notes), head.billType),
    saved() {
      removeCart(ORDER_CART)
      channel.emit('submitSuccess')
    },
    async leave(order) {
      const printType = await printTypeAfterSave(rights, '9')
      await leaveSaved({ ...order, delta: isCopied ? 3 : 2, printType })
    },
  })
  return { ...submission, unanswered }
}
