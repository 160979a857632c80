/*
 * Lists and counts sales orders and moves them along: the office assigns a driver and vehicle, a
 * driver takes orders himself, and a hand-over turns an order into a delivery. Both reading pages
 * share findOrders and then inState, so their filters agree. The writing handlers check the right
 * first, then the input, and only then call dispatch or handOver, so a refused request doesn't
 * reach the step that changes orders.
 */
import { SALES_ORDERS, statusText } from '../company/billKinds.ts'
import { billsMatching } from '../company/billsMatching.ts'
import { headOf, houseOf, vehicleOf } from '../company/billTexts.ts'
import { smallestUnits, type Bill, type BillStatus, type BillType } from '../company/book.ts'
import { classicLines, classicPayment, picturesIn } from '../company/classicBill.ts'
import { dispatch, handOver } from '../company/deliveries.ts'
import { checkRight } from '../company/menus.ts'
import { money, sum } from '../company/money.ts'
import { among, amongQuoted, idsIn, pageOf, search } from '../lists.ts'
import { BUSINESS, fromJson, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill } from './billDetail.ts'

const LIST = `${BUSINESS}salOrderManage/`
/** The menus of the office's list and of the driver's. */
const [OFFICE, DRIVER] = [30, 50]

const NAMES: Partial<Record<BillType, string>> = {
  XSY: '销',
  XTY: '退',
  HDD: '还',
  CHDD: '换',
  JOD: '借',
  FOD: '兑',
}

/** The orders that are asked for, in any state. */
function findOrders({ company, user, body }: UserCall): Bill[] {
  // The state is deliberately not a filter here: selectOrderCount needs the orders of all states
  // to count them, and the callers narrow them afterwards with inState.
  const isFound = search(body.keyWords)
  const [isArea, isPart] = [among(body.domainID), among(body.smallDomainID)]
  const isOnVehicle = amongQuoted(body.vehicleID)
  // A driver sees what waits for somebody, and what he has taken himself.
  const isOwn = (order: Bill) =>
    body.searchFrom !== 'B' ||
    user.userTypeCode === '001' ||
    order.billStatus === 'A' ||
    order.deliverUserID === user.id
  return billsMatching(company.book, {
    types: body.billType ? [body.billType] : SALES_ORDERS,
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    goods: idsIn(body.itemID),
    customers: idsIn(body.customerID),
    users: idsIn(body.salesmanID),
    deliverers: idsIn(body.deliverUserID),
    where(order) {
      const { customerName, domainID } = company.customerWith(order.customerID)
      // The larger area above the customer's district. domainID may name either of the two, so
      // both go to isArea, while smallDomainID is held against the district alone.
      const whole = company.districts.find(({ id }) => id === domainID)?.parentId
      return (
        isOwn(order) &&
        isFound(order.billNo, customerName) &&
        isArea(domainID, whole) &&
        isPart(domainID) &&
        isOnVehicle(vehicleOf(company, order)?.warehouseID)
      )
    },
  })
}

/**
 * Without a state the orders come back as they are.
 */
const inState = (orders: readonly Bill[], state: unknown) =>
  state ? orders.filter(({ billStatus }) => billStatus === state) : orders

/**
 * Counts what was really delivered, which may differ from the order's own total. An order that
 * isn't in state 'C', or has no delivery, adds 0.
 */
const deliveredAmt = ({ billStatus, delivery }: Bill) =>
  billStatus === 'C' && delivery ? delivery.totalAmt : 0

/**
 * Takes the call once and returns the function for map, which builds one row per order. A billType
 * without an entry in NAMES leaves billTypeShortName undefined.
 */
function rowOf({ company }: UserCall) {
  return (order: Bill) => {
    const { billNo, billType, billStatus, totalAmt, isMall } = order
    const head = headOf(company, order)
    return {
      ...{ billNo, billType, billStatus, totalAmt },
      billTypeName: head.billTypeName,
      billTypeShortName: NAMES[billType],
      billStatusName: statusText(order),
      customerName: head.customerName,
      salesmanName: head.salesmanName,
      warehouseName: head.warehouseName,
      consignAmt: deliveredAmt(order),
      billDate: head.billDate,
      deliverUserName: head.deliverUserName,
      vehicleName: head.vehicleName,
      remark: order.remark,
      isMallOrder: isMall ? 'Y' : 'N',
    }
  }
}

