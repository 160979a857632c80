import { listCopiedLines, type SavedBill } from '@/api/bills'
import type { ClassicLine } from '@/domain/classic/line'
import { isSameId } from '@/domain/values'
import { navigateTo, type Query } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import type { BeforeCopy } from '@/use/bill'
import { copyGoods } from './goodsCart'

/** Where the user would take goods from now, which needn't be where they came from. */
interface SavedFee extends SavedBill {
  currentWarehouseID?: string
  currentWarehouseName?: string
  currentUserID?: string
  currentUserName?: string
}

/** What a saved fee was paid from. */
export interface FeeAccount extends Pick<SavedBill, 'payList'> {
  bankAccountID?: string
}
export const accountNameOf = ({ bankAccountID, payList }: FeeAccount) =>
  payList?.find(({ accountID }) => isSameId(accountID, bankAccountID))?.accountName

async function open(page: string, query: Query, fee: object) {
  const form = await navigateTo(`/pages/functions/${page}`, query)
  form.emit('defaultParams', fee)
}

async function copyGoodsFee(fee: SavedFee, first?: BeforeCopy) {
  const goods = await hold(listCopiedLines<ClassicLine>(fee))
  if (!goods || !(await copyGoods(goods, fee.customerName, first))) return
  const { currentWarehouseID, currentWarehouseName, currentUserID, currentUserName } = fee
  await open(
    'shoplist',
    { source: 1 },
    {
      ...fee,
      // Its page may leave some out.
      detailList: goods,
      ...(currentWarehouseID && { warehouseID: currentWarehouseID, warehouseName: currentWarehouseName }),
      ...(currentUserID && { salesmanID: currentUserID, salesmanName: currentUserName }),
    },
  )
}

/** Begins a fee like a saved one, on the page for its kind. */
export async function copyFee(fee: SavedFee, first?: BeforeCopy): Promise<void> {
  const { payType = '' } = fee
  if (payType === 'B') return copyGoodsFee(fee, first)
  await first?.()
  if (payType === 'A' || payType === 'C')
    return open('storecost', { price: payType === 'A' ? 0 : 1, source: 1 }, fee)
  return open('otherFees', { payType }, fee)
}
