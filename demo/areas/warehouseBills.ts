/*
 * Serves the warehouse keeper: lists of bills going out and coming in, their details, the loadings
 * of vehicles, and the requests that issue, load and receive goods. A bill carries its order, the
 * lines as ordered and the lines as moved, the last two matched by position. Lists pass through
 * one filter on the bill and one on its order and customer, which the loadings share. What really
 * moved comes back from the app by line number, is checked in full here, and is then handed to the
 * company's warehouseBills, which does the posting.
 */
import type { Company } from '../company.ts'
import { nameOf, houseOf } from '../company/billTexts.ts'
import type { BillLine } from '../company/book.ts'
import { qtyText } from '../company/goods.ts'
import { setsIn } from '../company/plans.ts'
import { postedDelivery } from '../company/signing.ts'
import {
  statusTextOf,
  totalsOf,
  withQuantities,
  type Loading,
  type WarehouseBill,
} from '../company/warehouseBills.ts'
import { idsIn, pageOf, recorded } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { lineOf } from './billDetail.ts'
import { areaTree } from './customerGroups.ts'

const BILLS = `${BUSINESS}mobileInvOutInHead/`
const LOADINGS = `${BUSINESS}mobileInvLoadingHead/`
const CHOICES = `${BUSINESS}mobileDropDownList/`

/**
 * Two of the codes share one name, so anything that counts by name puts them together.
 */
const SOURCES: Record<string, string> = {
  FX: '访销单',
  HDD: '还货订单',
  DH: '还货订单',
  JOD: '借还货单',
  FOD: '协议兑付',
}

/** Vehicles go by district. */
const deliveryLines = ({ districts }: Company) =>
  districts
    .filter(({ parentId }) => !parentId)
    .map(({ id, domainDesc }) => ({ value: id, text: `${domainDesc}线` }))

/**
 * An empty choice lets everything through, even a bill without the value. Once something is
 * chosen, a missing value no longer matches.
 */
const among = (ids: unknown) => {
  const wanted = idsIn(ids)
  return (value: string | undefined) => !wanted.length || wanted.includes(value!)
}
/**
 * Compares the first ten characters as text, so both ends are included and a time late on the end
 * date still counts. A bound left empty is open.
 */
const isWithin = (date: string, { beginDate, endDate }: UserCall['body']) =>
  (!beginDate || date.slice(0, 10) >= beginDate) && (!endDate || date.slice(0, 10) <= endDate)
/**
 * Ignores case and outer spaces; an empty search text is found in everything.
 */
const holds = (text: string, part: unknown) =>
  text.toUpperCase().includes(
    String(part ?? '')
      .trim()
      .toUpperCase(),
  )

/** What is asked of an order and its customer. */
function orderFilter({ company, body }: UserCall) {
  const [isCustomer, isSalesman, isSource] = [
    among(body.customerID),
    among(body.salesmanID),
    among(body.sourceBillType),
  ]
  const [types, lines, areas] = [
    idsIn(body.classifID),
    idsIn(body.distributionLineID),
    idsIn(body.domainCustomerID),
  ]
  // A customer carries the name of his type, not its id, so the chosen ids are turned into names
  // first. Ids that fit no type leave no names and so match nobody.
  const typeNames = company.customerTypes.filter(({ value }) => types.includes(value)).map(({ text }) => text)
  return ({ order }: WarehouseBill) => {
    const { domainID, customerTypeName } = company.customerWith(order.customerID)
    // Districts are matched by the start of their id: "01" takes in "0103". Line and area must
    // both fit, so line "01" with area "0103" leaves only the customers under "0103".
    const isIn = (ids: readonly string[]) => !ids.length || ids.some((id) => domainID.startsWith(id))
    return (
      isCustomer(order.customerID) &&
      isSalesman(order.userID) &&
      isSource(order.billType) &&
      (!types.length || typeNames.includes(customerTypeName)) &&
      isIn(lines) &&
      isIn(areas)
    )
  }
}

