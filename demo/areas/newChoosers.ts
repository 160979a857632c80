/*
 * Answers the pages where a phone picks a customer or a warehouse, and shows the stock count that
 * is open in one warehouse. Customer lists run through wanted for the filters, then through paged,
 * and take their shared fields from common; findShops also adds distances and the last visit and
 * sale from lastDays. The warehouse answers and the count detail depend on COUNTED_HOUSE, the one
 * house whose count openCount will look up. Input that can't be used ends in a Refusal.
 */
import dayjs from 'dayjs'
import { offsetDistance } from '../../src/domain/distance.ts'
import type { Company } from '../company.ts'
import { money, type Bill } from '../company/book.ts'
import type { Customer } from '../company/customers.ts'
import { customerTypes, labelsOf, routeOf } from '../company/groups.ts'
import { WAREHOUSE_TYPES } from '../company/warehouses.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { qtyText } from './saleEntry.ts'

/** What a shop may owe before it has to pay. */
const SAFE_ARREARS = 8000

/**
 * Pages count from 1 and default to 20 rows: page 2 of size 20 is slice(20, 40). A page past the
 * end is simply empty.
 */
function paged<T>(rows: readonly T[], body: UserCall['body']): T[] {
  const page = Number(body.page ?? 1)
  const size = Number(body.size ?? 20)
  // Written as a negated >= because NaN fails any comparison; testing page < 1 would let a page
  // such as "abc" through.
  if (!(page >= 1) || !(size >= 1)) throw new Refusal('页码不正确')
  return rows.slice((page - 1) * size, page * size)
}

/** Several ids come joined by commas; nothing chosen lets all through. */
function among(ids: unknown) {
  // Splitting an empty text yields one empty string. Without the filter the set would hold that
  // string, look like a choice and match almost nothing.
  const wanted = new Set(
    String(ids ?? '')
      .split(',')
      .filter(Boolean),
  )
  return (values: readonly string[]) => !wanted.size || values.some((value) => wanted.has(value))
}

const finds = (keyWords: unknown) => {
  const word = String(keyWords ?? '')
    .trim()
    .toLowerCase()
  // With no keyword the word is '', which any text contains, so the search lets everything pass.
  return (...texts: string[]) => texts.some((text) => text.toLowerCase().includes(word))
}

const daysSince = (company: Company, date: string) => dayjs(company.today).diff(date, 'day')

/** The last day of each customer's visits and sales. */
function lastDays({ book }: Company) {
  // Later entries overwrite earlier ones, so these maps hold the last day only as long as the
  // book's visits and byDate run from old to new.
  const visits = new Map<string, string>()
  const sales = new Map<string, string>()
  for (const [date, rows] of book.visits) for (const { customerID } of rows) visits.set(customerID, date)
  for (const [date, bills] of book.byDate)
    for (const { billType, customerID } of bills)
      if (billType === 'XSD' && customerID) sales.set(customerID, date)
  return { visits, sales }
}

/**
 * Zero is falsy, so it needs its own test: 3 gives "3天未下单", 0 means an order today, and undefined
 * or '' means there was none.
 */
const noSales = (days?: number | '') => (days ? `${days}天未下单` : days === 0 ? '今天已下单' : '从未下单')

/**
 * Below a kilometre the distance is rounded to tens, so 994 becomes "990m"; from 1000 on it has
 * one decimal, so 1260 becomes "1.3km".
 */
const distanceText = (metres: number) =>
  metres < 1000 ? `${Math.round(metres / 10) * 10}m` : `${(metres / 1000).toFixed(1)}km`

/**
 * The arrears field carries the room left under SAFE_ARREARS, not the debt. A debt of 3000 gives
 * 5000 and islastArrears 'N'; 5000 gives 3000 and 'Y', being over half the limit; 9000 gives 0, as
 * the room is kept from going negative.
 */
const common = (company: Company, customer: Customer) => {
  const { arrearAmt } = company.book.balanceOf(customer.customerID)
  return {
    image: '',
    classifyName: customer.customerTypeName,
    address: customer.address,
    latitude: customer.latitude,
    longitude: customer.longitude,
    isHasArrears: arrearAmt > 0 ? 'Y' : 'N',
    islastArrears: arrearAmt > SAFE_ARREARS / 2 ? 'Y' : 'N',
    arrears: money(Math.max(0, SAFE_ARREARS - arrearAmt)),
  }
}

