import { navigateTo } from '@/runtime/navigation'
import { readUser } from '@/store/session'
import { noteMenu } from '@/use/rights'
import type { CustomerCart } from './customerBill'

/** The bills written before: on a visit those of its customer, else all. `more` is what the list is told besides. */
export async function openHistory(cart: CustomerCart, billType: string, isVisit: boolean, more: object = {}) {
  const title = '历史单据'
  noteMenu(isVisit ? 79 : 29)
  if (!isVisit) {
    await navigateTo('/pages/report/visitBillDetail', { type: 1, title, billType })
    return
  }
  const page = await navigateTo('/pages/report/visitBillDetail?type=2')
  page.emit('billDetail', {
    billNo: '',
    title,
    salesmanID: readUser()?.id,
    customerID: cart.customerID,
    customerName: cart.customerName,
    ...more,
    billType,
  })
}
