/*
 * Opens the history page with sales or returns preselected. Outside a visit the choice travels
 * with the navigation; on a visit the page is opened first and then sent the customer and salesman
 * as an event.
 */
import type { CompositeCart, Part } from '@/domain/bill/compositeCart'
import { navigateTo } from '@/runtime/navigation'
import { readUser } from '@/store/session'
import { noteMenu } from '@/use/rights'

/** The bills written before: on a visit those of its customer, else all. */
export async function openHistory(cart: CompositeCart, part: Part | undefined, isVisit: boolean) {
  // Owed goods (HHD) are listed with the sales; any other part, or none, opens the returns.
  const isSale = part?.billType === 'XSD' || part?.billType === 'HHD'
  const billType = isSale ? 'XSD' : 'XST'
  noteMenu(isVisit ? 79 : 29)
  if (!isVisit) {
    await navigateTo('/pages/report/visitBillDetail', { type: 1, title: '历史单据', billType })
    return
  }
  const page = await navigateTo('/pages/report/visitBillDetail?type=2')
  page.emit('billDetail', {
    billNo: '',
    title: '历史单据',
    salesmanID: readUser()?.id,
    customerID: cart.customerID,
    customerName: cart.customerName,
    current: isSale ? 1 : 2,
    billType,
  })
}