/** The customers that pass the search and the filters of a list. */
function wanted({ company, body }: UserCall, lastVisits: ReadonlyMap<string, string>): Customer[] {
  const { settlementCustomerId, domainID, smallDomainID } = body
  // Customers carry the name of their type while the request sends its id, hence the map from name
  // to id. A name missing from the map gives undefined, which passes when no type is chosen and
  // fails as soon as one is.
  const types = new Map(customerTypes(company).map(({ text, value }) => [text, value]))
  const matches = finds(body.keyWords)
  const [isOfType, isLabelled, isOnRoute] = [among(body.classifyID), among(body.label), among(body.lineID)]
  // A missing, zero or non-numeric visitDay switches the filter off.
  const days = Number(body.visitDay) || 0
  // A customer without a visit counts as late. The limit itself does not: with visitDay 7, a visit
  // 7 days ago is left out and one 8 days ago is listed.
  const isLate = (date?: string) => !date || daysSince(company, date) > days

  // domainID matches by prefix, so a larger area takes in the districts whose ids begin with its
  // own, whereas smallDomainID has to match exactly. The balance is looked up only when customers
  // with debts are asked for.
  return company.customers.filter(
    (customer) =>
      matches(customer.customerName, customer.contactNumber) &&
      (!settlementCustomerId || customer.customerID === settlementCustomerId) &&
      (!smallDomainID || customer.domainID === smallDomainID) &&
      (!domainID || customer.domainID.startsWith(domainID)) &&
      (!days || isLate(lastVisits.get(customer.customerID))) &&
      (body.isHasArrears !== 'Y' || company.book.balanceOf(customer.customerID).arrearAmt > 0) &&
      isOfType([types.get(customer.customerTypeName)!]) &&
      isLabelled(labelsOf(customer).map(({ value }) => value)) &&
      isOnRoute([routeOf(customer)]),
  )
}

/** The nearest first when the request says where the phone is. */
function findShops(call: UserCall, isAsked: (customer: Customer) => boolean = () => true) {
  const { company, body } = call
  const { visits, sales } = lastDays(company)
  const isLocated = body.longitude && body.latitude
  const far = ({ longitude, latitude }: Customer) =>
    offsetDistance(longitude, latitude, Number(body.longitude), Number(body.latitude))

  // Sorting has to come before paging, or each page would be ordered on its own. Without a
  // position every distance is 0, and since the sort is stable the company's own order stays.
  const found = wanted(call, visits)
    .filter(isAsked)
    .map((customer) => ({ customer, metres: isLocated ? far(customer) : 0 }))
    .sort((a, b) => a.metres - b.metres)
  return paged(found, body).map(({ customer, metres }) => {
    const { customerID, customerName } = customer
    const visit = visits.get(customerID)
    const sale = sales.get(customerID)
    return {
      id: customerID,
      customerName,
      ...common(company, customer),
      labelArr: labelsOf(customer).map(({ text }) => text),
      lastVisitTime: visit ?? '',
      lastVisitDays: visit ? daysSince(company, visit) : '',
      numberVisit: Number(customerID) % 3 ? 7 : 0,
      noSalesDays: noSales(sale && daysSince(company, sale)),
      distanceStr: isLocated ? distanceText(metres) : '',
    }
  })
}

/** Every customer settles for itself here. */
const findSettlementUnits = (call: UserCall) => ({
  records: paged(wanted(call, lastDays(call.company).visits), call.body).map((customer) => ({
    settlementCustomerId: customer.customerID,
    settlementCustomerName: customer.customerName,
    ...common(call.company, customer),
  })),
})

/** Somebody is counting what lies there. */
const COUNTED_HOUSE = '404'

function openCount({ book }: Company, warehouseID: string): Bill | undefined {
  // Flattening builds a new array, so reversing it leaves the book untouched. The search then
  // meets the bill at the end of byDate first, which makes it the latest 'PKD' if the days run
  // forward.
  if (warehouseID !== COUNTED_HOUSE) return undefined
  return [...book.byDate.values()]
    .flat()
    .reverse()
    .find(({ billType }) => billType === 'PKD')
}

