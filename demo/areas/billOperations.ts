import type { Company } from '../company.ts'
import { SALES_ORDERS, statusText, type BillType } from '../company/billKinds.ts'
import type { Bill } from '../company/book.ts'
import { deliver, giveBack, refuseDelivery } from '../company/deliveries.ts'
import { checkRight } from '../company/menus.ts'
import { isOnlineSale, isPaidOnline } from '../company/payment.ts'
import { callOff, moveOn, reviewedBy, strike } from '../company/posting.ts'
import { strikeOrder, struckWith } from '../company/signing.ts'
import { BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill } from './billDetail.ts'

type Operation = (call: UserCall, bill: Bill) => void

/** The menu "历史单据", whose buttons undo and approve bills. */
const HISTORY = 29

/** The posted bill, when it is of one of these types. */
function billOf(call: UserCall, types: readonly BillType[]): Bill {
  const bill = askedBill(call)
  if (!types.includes(bill.billType)) throw new Refusal('单据类型不正确')
  return bill
}

const on = (types: readonly BillType[], operate: Operation) =>
  signedIn((call) => operate(call, billOf(call, types)))

/** Some older paths have another word for a success. */
const done = () => {
  const envelope = { code: 'success', message: '操作成功', data: null }
  return new Plain('application/json;charset=utf-8', JSON.stringify(envelope))
}

/** All that goes when this bill is struck: what was written as one, and a run from a vehicle as a whole. */
function together(company: Company, bill: Bill): readonly Bill[] {
  const run = bill.coverNo?.startsWith('CXD') ? company.book.billWith(bill.coverNo) : undefined
  return struckWith(company, run ?? bill)
}

/** No switch keeps their users from undoing these. */
const ALWAYS_STRUCK: readonly BillType[] = ['FYD', 'SKD', 'SKJ', 'ZHD']
const strikeSwitch = ({ billType }: Bill) => (ALWAYS_STRUCK.includes(billType) ? undefined : 'isAllowRed')

const strikeBill: Operation = (call, bill) => {
  const { company, user } = call
  const bills = together(company, bill)
  if (isPaidOnline(company, bills)) throw new Refusal('客户已在线支付，不能再修改')
  // Who has written a bill takes it back himself when the customer doesn't pay it online after all.
  if (bill.userID !== user.id || !isOnlineSale(company, bills))
    checkRight(call, [HISTORY], '红冲', strikeSwitch(bill))
  strike(company, bills)
}

const strikeOrdered: Operation = (call, order) => {
  checkRight(call, [HISTORY], '红冲', 'isAllowRed')
  strikeOrder(call.company, order)
}

const callBillOff: Operation = (call, bill) => {
  checkRight(call, [HISTORY], '作废')
  callOff(call.company, bill)
}

/** The keeper confirms from where to where the goods go. */
const approveTransfer: Operation = (call, bill) => {
  const { company, user, body } = call
  checkRight(call, [HISTORY], '审核')
  if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能审核`)
  const outWarehouseID = String(body.outWarehouseID || bill.outWarehouseID)
  const inWarehouseID = String(body.inWarehouseID || bill.inWarehouseID)
  if (outWarehouseID === inWarehouseID) throw new Refusal('出货仓库和入货仓库不能相同')
  moveOn(company, [bill], 'B', { outWarehouseID, inWarehouseID, ...reviewedBy(user) })
}

const strikeCollection = (type: BillType) =>
  signedIn((call) => {
    strikeBill(call, billOf({ ...call, body: { billNo: call.query.billNo } }, [type]))
    return done()
  })

const SALES = ['XSD', 'XST', 'CHD', 'HHD'] as const
const MOBILE = '/Account/'

export default {
  // Among bills the app takes an exchange that is still to be brought for one.
  [`${MOBILE}vehicleMobile/updateRedStrikVehicleMobile.html`]: on([...SALES, 'CHDD'], (call, bill) =>
    (bill.billType === 'CHDD' ? strikeOrdered : strikeBill)(call, bill),
  ),
  [`${BUSINESS}saleMobile/redSynthesize`]: on(['ZHD', ...SALES], strikeBill),
  [`${MOBILE}salOrderItemForMobile/updateRedStrikForMobile.html`]: on(['DHD'], strikeBill),
  [`${MOBILE}purchaseInStockMobile/updateRed.html`]: on(['CGD'], strikeBill),
  [`${MOBILE}purchaseReturnStockMobile/updateRed.html`]: on(['CGT'], strikeBill),
  [`${MOBILE}invWarehouseMobile/updateRedStrik.html`]: on(['DBD'], strikeBill),
  [`${MOBILE}feebillForVue/customerFeeForVue/isRedStrikForFeeForVue.html`]: signedIn((call) => {
    strikeBill(call, billOf(call, ['FYD']))
    return done()
  }),
  [`${MOBILE}salPayVue/salPayIsRedStrikMobile.html`]: strikeCollection('SKD'),
  [`${MOBILE}salPayVue/salPayIsRedStrikNewMobile.html`]: strikeCollection('SKJ'),

  [`${MOBILE}purchaseInStockMobile/cancelPurchaseInStock.html`]: on(['CGD'], callBillOff),
  [`${MOBILE}purchaseReturnStockMobile/cancelPurchaseReturnStockMobile.html`]: on(['CGT'], callBillOff),
  [`${MOBILE}invWarehouseMobile/cancelInvMove.html`]: on(['DBD'], callBillOff),
  [`${MOBILE}salOrderMobile/updateCancelOrder.html`]: on(SALES_ORDERS, callBillOff),

  [`${MOBILE}invWarehouseMobile/updateRecord.html`]: on(['DBD'], approveTransfer),

  [`${MOBILE}salOrderMobile/updateReceiptDeliveryOrder.html`]: on(
    SALES_ORDERS,
    ({ company, user, body }, order) => {
      if (body.operationType === 'Y') deliver(company, order, user, String(body.arrearPayType) === '2')
      else refuseDelivery(company, order)
    },
  ),
  [`${MOBILE}salOrderMobile/updateCancelDeliveryOrder.html`]: on(SALES_ORDERS, ({ company }, order) =>
    giveBack(company, order),
  ),
  [`${MOBILE}salOrderMobile/updateRedStrikOrder.html`]: on(SALES_ORDERS, strikeOrdered),
} satisfies Area