function find(call: UserCall, type: WarehouseBill['type']): WarehouseBill[] {
  const { company, body } = call
  // The value is dropped, so the line can matter only through what reading book sets off; keep it
  // ahead of the use of warehouseBills.
  void company.book
  const [isState, isHouse, isVehicle] = [
    among(body.billStatus),
    among(body.warehouseID),
    among(body.vehicleID),
  ]
  const isMeant = orderFilter(call)
  // Bills that the app names here are left out of the answer.
  const listed = new Set(idsIn(body.noContainBillNo))
  // The filter makes a new array, so reversing it doesn't disturb the company's own order. A
  // dateType of "D" asks for the time of moving, anything else for the time of writing.
  return company.warehouseBills.bills
    .filter(
      (bill) =>
        bill.type === type &&
        isState(bill.status) &&
        isWithin(body.dateType === 'D' ? bill.movedAt : bill.written, body) &&
        isHouse(bill.warehouseID) &&
        isVehicle(bill.vehicleID) &&
        holds(bill.billNo, body.billNo) &&
        holds(bill.order.billNo, body.sourceBillNo) &&
        holds(bill.order.remark, body.sourceRemark) &&
        !listed.has(bill.billNo) &&
        isMeant(bill),
    )
    .reverse()
}

/**
 * The totals are those of the moved lines, not of the ordered ones, so they follow what the keeper
 * entered.
 */
const headOf = (company: Company, bill: WarehouseBill) => {
  const { order, moved } = bill
  const { customerID, customerName, address, contactNumber, longitude, latitude } = company.customerWith(
    order.customerID,
  )
  return {
    billNo: bill.billNo,
    billType: bill.type,
    billStatus: bill.status,
    billStatusStr: statusTextOf(bill),
    ...{ customerID, customerName, address, phoneNumber: contactNumber, longitude, latitude },
    sourceBillNo: order.billNo,
    sourceBillType: order.billType,
    sourceBillTypeStr: SOURCES[order.billType],
    salesmanName: nameOf(company, order.userID),
    warehouseName: houseOf(company, bill.warehouseID)?.warehouseName ?? '',
    vehicleName: houseOf(company, bill.vehicleID)?.warehouseName ?? '',
    outInTime: bill.movedAt,
    outInUserName: nameOf(company, bill.movedBy),
    remark: bill.remark,
    ...totalsOf(moved),
  }
}

/** −1 wants all rows. */
const page = <T>(rows: readonly T[], body: UserCall['body']) =>
  Number(body.size) < 0 ? rows : pageOf(rows, body)

const list = (type: WarehouseBill['type']) =>
  signedIn((call) => ({
    records: page(find(call, type), call.body).map((bill) => headOf(call.company, bill)),
  }))

/**
 * Pages count customers here, not bills. A map keeps the order in which keys were first added, so
 * the customer of the first bill found leads.
 */
function customersWith(call: UserCall) {
  const groups = new Map<string, WarehouseBill[]>()
  for (const bill of find(call, 'CK')) {
    const { customerID = '' } = bill.order
    groups.set(customerID, [...(groups.get(customerID) ?? []), bill])
  }
  const records = page([...groups], call.body).map(([value, bills]) => {
    // A group is created with a bill in it, so the first one exists and can supply the customer's
    // details for the whole group.
    const { customerName, ...head } = headOf(call.company, bills[0]!)
    // Added up over the lines of all the customer's bills, then sent under another name for the
    // quantity.
    const { billQtyStr, ...totals } = totalsOf(bills.flatMap(({ moved }) => moved))
    return {
      ...{ value, text: customerName, address: head.address, phoneNumber: head.phoneNumber },
      ...{ longitude: head.longitude, latitude: head.latitude },
      ...totals,
      sumBillQty: billQtyStr,
      billNum: bills.length,
      children: bills.map((bill) => headOf(call.company, bill)),
    }
  })
  return { records }
}

const PARTS = { XS: '销售', XT: '退货', XH: '换货' }