function findWarehouses({ company, body }: UserCall) {
  const matches = finds(body.keyWords)
  // Quoted, as in "'C'".
  const leftOut = String(body.warehouseTypeNQ ?? '')
  // The type is looked for together with its quotes, so a code can't match as part of a longer
  // one. Without warehouseTypeNQ the text is empty and no type is left out.
  const found = company.warehouses.filter(
    ({ warehouseName, warehouseType, isEnabled }) =>
      matches(warehouseName) &&
      !leftOut.includes(`'${warehouseType}'`) &&
      (!body.isEnabled || isEnabled === body.isEnabled),
  )
  return paged(found, body).map((house) => ({
    value: house.warehouseID,
    text: house.warehouseName,
    warehouseType: house.warehouseType,
    warehouseTypeStr: WAREHOUSE_TYPES[house.warehouseType],
    isFreeze: house.warehouseID === COUNTED_HOUSE ? 'Y' : 'N',
    isOverOut: house.isOverOut,
    isOverInv: house.isOverInv,
  }))
}

/** What was counted, against what the books say. */
function countDetail({ company, body }: UserCall) {
  const bill = openCount(company, COUNTED_HOUSE)
  // The detail is given for the open count alone, and the request must name both its type and its
  // number; anything else gets the same refusal.
  if (body.billType !== 'PKD' || !bill || bill.billNo !== body.billNo) throw new Refusal('单据不存在')
  const detailList = bill.lines.map(({ goods, salUnitQty, midUnitQty, invUnitQty }) => {
    // Brings the three quantities to the smallest unit. With conversions 12 and 6, a count of 2, 1
    // and 3 is 24 + 6 + 3 = 33; against 30 on hand that gives adjustQty 3 and status 'B', while
    // fewer than 30 would give 'A' and exactly 30 'C'.
    const counted = salUnitQty * goods.salUnitConversion + midUnitQty * goods.midUnitConversion + invUnitQty
    // Goods without a stock entry in this house count as 0, so whatever was counted of them is a
    // surplus.
    const onhand = company.stock.get(COUNTED_HOUSE)?.get(goods.itemID) ?? 0
    // Takes the cost price out of the goods before the rest is spread into the answer.
    const { costPrice: _, ...shown } = goods
    return {
      ...shown,
      newItemSpec: '',
      productionDate: dayjs(bill.date).subtract(60, 'day').format('YYYY-MM-DD'),
      availableQtyShow: onhand,
      availableQtyFormatShow: qtyText(goods, onhand),
      onhandQty: onhand,
      onhandQtyFormat: qtyText(goods, onhand),
      realQty: counted,
      realQtyFormat: qtyText(goods, counted),
      adjustQty: counted - onhand,
      adjustQty4Sal: 0,
      adjustQty4Mid: 0,
      adjustQty4Inv: counted - onhand,
      profitAndlossStatus: counted > onhand ? 'B' : counted < onhand ? 'A' : 'C',
      salUnitQty,
      midUnitQty,
      invUnitQty,
      remark: '',
    }
  })
  return { detailList }
}

export const newChoosers: Area = {
  [`${BUSINESS}mobile/selectCustomerListNew.html`]: signedIn((call) => findShops(call)),
  // Who has paid in advance has goods to come, or to give back.
  [`${BUSINESS}mobile/selectCustomerListForBackOrder.html`]: signedIn((call) =>
    findShops(call, ({ customerID }) => call.company.book.balanceOf(customerID).prePayAmt > 0),
  ),
  [`${BUSINESS}settlementCustomer/selectHasArrearsCustomerList.html`]: signedIn(findSettlementUnits),
  // The company keeps its places as the phones' maps count.
  [`${BUSINESS}common/convertCoordinate.html`]: signedIn(({ body }) => {
    const [latitude, longitude] = [Number(body.latitude), Number(body.longitude)]
    // Number turns missing or unreadable input into NaN, which is falsy, so this one test refuses
    // it along with zero.
    if (!latitude || !longitude) throw new Refusal('坐标不正确')
    return { latitude, longitude }
  }),

  [`${BUSINESS}mobile/enterSearch/selectWarehouseList.html`]: signedIn(findWarehouses),
  [`${BUSINESS}mobile/enterSearch/selectWarehouseListNew.html`]: signedIn(findWarehouses),
  [`${BUSINESS}invCheck/selectWarehouse`]: signedIn(({ company, body }) => {
    // openCount returns undefined for an unknown house as well, which would read as "not frozen",
    // so the house has to be checked first.
    if (!company.warehouses.some(({ warehouseID }) => warehouseID === body.warehouseID))
      throw new Refusal('仓库不存在')
    const bill = openCount(company, body.warehouseID)
    return { isFreeze: bill ? 'Y' : 'N', billNo: bill?.billNo ?? '' }
  }),
  [`${BUSINESS}billdetail/selectBillDetail.html`]: signedIn(countDetail),
}
