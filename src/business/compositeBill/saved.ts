import PayByCode from '@/components/PayByCode.vue'
import { getNowFormatDate } from '@/domain/dates'
import { BANK_ONLINE } from '@/domain/settlement/payment'
import { pause } from '@/platform/feedback'
import { openOverlay } from '@/runtime/overlay'
import { readPower, readUser } from '@/store/session'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { renewPages } from '@/use/renewal'
import { printTypeAfterSave, useRights } from '@/use/rights'
import { shareBill } from '@/use/shareBill'

interface SavedBill {
  billNo: string
  billType: 'ZHD' | 'XSD'
  /** Who pays. */
  customerName: string
}

/** What becomes of a composite bill once it is settled and saved. */
export function useSavedComposite(menuID: number) {
  const rights = useRights(menuID)

  return {
    rights,

    share: (bill: SavedBill, amount: number) =>
      void shareBill({ ...bill, amount, billDate: getNowFormatDate(new Date()) }),

    /** The customer pays on the spot what was put on the online account. */
    async collect({ billNo, billType, customerName }: SavedBill, amount: number) {
      await pause()
      const payType = readPower().payBank === 'D' ? BANK_ONLINE : ''
      const enterpriseCode = readUser()?.enterpriseCode ?? ''
      await openOverlay(PayByCode, {
        params: { billNo, billType, amount, enterpriseCode, payType },
        subParams: { billDate: getNowFormatDate(new Date()), customerName },
      })
    },

    /** `delta`: how many pages close. */
    async print(billNo: string, delta: number) {
      // He may have paid meanwhile.
      renewPages()
      await pause()
      const printType = await printTypeAfterSave(rights)
      await navigateToPrint({ billType: 'ZHD', billNo, delta, printType })
    },
  }
}
