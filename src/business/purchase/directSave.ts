/*
 * Sends a supplier's bill to the server without a settlement step, then empties the cart and leads
 * on to printing. The caller gets only the submit function; the callbacks share the cart and
 * `isEdit`.
 */
import type { SavedPurchase } from '@/api/purchase'
import { listProblem } from '@/domain/bill/parts'
import { pause } from '@/platform/feedback'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import { sentCart, type usePurchaseCart } from './cart'
import { LISTED_IN, type PurchaseKind } from './kinds'

/** Saves a bill as it stands, without payment: for who may not see what goods cost. */
export function usePurchaseSave(
  kind: PurchaseKind,
  bill: ReturnType<typeof usePurchaseCart>,
  menuID: number,
) {
  const { cart } = bill
  const rights = askRights(menuID)
  let isEdit = false

  const submission = useSubmit<SavedPurchase>({
    check: () => listProblem(cart.value.itemList),
    describe: () => cart.value.customerName ?? '',
    listedIn: LISTED_IN,
    unanswered: bill.unanswered,
    send() {
      // Noted before saved() empties the cart and its billNo with it: leave() needs it for a delta
      // of 2 with a bill the server had, 1 with a new one.
      isEdit = !!cart.value.billNo
      return kind.save(
        { ...sentCart(cart.value), accessoryList: [], billOrderStatus: 'A', remark: '' },
        isEdit,
      )
    },
    saved() {
      // finish() finds the draft by the supplier in the cart, so it comes before reset() takes him
      // away.
      bill.finish()
      bill.reset()
    },
    async leave({ billNo }) {
      await pause()
      const printType = await printTypeAfterSave(rights, '9')
      await navigateToPrint({ billType: kind.printType, billNo, delta: isEdit ? 2 : 1, printType })
      submission.again()
    },
  })
  return submission.submit
}
