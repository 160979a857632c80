/*
 * Lists orders, moves them from 'A' to 'B' with a request to the warehouse, and records whether
 * the customer takes the goods wholly, partly or not at all. find serves both the counts and the
 * pages, so the two follow the same filters. Signing changes the order and its warehouse bill
 * together; signAll and signOrderPromotion therefore each undo their earlier steps when a later
 * one throws.
 */
import { offsetDistance } from '../../src/domain/distance.ts'
import { thisMinute } from '../clock.ts'
import { billsMatching } from '../company/billsMatching.ts'
import { kindOf } from '../company/billKinds.ts'
import { countText, headOf } from '../company/billTexts.ts'
import type { Bill, BillStatus } from '../company/book.ts'
import { materialsWithGoods } from '../company/materialBills.ts'
import { checkRight, ORDER_MENUS } from '../company/menus.ts'
import { paymentOf } from '../company/payment.ts'
import { moveOn, reviewedBy } from '../company/posting.ts'
import {
  checkToSign,
  deliveryOf,
  dueAmt,
  isToSign,
  postedDelivery,
  SIGNED_ORDERS,
  signedLines,
  signOrder,
  signWhole,
  takeBack,
} from '../company/signing.ts'
import { idsIn, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill } from './billDetail.ts'

const ORDERS = `${BUSINESS}mobileSalOrderPromotion/`
const STOCK = `${BUSINESS}mobileInvOutInHead/`

/**
 * The codes are bill statuses as well: the count route passes each one to find and uses it as the
 * key of its answer. Tabs that a user has stored take precedence over these.
 */
const TABS = [
  { name: '待审核', code: 'A', sort: 1 },
  { name: '待出库', code: 'B', sort: 2 },
]

function find({ company, user, body }: UserCall, states: readonly BillStatus[]): Bill[] {
  const isFound = search(body.keyWords)
  const nameOfCustomer = ({ customerID }: Bill) => company.customerWith(customerID).customerName
  // Only visit-sale orders are approved here; what is signed for has states of its own.
  const isForDriver = states.includes('D')
  // A driver has his own orders, and those that nobody has taken.
  const isOwn = ({ deliverUserID }: Bill) =>
    user.userTypeCode !== '003' || !deliverUserID || deliverUserID === user.id
  // With 'D' among the states the state filter is left empty and isToSign decides instead, over
  // the types in SIGNED_ORDERS. With ['A'] only 'FX' bills in state 'A' are asked for.
  const found = billsMatching(company.book, {
    types: isForDriver ? SIGNED_ORDERS : ['FX'],
    states: isForDriver ? [] : states,
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    customers: idsIn(body.customerID),
    users: idsIn(body.salesmanID),
    makers: idsIn(body.createUserId),
    houses: idsIn(body.warehouseID),
    billNo: body.billNo,
    remark: body.remark,
    // A bill whose isSynced was never set counts as 'N'; without isSyncWms in the request both
    // kinds pass.
    where: (bill) =>
      (!isForDriver || (isToSign(bill) && isOwn(bill))) &&
      (!body.isSyncWms || (bill.isSynced ? 'Y' : 'N') === body.isSyncWms) &&
      isFound(bill.billNo, nameOfCustomer(bill)),
  })
  // Who delivers has the orders of a customer together.
  return body.sortField === 'customerName'
    ? found.sort((a, b) => nameOfCustomer(a).localeCompare(nameOfCustomer(b), 'zh'))
    : found
}

function rowOf({ company, body }: UserCall) {
  // Without both coordinates the distance stays an empty text rather than "0.0km"; 1234 metres
  // would read "1.2km".
  const isLocated = body.longitude && body.latitude
  return (bill: Bill) => {
    const head = headOf(company, bill)
    const { contactNumber: phoneNumber, address, longitude, latitude } = company.customerWith(bill.customerID)
    const metres = isLocated
      ? offsetDistance(longitude, latitude, Number(body.longitude), Number(body.latitude))
      : 0
    return {
      billNo: bill.billNo,
      billType: bill.billType,
      billTypeStr: head.billTypeName,
      customerID: head.customerID,
      customerName: head.customerName,
      totalAmt: dueAmt(company, bill),
      createTime: head.entryDateTime,
      isSyncWms: bill.isSynced ? 'Y' : 'N',
      outWarehouseQtyStr: countText(company.warehouseBills.leftFor(bill).filter(({ part }) => part !== 'XT')),
      ...{ phoneNumber, address, longitude, latitude },
      distanceStr: isLocated ? `${(metres / 1000).toFixed(1)}km` : '',
      ...deliveryOf(company, bill),
    }
  }
}

/**
 * The body is replaced, so askedBill sees one number and none of the other fields in the request.
 */
const orderWith = (call: UserCall, billNo: unknown) => askedBill({ ...call, body: { billNo } })
const askedOrders = (call: UserCall) => idsIn(call.body.billNos).map((billNo) => orderWith(call, billNo))

