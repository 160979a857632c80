import { reactive } from 'vue'
import { fetchPayMethod, type SavedOrder } from '@/api/salesOrders'
import { ORDER_CART, readHead } from '@/business/salesOrder/delivery'
import { cartProblem } from '@/domain/classic/cart'
import { hasMenuRights } from '@/domain/edition'
import { emitAppEvent } from '@/runtime/appEvents'
import { openOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { removeCart, useUnanswered } from '@/use/classic/cart'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { getBtnPower, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import { orderBody, priorityOf, sendOrder, type CartOfOrder, type OrderNotes } from './order'
import OrderDialog from './OrderDialog.vue'

const PAUSE = 1200

/** Sends what lies in the cart as an order of its own. */
export function useNewOrder({ head, kind, bill }: CartOfOrder) {
  const { channel } = usePage()
  const power = readPower()
  const rights = getBtnPower()
  const isCopied = head.type === 2

  const notes = reactive<OrderNotes>({ payType: 'A', remark: head.remark ?? '' })
  if (hasMenuRights(power))
    fetchPayMethod(head.customerID ?? '').then(
      // What the user has chosen meanwhile stands.
      (method) => notes.payType === 'A' && (notes.payType = priorityOf(method)),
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
      // Lists that lie below the copied order show the new one.
      if (isCopied) emitAppEvent('updateSign', { msg: '页面更新' })
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
      const delta = isCopied ? 3 : 2
      await navigateToPrint({ ...order, delta, printType: printTypeAfterSave(await rights, '9') })
    },
  })
  return { ...submission, unanswered }
}
