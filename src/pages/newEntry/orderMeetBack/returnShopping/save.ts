import { shallowRef } from 'vue'
import { saveBackOrder, type SavedOrder } from '@/api/visitOrders'
import { SAVE_WAYS, type useBackOrderCart } from '@/business/visitOrder/cart'
import { chooseWay } from '@/components/bill/entry/directSave'
import { emitAppEvent } from '@/runtime/appEvents'
import { openOverlay } from '@/runtime/overlay'
import type { Photo } from '@/use/previewPhotos'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { getBtnPower, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import SubmitDialog from './SubmitDialog.vue'

export interface Notes {
  remark: string
  photos: Photo[]
}

/** Saves a back order from its entry page, after the user has noted what there is to note. */
export function useSaveBackOrder(
  bill: ReturnType<typeof useBackOrderCart>,
  menuID: number,
  /** Another page than the work-bench has opened it. */
  hasOpener: boolean,
) {
  const { cart, change } = bill
  const rights = shallowRef<readonly string[]>([])
  void getBtnPower('', menuID).then((found) => (rights.value = found))

  let billOrderStatus: 'A' | 'B' = 'B'
  let isEdit = false
  /** Whose photos were chosen; a saved order brings its own. */
  let photosOf: unknown

  const submission = useSubmit<SavedOrder>({
    check: () => undefined,
    describe: () => cart.value.customerName ?? '',
    unanswered: bill.unanswered,
    async ask() {
      const way = await chooseWay(SAVE_WAYS, rights.value)
      if (!way && SAVE_WAYS.every(({ right }) => rights.value.includes(right))) return false
      billOrderStatus = way?.status ?? 'B'
      const { customerID, remark = '', accessoryList = [] } = cart.value
      const photos =
        photosOf === customerID
          ? submission.photos.value
          : accessoryList.flatMap(({ picUrl }) => picUrl || [])
      const notes = await openOverlay<Notes>(SubmitDialog, { remark, photos })
      if (!notes) return false
      photosOf = customerID
      submission.photos.value = notes.photos
      change({ remark: notes.remark })
      return true
    },
    send(photoUrls) {
      const { former: _, unanswered: __, itemList = [], ...order } = cart.value
      isEdit = !!order.billNo
      const accessoryList = photoUrls.map((picUrl) => ({ accessoryType: 'B', picUrl }))
      return saveBackOrder(
        {
          ...order,
          ...((photoUrls.length || order.accessoryList) && { accessoryList }),
          saleWarehouseID: order.warehouseID,
          saleWarehouseName: order.warehouseName,
          itemList: itemList.map((line) => ({ ...line, billPromotionType: 'HH' })),
          billOrderStatus,
        },
        isEdit,
      )
    },
    saved() {
      photosOf = undefined
      bill.finish()
    },
    async leave({ billNo }) {
      emitAppEvent('updateSign', { msg: '页面更新' })
      await new Promise((resolve) => setTimeout(resolve, 1200))
      const printType = printTypeAfterSave(rights.value, '9')
      await navigateToPrint({ billType: 'FX', billNo, delta: hasOpener || isEdit ? 2 : 3, printType })
      submission.again()
    },
  })
  return submission.submit
}