/** Sales orders on their way: the office sends somebody, a driver takes them, the customer gets what he gets. */
export default {
  [`${LIST}selectOrderCount.html`]: signedIn((call) => {
    // One search feeds all figures. The four counts by state ignore the chosen billStatus, so the
    // tabs keep their numbers, whereas count, totalAmt and consignAmt follow it.
    const found = findOrders(call)
    const countOf = (state: BillStatus) => inState(found, state).length
    const shown = inState(found, call.body.billStatus)
    return {
      dispatchCount: countOf('A'),
      deliveryCount: countOf('B'),
      accomplishCount: countOf('C'),
      allCount: found.length,
      count: money(sum(shown, ({ lines }) => sum(lines, smallestUnits))),
      totalAmt: sum(shown, ({ totalAmt }) => totalAmt),
      consignAmt: sum(shown, deliveredAmt),
    }
  }),
  [`${LIST}selectOrderList.html`]: signedIn((call) =>
    pageOf(inState(findOrders(call), call.body.billStatus), call.body).map(rowOf(call)),
  ),
  [`${LIST}selectUserWarehouseList.html`]: signedIn(({ company, body }) =>
    company.warehouses
      .filter(({ salesmanID }) => salesmanID && salesmanID === String(body.salesmanID))
      .map(({ warehouseID: value, warehouseName: text }) => ({ value, text })),
  ),

  ['/Account/salOrderMobile/updateDeliveryOrder.html']: signedIn((call) => {
    const { company, body } = call
    checkRight(call, [OFFICE], '指定车辆')
    // A missing id turns into the text "undefined", which the staff check below then refuses like
    // any other unknown id.
    const deliverUserID = String(body.deliverUserID)
    if (!company.staff.some(({ id }) => id === deliverUserID)) throw new Refusal('配送员不存在')
    // Only a warehouse of type 'C' will do as a vehicle; an ordinary one is refused with the same
    // words as an unknown one.
    if (houseOf(company, String(body.warehouseID))?.warehouseType !== 'C') throw new Refusal('配送车辆不存在')
    dispatch(company, [askedBill(call)], { deliverUserID, vehicleID: String(body.warehouseID) }, '指定车辆')
  }),
  ['/Account/salOrderForMobile/updateDeliveryOrderForMobile.html']: signedIn((call) => {
    const { company, user, body } = call
    checkRight(call, [DRIVER], '接单', 'isAllowOrderTaking')
    // askedBill reads the number from a call, so each order gets a copy of the call whose body
    // holds just its own billNo.
    const orders = idsIn(body.billNo).map((billNo) => askedBill({ ...call, body: { billNo } }))
    if (!orders.length) throw new Refusal('请先选择单据')
    // The vehicle is optional when a driver takes orders, but one that is named must belong to
    // him, which the next check makes sure of.
    const vehicleID = body.warehouseID ? String(body.warehouseID) : undefined
    if (vehicleID && houseOf(company, vehicleID)?.salesmanID !== user.id)
      throw new Refusal('只能用自己的车辆接单')
    dispatch(company, orders, { deliverUserID: user.id, vehicleID }, '接单')
  }),

  ['/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html']: signedIn((call) => {
    const { company, user, body } = call
    checkRight(call, [OFFICE, DRIVER], '转单')
    const order = askedBill(call)
    const lines = classicLines(company, body.itemList, '配送')
    if (!lines.length) throw new Refusal('请填写配送数量')
    // The payment fields come as JSON in headInfo, but brandArrearAndPrepayList stands beside it
    // in the body, so the two are put together for classicPayment.
    const head = fromJson<Record<string, any>>(body.headInfo)
    const payment = { ...head, brandArrearAndPrepayList: body.brandArrearAndPrepayList }
    const { billNo, billType } = handOver(company, order, user, {
      lines,
      // Passed as a function because the amount to pay comes from handOver and isn't known here.
      pay: (amount) => classicPayment(company, payment, amount),
      remark: String(head.remark ?? ''),
      pictures: picturesIn(body),
    })
    // Number and type are those of the bill that handOver returned, not of the order that was
    // asked for.
    return { billNo, billType }
  }),
} satisfies Area
