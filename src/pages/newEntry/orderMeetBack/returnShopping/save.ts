import { saveBackOrder, type SavedOrder } from '@/api/visitOrders'
import { PRINT_RIGHT, SAVE_WAYS, type useBackOrderCart } from '@/business/visitOrder/cart'
import { photosOf, sentPhotos } from '@/business/visitOrder/sentOrder'
import { useDirectSave } from '@/components/bill/entry/directSave'
import { openOverlay } from '@/runtime/overlay'
import SubmitDialog, { type Notes } from './SubmitDialog.vue'

/** Saves a back order from its entry page, after the user has noted what there is to note. */
export function useSaveBackOrder(
  bill: ReturnType<typeof useBackOrderCart>,
  menuID: number,
  /** Another page than the work-bench has opened it. */
  hasOpener: boolean,
) {
  const { cart, change } = bill
  /** The saved order, or the customer, whose photos are chosen; a saved order brings its own. */
  let photographed: unknown

  return useDirectSave<SavedOrder>(bill, {
    menuID,
    ways: SAVE_WAYS,
    otherwise: 'B',
    async confirm(photos) {
      const { customerID, billNo: order = customerID, remark } = cart.value
      if (photographed !== order) photos.value = photosOf(cart.value)
      const notes = await openOverlay<Notes>(SubmitDialog, { remark, photos: photos.value })
      if (!notes) return false
      photographed = order
      photos.value = notes.photos
      change({ remark: notes.remark })
      return true
    },
    send(billOrderStatus, isEdit, photoUrls) {
      const { former: _, unanswered: __, itemList = [], ...order } = cart.value
      const sent = {
        ...order,
        ...((photoUrls.length || order.accessoryList) && { accessoryList: sentPhotos(photoUrls) }),
        saleWarehouseID: order.warehouseID,
        saleWarehouseName: order.warehouseName,
        itemList: itemList.map((line) => ({ ...line, billPromotionType: 'HH' })),
        billOrderStatus,
      }
      return saveBackOrder(sent, isEdit)
    },
    printRight: PRINT_RIGHT,
    print: ({ billNo }, isEdit) => ({ billType: 'FX', billNo, delta: hasOpener || isEdit ? 2 : 3 }),
  })
}
