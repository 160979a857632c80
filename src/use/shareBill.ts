import { baseUrl } from '@/common/request'
import { share } from '@/platform/share'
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
