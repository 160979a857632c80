import { reactive } from 'vue'
import { fetchPayMethod, type SavedOrder } from '@/api/salesOrders'
import { ORDER_CART } from '@/business/salesOrder/delivery'
import { cartProblem } from '@/domain/classic/cart'
import { hasMenuRights } from '@/domain/edition'
import { openOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { readHead } from '@/use/classic/beginBill'
import { removeCart, useUnanswered } from '@/use/classic/cart'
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
  if (hasMenuRights(power))
    fetchPayMethod(head.customerID ?? '').then(
      // What the user has chosen meanwhile stands.
      (method) => (notes.payType ??= priorityOf(method)),
      () => {},
    )

  const unanswered = useUnanswered(ORDER_CART)
  const submission = useSubmit<SavedOrder>({
    check: () => cartProblem(bill.list.value, kind, power),
    ask: () =>
      openOverlay<boolean>(OrderDialog, {
        notes,
        total: bill.cart.value.amt,
        hasPayment: kind.billType === 'XSY',
      }),
    describe: () => `${readHead().customerName ?? ''} ￥${bill.cart.value.amt}`,
    unanswered,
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
