import { shallowRef } from 'vue'
import { saveVisitOrder, type SavedOrder } from '@/api/visitOrders'
import { ORDER_ON_VISIT, SAVE_WAYS, type useOrderCart } from '@/business/visitOrder/cart'
import { useDirectSave } from '@/components/bill/entry/directSave'
import { getBtnPower, printTypeAfterSave } from '@/use/rights'

/** Saves an order of exchanges only from its entry page: it has no money to settle. */
export function useSaveExchange(bill: ReturnType<typeof useOrderCart>, menuID: number) {
  const { cart } = bill
  const rights = shallowRef<readonly string[]>([])
  void getBtnPower('', menuID).then((found) => (rights.value = found))
  let isEdit = false

  return useDirectSave<SavedOrder>(bill, {
    menuID,
    rights,
    ways: SAVE_WAYS,
    send(billOrderStatus) {
      const { customerID, customerName, exchangeItemList, shopSalesBillNo, billNo, id } = cart.value
      const { billSalQty, billMedQty, billInvQty } = cart.value
      isEdit = !!billNo
      const order = {
        ...{ customerID, customerName, itemList: exchangeItemList },
        ...{ saleWarehouseID: cart.value.warehouseID, saleWarehouseName: cart.value.warehouseName },
        ...{ billSalQty, billMedQty, billInvQty, promotionType: 'C', billOrderStatus },
        ...(shopSalesBillNo && { shopSalesBillNo }),
        ...(isEdit && { id, billNo }),
      }
      return saveVisitOrder(order, isEdit)
    },
    print: ({ billNo }) => ({
      billType: 'FX',
      billNo,
      delta: menuID === ORDER_ON_VISIT || isEdit ? 2 : 3,
      printType: printTypeAfterSave(rights.value, '9'),
    }),
  })
}