function detail({ company, body }: UserCall) {
  const bill = company.warehouseBills.with(body.billNo)
  // The app has to name the type it expects, so that an outgoing bill can't be opened as an
  // incoming one or the other way round.
  if (body.billType !== bill.type) throw new Refusal('单据类型不正确')
  const { lines, moved, order } = bill
  // The stock shown is that of the place the goods leave: the warehouse for "CK", the vehicle
  // otherwise.
  const source = bill.type === 'CK' ? bill.warehouseID : bill.vehicleID
  const shown = (line: BillLine) => {
    // Finds the line by identity, so it must be the very object from the bill and not a copy. The
    // position leads to its moved quantities and, plus one, is the detailNo by which the app
    // reports back.
    const at = lines.indexOf(line)
    const { salUnitQty, midUnitQty, invUnitQty } = moved[at]!
    const availableQty = company.stock.qtyOf(source!, line.goods)
    // Only lines of an "FX" order are marked with a part, and those without one count as "XS". For
    // other orders both fields stay blank.
    const part = order.billType === 'FX' ? (line.part ?? 'XS') : undefined
    return {
      ...lineOf(line),
      ...{ salUnitQty, midUnitQty, invUnitQty },
      sourceSalUnitQty: line.salUnitQty,
      sourceMidUnitQty: line.midUnitQty,
      sourceInvUnitQty: line.invUnitQty,
      detailNo: at + 1,
      billPromotionType: part ?? '',
      billPromotionTypeStr: part ? PARTS[part] : '',
      availableQty,
      availableQtyFormat: qtyText(line.goods, availableQty),
    }
  }
  const sets = setsIn(company.plans, lines, company.today).map(({ shown: plan, goods }) => {
    // The number of sets is read from the moved line of the first goods and stands for the whole
    // set.
    const issued = moved[lines.indexOf(goods[0]!)]!.plan!.sets
    return {
      ...plan,
      ...{ billPromotionType: 'XS', billPromotionTypeStr: PARTS.XS },
      ...(bill.type === 'CK' ? { outGroupCount: issued } : { inGroupCount: issued }),
      detail: goods.map(shown),
    }
  })
  const house = houseOf(company, source)
  const head = headOf(company, bill)
  // Lines that belong to a plan appear only inside their set; listing them among the plain lines
  // too would show them twice.
  return {
    ...head,
    // What waits to come in has no warehouse yet.
    warehouseName: head.warehouseName || head.vehicleName,
    isOverInv: house?.isOverInv ?? 'N',
    isOverOut: house?.isOverOut ?? 'N',
    detail: [...lines.filter(({ plan }) => !plan).map(shown), ...sets],
  }
}

/**
 * The order matters: the names are unpacked by position into the three quantities.
 */
const NUMBERS = ['outWarehouseSalNumber', 'outWarehouseMidNumber', 'outWarehouseInvNumber'] as const

/** What the keeper says has really moved, line by line. */
function movedLines({ lines }: WarehouseBill, list: unknown): BillLine[] {
  // Anything but a list counts as an empty one, which then fails at the first line.
  const rows = (Array.isArray(list) ? list : []) as Record<string, unknown>[]
  return lines.map((line, at) => {
    const row = rows.find(({ detailNo }) => Number(detailNo) === at + 1)
    const [sal, mid, inv] = NUMBERS.map((name) => Number(row?.[name] ?? NaN))
    if (![sal, mid, inv].every((qty) => qty! >= 0)) throw new Refusal(`第${at + 1}行数量不正确`)
    const qty = { salUnitQty: sal!, midUnitQty: mid!, invUnitQty: inv! }
    // The row surely exists by now, since a missing one was refused above. Without a groupCount,
    // no sets are taken as moved.
    return withQuantities(line, qty, Number(row!.groupCount ?? 0))
  })
}

const askedBills = ({ company, body }: UserCall) =>
  idsIn(body.billNos).map((billNo) => company.warehouseBills.with(billNo))

function target({ company, body }: UserCall) {
  const house = houseOf(company, String(body.warehouseID ?? ''))
  // Runs while the arguments for receiving are put together, so without a known warehouse nothing
  // is received.
  if (!house) throw new Refusal('请选择入货仓库')
  return { warehouseID: house.warehouseID, remark: String(body.remark ?? '') }
}

/** "访销单3单 还货订单1单" */
function relationOf({ bills }: Loading) {
  // Counts bills by name, not by code: two "FX", one "HDD" and one "DH" give "访销单2单 还货订单2单".
  const names = bills.map(({ order }) => SOURCES[order.billType]!)
  return [...new Set(names)]
    .map((name) => `${name}${names.filter((each) => each === name).length}单`)
    .join(' ')
}

