import { classicHead, classicLines, classicPayment } from '../company/classicBill.ts'
import { money } from '../company/money.ts'
import { amountOf } from '../company/postedLines.ts'
import { postBills } from '../company/posting.ts'
import { checkForSale } from '../company/sales.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** What can change hands at the counter, and where its goods stand in a posted bill. */
const KINDS = {
  XSD: { list: 'saleItemList', text: '销售', sign: 1 },
  XST: { list: 'returnItemList', text: '退货', sign: -1 },
  // Exchanged and owed goods carry no money.
  CHD: { list: 'exchangeItemList', text: '换货', sign: 0 },
  HHD: { list: 'returnMeetItemList', text: '还货', sign: 0 },
}

function save(call: UserCall) {
  const { company, body } = call
  const billType = body.billType as keyof typeof KINDS
  if (!Object.hasOwn(KINDS, billType)) throw new Refusal('单据类型不正确')
  const { list, text, sign } = KINDS[billType]
  const lines = classicLines(company, body[list], text)
  if (!lines.length) throw new Refusal('请添加商品')
  checkForSale(company, body.customerID, [{ billType, lines }])
  const total = sign * amountOf(lines)
  const payment = sign ? classicPayment(company, body, total) : { discountAmt: 0, postings: [] }
  const { warehouseID } = body
  const [bill] = postBills(company, [
    {
      ...classicHead(call),
      ...payment,
      billType,
      lines,
      totalAmt: money(Math.abs(total) - payment.discountAmt),
      ...(billType !== 'XST' && { outWarehouseID: warehouseID }),
      ...((billType === 'XST' || billType === 'CHD') && { inWarehouseID: warehouseID }),
    },
  ])
  return { billNo: bill!.billNo, billType }
}

/** Bills that are written at the counter, without a visit. */
export default {
  ['/Account/vehicleMobile/addBillingMobile.html']: signedIn(save),
  // This company wants nothing noted on every line.
  [`${BUSINESS}recordRemarkController/selectRemarkList.html`]: signedIn(() => ''),
} satisfies Area
