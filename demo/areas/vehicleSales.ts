import { classicHead, classicLines, classicPayment } from '../company/classicBill.ts'
import { toSettle } from '../company/compositeBill.ts'
import { money } from '../company/money.ts'
import { amountOf } from '../company/postedLines.ts'
import { postBills } from '../company/posting.ts'
import { checkForSale } from '../company/sales.ts'
import { Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** The lists of a sale from a vehicle, and whether their goods leave it or come into it. */
const PARTS = [
  { billType: 'XSD', text: '销售', list: 'saleItemList', isOut: true, isIn: false },
  { billType: 'XST', text: '退货', list: 'returnItemList', isOut: false, isIn: true },
  { billType: 'CHD', text: '换货', list: 'exchangeItemList', isOut: true, isIn: true },
  { billType: 'HHD', text: '还货', list: 'returnMeetItemList', isOut: true, isIn: false },
] as const

/** All that changed hands on one stop: a bill for each list under one number, settled together. */
function save(call: UserCall) {
  const { company, body } = call
  const { warehouseID, vehicleNo } = body
  // A bill that was copied from another one belongs to no visit.
  const common = { ...classicHead(call), visitNo: vehicleNo ? String(vehicleNo) : undefined }
  const drafts = PARTS.flatMap(({ billType, text, list, isOut, isIn }) => {
    const lines = classicLines(company, body[list], text)
    if (!lines.length) return []
    const isPaid = billType === 'XSD' || billType === 'XST'
    const houses = {
      ...(isOut && { outWarehouseID: warehouseID }),
      ...(isIn && { inWarehouseID: warehouseID }),
    }
    return [{ ...common, ...houses, billType, lines, totalAmt: isPaid ? amountOf(lines) : 0 }]
  })
  if (!drafts.length) throw new Refusal('请添加商品')
  checkForSale(company, body.customerID, drafts)

  const { draft, total } = toSettle(drafts, {})
  if (draft) {
    const payment = classicPayment(company, body, total)
    Object.assign(draft, payment, { totalAmt: money(draft.totalAmt - payment.discountAmt) })
  }
  const bills = postBills(company, drafts)
  const { billNo, billType } = company.book.add({ ...common, billType: 'CXD', totalAmt: 0, bills })
  return { billNo, billType }
}

export default {
  ['/Account/vehicleMobile/vehicleSubmitMobile.html']: signedIn(save),
} satisfies Area