function loadingOf(company: Company, loading: Loading) {
  // Covers all bills on the vehicle, even if only one of them met the search.
  const { weightStr, volumeStr, billQtyStr } = totalsOf(loading.bills.flatMap(({ moved }) => moved))
  return {
    billNo: loading.billNo,
    billType: 'ZC',
    loadTime: loading.time,
    loadUserName: nameOf(company, loading.userID),
    warehouseName: houseOf(company, loading.warehouseID)?.warehouseName ?? '',
    vehicleName: houseOf(company, loading.vehicleID)?.warehouseName ?? '',
    assistedUserName: loading.assistantIDs.map((id) => nameOf(company, id)).join(','),
    ...{ billQtyStr, weightStr, volumeStr },
    relationDescription: relationOf(loading),
  }
}

function findLoadings(call: UserCall) {
  const { company, body } = call
  void company.book
  const [isVehicle, isDeliverer] = [among(body.vehicleID), among(body.deliverUserID)]
  const assistants = idsIn(body.assistedUserID)
  const isMeant = orderFilter(call)
  // One fitting bill is enough for a loading to be listed.
  const found = company.warehouseBills.loadings.filter(
    (loading) =>
      isWithin(loading.time, body) &&
      isVehicle(loading.vehicleID) &&
      isDeliverer(loading.deliverUserID) &&
      (!assistants.length || loading.assistantIDs.some((id) => assistants.includes(id))) &&
      holds(loading.billNo, body.billNo) &&
      loading.bills.some(isMeant),
  )
  // Sorts the filtered copy, latest first; loadings of the same time go by number, highest first.
  found.sort((a, b) => b.time.localeCompare(a.time) || b.billNo.localeCompare(a.billNo))
  return { records: pageOf(found, body).map((loading) => loadingOf(company, loading)) }
}

/** The keeper's work: goods go out, onto a vehicle, and back. */
export default {
  [`${BILLS}selectInvOutList`]: list('CK'),
  [`${BILLS}selectInvInList`]: list('RK'),
  [`${BILLS}selectInvOutListGroupCustomer`]: signedIn(customersWith),
  [`${BILLS}selectBillDetail`]: signedIn(detail),

  /** "1" loads, "2" only issues. */
  [`${BILLS}mobileBatchOutWarehouse`]: signedIn((call) => {
    const { company, user, body } = call
    const bills = askedBills(call)
    if (body.exitWarehouseType !== 1) return company.warehouseBills.issue(bills, user)
    const run = { warehouseID: String(body.warehouseID ?? ''), ...postedDelivery(company, body) }
    company.warehouseBills.load(bills, user, run)
  }),
  [`${BILLS}mobileSingleOutWarehouse`]: signedIn(({ company, user, body }) => {
    // The quantities are checked before the bill is issued, so one bad line stops the whole bill.
    const bill = company.warehouseBills.with(body.billNo)
    company.warehouseBills.issue([bill], user, movedLines(bill, body.detailList))
  }),
  [`${BILLS}mobileBatchInWarehouse`]: signedIn((call) =>
    call.company.warehouseBills.receive(askedBills(call), call.user, target(call)),
  ),
  [`${BILLS}mobileAloneInWarehouse`]: signedIn((call) => {
    const { company, user, body } = call
    const bill = company.warehouseBills.with(body.billNo)
    // The warehouse is checked before the quantities, so with both wrong the refusal is about the
    // warehouse.
    company.warehouseBills.receive([bill], user, target(call), movedLines(bill, body.detailList))
  }),

  [`${LOADINGS}selectLoadingList`]: signedIn(findLoadings),
  [`${LOADINGS}selectBillDetail`]: signedIn(({ company, body }) => {
    void company.book
    const loading = company.warehouseBills.loadings.find(({ billNo }) => billNo === body.billNo)
    if (!loading) throw new Refusal('单据不存在')
    return {
      ...loadingOf(company, loading),
      detail: loading.bills.map((bill) => {
        // Each bill's number is renamed, so that it can't be confused with the number of the
        // loading around it.
        const { billNo: outBillNo, ...head } = headOf(company, bill)
        return { ...head, outBillNo }
      }),
    }
  }),

  [`${CHOICES}selectDistributionLineList`]: recorded(({ company }) => deliveryLines(company)),
  [`${CHOICES}selectCustomerTypeList`]: recorded(({ company }) => company.customerTypes),
  [`${CHOICES}selectDomainTreeList.html`]: signedIn(areaTree),
} satisfies Area
