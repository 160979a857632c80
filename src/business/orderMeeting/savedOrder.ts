/*
 * Copies a saved meeting order into the cart. The lines are fetched before replaceOrder touches
 * the stored order, so no answer or a refusal by the user leaves that order as it was.
 */
import { listCopiedLines, type SavedBill } from '@/api/bills'
import type { ClassicLine } from '@/domain/classic/line'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import type { BeforeCopy } from '@/use/bill'
import { replaceOrder } from './order'

interface SavedMeetingOrder extends SavedBill {
  salOrderMeetID?: string
  salOrderMeetName?: string
}

/** Begins an order with what a saved one holds, for the same customer and at the same meeting. */
export async function copyMeetingOrder(bill: SavedMeetingOrder, first?: BeforeCopy) {
  const meeting = { text: bill.salOrderMeetName, data: bill.salOrderMeetID }
  const customer = { data: bill.customerName, id: bill.customerID }
  const lines = await hold(listCopiedLines<ClassicLine>(bill))
  // An empty list is no failure: it passes, and the stored order is replaced by one without lines.
  if (!lines || !(await replaceOrder(meeting, customer, lines, first))) return
  const cart = await navigateTo('/pages/functions/booking/shoppingCart')
  const { remark, billType } = bill
  cart.emit('defaultParams', { remark, type: 2, isEdit: false, billType })
}