/** Signs for all of them or, when one can't be, for none. */
function signAll(call: UserCall, sign: (order: Bill) => void) {
  // Each order is kept with its state from before signing, and only once sign has returned. If the
  // third of three fails, the first two are taken back, while the third is not touched here: sign
  // itself must leave an order that it refuses unchanged.
  const signed: [order: Bill, before: BillStatus][] = []
  try {
    for (const order of askedOrders(call)) {
      // Read before sign is called, since the undo below needs the former state.
      const { billStatus } = order
      sign(order)
      signed.push([order, billStatus])
    }
  } catch (error) {
    for (const [order, before] of signed) {
      takeBack(call.company, [order])
      moveOn(call.company, [order], before, { delivery: undefined, signState: undefined })
      call.company.warehouseBills.stepBack([order], 'D')
    }
    throw error
  }
}

/** Visit-sale orders on their way: approved by the office, signed for at the customer's door. */
export default {
  [`${BUSINESS}mobile/bill/selectNewUserMenu.html`]: signedIn(
    ({ user }) => user.ownSettings.get('order tabs') ?? JSON.stringify(TABS),
  ),
  [`${ORDERS}selectOrderPromotionCount`]: signedIn((call) =>
    Object.fromEntries(TABS.map(({ code }) => [code, find(call, [code as BillStatus]).length])),
  ),
  [`${ORDERS}selectOrderPromotionPage`]: signedIn((call) => {
    const found = find(call, idsIn(call.body.billOrderStatus) as BillStatus[])
    // A negative size asks for everything in one page; a missing one gives NaN, which is not below
    // 0, and goes to pageOf.
    const rows = Number(call.body.size) < 0 ? found : pageOf(found, call.body)
    return { records: rows.map(rowOf(call)) }
  }),

  [`${STOCK}mobileUpdateBatchCheck`]: signedIn((call) => {
    const { company, user } = call
    checkRight(call, ORDER_MENUS, '审核')
    const orders = askedOrders(call)
    // All orders are checked before the first one moves, so a single late order holds up the whole
    // batch and none is half approved.
    const late = orders.find(({ billStatus }) => billStatus !== 'A')
    if (late) throw new Refusal(`单据${late.billNo}${headOf(company, late).billStatusStr}，不能审核`)
    moveOn(company, orders, 'B', reviewedBy(user))
    for (const order of orders) company.warehouseBills.request(order)
  }),

  [`${STOCK}mobileBatchSignIn`]: signedIn((call) => {
    const { company, user, body } = call
    signAll(call, (order) => signWhole(company, order, user, body.isPayAmt === '2'))
  }),
  [`${ORDERS}mobileBatchRefuseSignIn`]: signedIn((call) =>
    signAll(call, (order) =>
      signOrder(call.company, order, call.user, [], () => ({ discountAmt: 0, postings: [] })),
    ),
  ),
  [`${ORDERS}updateDeliverDetail`]: signedIn((call) => {
    const delivery = postedDelivery(call.company, call.body)
    for (const billNo of idsIn(call.body.billNo)) {
      const order = orderWith(call, billNo)
      // The reload comes first: if it throws, this order still has its former delivery fields.
      call.company.warehouseBills.reload(order, delivery.vehicleID)
      Object.assign(order, delivery)
    }
  }),
  [`${ORDERS}signOrderPromotion`]: signedIn((call) => {
    const { company, user, body } = call
    const order = orderWith(call, body.billNo)
    // Who sends it twice hears of the order, not of crates that he has taken back already.
    checkToSign(order)
    const delivery = postedDelivery(company, body)
    const lines = body.isRejection ? [] : signedLines(company, body.itemList)
    // Empty or missing amounts count as 0: '30', '' and 20 make 50. The sum only tells whether
    // money was taken at all.
    const paidFor = Number(body.payAmt || 0) + Number(body.arrearAmt || 0) + Number(body.prePayAmt || 0)
    const { isFree } = kindOf(order)
    const materials = materialsWithGoods(call, {
      ...thisMinute(),
      userID: user.id,
      customerID: order.customerID!,
    })
    if (!lines.length && paidFor) throw new Refusal('整单拒收不能收款')
    if (isFree && paidFor) throw new Refusal('商品已付款，不能再次收款')
    // Handed over as a function because the total is worked out from the signed lines inside
    // signOrder.
    const pay = (total: number) =>
      isFree ? { discountAmt: 0, postings: [] } : paymentOf(company, body, total)
    const { warehouseBills } = company
    // Noted before the reload, so that a failed signature can put the goods back on their vehicle.
    // Without a warehouse bill the new vehicle stands in for it.
    const former = warehouseBills.of(order)?.vehicleID ?? delivery.vehicleID
    warehouseBills.reload(order, delivery.vehicleID)
    try {
      signOrder(company, order, user, lines, pay, materials)
    } catch (error) {
      warehouseBills.reload(order, former)
      throw error
    }
    // Only a missing remark or accessoryList keeps the former value; an empty text or an empty
    // list clears it.
    const { remark = order.remark, accessoryList } = body
    const pictures = accessoryList?.map(({ picUrl }: { picUrl: unknown }) => String(picUrl)) ?? order.pictures
    Object.assign(order, delivery, { remark: String(remark), pictures })
  }),
} satisfies Area
