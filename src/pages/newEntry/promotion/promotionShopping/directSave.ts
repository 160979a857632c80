/*
 * Turns the cart of an exchange-only order into a save request and a print request, and hands both
 * to the shared direct-save helper. No `confirm` step is passed, so remark and photos aren't asked
 * for here.
 */
import { saveVisitOrder, type SavedOrder } from '@/api/visitOrders'
import { ORDER_ON_VISIT, PRINT_RIGHT, SAVE_WAYS, type useOrderCart } from '@/business/visitOrder/cart'
import { photosOf, sentPhotos } from '@/business/visitOrder/sentOrder'
import { useDirectSave } from '@/components/bill/entry/directSave'

/** Saves an order of exchanges only from its entry page: it has no money to settle. */
export const useSaveExchange = (bill: ReturnType<typeof useOrderCart>, menuID: number) =>
  useDirectSave<SavedOrder>(bill, {
    menuID,
    ways: SAVE_WAYS,
    printRight: PRINT_RIGHT,
    send(billOrderStatus, isEdit) {
      const { cart } = bill
      const { customerID, customerName, shopSalesBillNo, billNo, id, remark = '' } = cart.value
      const { billSalQty, billMedQty, billInvQty } = cart.value
      // Only the exchange lines are sent, and the cart's warehouse goes out under the
      // `saleWarehouse` names. A new order carries no number, id, remark or photos.
      const order = {
        ...{ customerID, customerName, shopSalesBillNo, billSalQty, billMedQty, billInvQty },
        saleWarehouseID: cart.value.warehouseID,
        saleWarehouseName: cart.value.warehouseName,
        itemList: cart.value.exchangeItemList,
        promotionType: 'C',
        billOrderStatus,
        // What was noted on a saved order stays with it.
        ...(isEdit && { billNo, id, remark, accessoryList: sentPhotos(photosOf(cart.value)) }),
      }
      return saveVisitOrder(order, isEdit)
    },
    // An edit or the visit menu gives 2; a new order from another menu gives 3.
    print: ({ billNo }, isEdit) => ({
      billType: 'FX',
      billNo,
      delta: menuID === ORDER_ON_VISIT || isEdit ? 2 : 3,
    }),
  })
