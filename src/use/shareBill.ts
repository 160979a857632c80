import { fetchBill, type BillId, type SavedBill } from '@/api/bills'
import { turnIntoDebt, type OnlinePayment } from '@/api/onlinePayment'
import { baseUrl, isRefusal } from '@/common/request'
import { num } from '@/domain/bill/units'
import { canShare, share } from '@/platform/share'
import { readUser } from '@/store/session'

export interface SharedBill {
  billNo: string
  billType: string
  billDate: string
  customerName: string
  amount: number
}

/** Sends the customer a link to his bill. What becomes of it changes nothing here. */
export function shareBill({ billNo, billType, billDate, customerName, amount }: SharedBill) {
  const query = new URLSearchParams({ billNo, billType, enterpriseCode: readUser()?.enterpriseCode ?? '' })
  const kind = billType === 'ZHD' ? 'composite' : 'sale'
  return share({
    title: customerName,
    text: [billNo, billDate, `￥${amount}`].join('\r\n'),
    url: `${baseUrl()}/erpReport/#/share/${kind}?${query}`,
  }).catch(() => {})
}

interface Composite {
  detailList?: BillId[] | null
}
/** What is to be paid online stands in the sale, which is one part of a composite bill. */
async function fetchSale({ billNo, billType }: BillId): Promise<SavedBill | undefined> {
  if (billType !== 'ZHD') return fetchBill({ billNo, billType })
  const { detailList } = await fetchBill<Composite>({ billNo, billType })
  const sale = detailList?.find((part) => part.billType === 'XSD')
  return sale ? fetchSale(sale) : undefined
}

/** What was to be paid online becomes a debt. After a lost answer the bill tells whether it did. */
export async function settleAsDebt(payment: OnlinePayment) {
  try {
    await turnIntoDebt(payment)
  } catch (error) {
    if (isRefusal(error)) throw error
    const sale = await fetchSale(payment)
    const isDebt = sale?.zgfPayAmt !== undefined && !num(sale.zgfPayAmt) && sale.thirdPayStatus !== 'Y'
    if (!isDebt) throw error
  }
}

/** A bill that its customer gets to see is one that he owes. Answers false where nothing can be shared. */
export async function shareAsDebt(
  payment: OnlinePayment,
  payer: Pick<SharedBill, 'billDate' | 'customerName'>,
) {
  if (!canShare()) return false
  await settleAsDebt(payment)
  void shareBill({ ...payment, ...payer })
  return true
}
