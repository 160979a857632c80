import { computed, shallowRef } from 'vue'
import type { SavedPurchase } from '@/api/purchase'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { getBtnPower, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import { sentCart, type usePurchaseCart } from './cart'
import type { PurchaseKind } from './kinds'

/** Saves a bill as it stands, without payment: for who may not see what goods cost. */
export function useDirectSave(kind: PurchaseKind, bill: ReturnType<typeof usePurchaseCart>, menuID: number) {
  const { cart, change } = bill
  const rights = shallowRef<readonly string[]>([])
  void getBtnPower('', menuID).then((found) => (rights.value = found))

  let isEdit = false
  const submission = useSubmit<SavedPurchase>({
    check: () => undefined,
    describe: () => cart.value.customerName ?? '',
    unanswered: computed({
      get: () => cart.value.unanswered,
      set: (unanswered) => change({ unanswered }),
    }),
    send: () =>
      kind.save(
        { ...sentCart(cart.value), accessoryList: [], billOrderStatus: 'A', remark: '' },
        !!cart.value.billNo,
      ),
    saved() {
      isEdit = !!cart.value.billNo
      bill.finish()
      bill.reset()
    },
    async leave({ billNo }) {
      await new Promise((resolve) => setTimeout(resolve, 1200))
      const printType = printTypeAfterSave(rights.value, '9')
      await navigateToPrint({ billType: kind.printType, billNo, delta: isEdit ? 2 : 1, printType })
      submission.again()
    },
  })
  return submission.submit
}
