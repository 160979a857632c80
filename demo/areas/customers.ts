/*
 * Serves the lists in which customers are looked up, from the rich cards of findShops down to
 * plain pairs of id and name. Most routes let customersMatching apply the filters of the request,
 * then cut a page with pageOf and build rows for that page alone. findShops adds an order by route
 * or distance, the state of visits and the time since the last sale. The list of units folds shops
 * that settle together into one row. cardOf supplies the fields that both kinds of rows share.
 */
import { offsetDistance } from '../../src/domain/distance.ts'
import type { Company } from '../company.ts'
import { CREDIT_LIMIT, type Customer } from '../company/customers.ts'
import { customersMatching, daysSince, stopsOf } from '../company/customersMatching.ts'
import { labelsOf } from '../company/groups.ts'
import { money } from '../company/money.ts'
import { balanceOfUnit, unitOf } from '../company/units.ts'
import { hasOwedGoods } from '../company/visitOrders.ts'
import { among, amongQuoted, pageOf, recorded } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** What every list shows of a customer. */
function cardOf({ book }: Company, customer: Customer) {
  // Three fields come from this one balance. With a limit of 1000, a debt of 600 is over half, so
  // islastArrears is 'Y' and arrears, the credit still left, is 400; a debt of 1200 leaves 0, not
  // a negative amount.
  const { arrearAmt } = book.balanceOf(customer.customerID)
  return {
    image: customer.image,
    classifyName: customer.customerTypeName,
    address: customer.address,
    latitude: customer.latitude,
    longitude: customer.longitude,
    isHasArrears: arrearAmt > 0 ? 'Y' : 'N',
    islastArrears: arrearAmt > CREDIT_LIMIT / 2 ? 'Y' : 'N',
    arrears: money(Math.max(0, CREDIT_LIMIT - arrearAmt)),
  }
}

/**
 * 0 and undefined are both falsy, so 0 is asked for separately: it means a sale today, undefined
 * means no sale at all.
 */
const noSales = (days?: number) => (days ? `${days}天未下单` : days === 0 ? '今天已下单' : '从未下单')

/**
 * Below a kilometre the metres are rounded to tens, so 444 becomes '440m'; from there on one
 * decimal is kept, so 1540 becomes '1.5km'.
 */
export const distanceText = (metres: number) =>
  metres < 1000 ? `${Math.round(metres / 10) * 10}m` : `${(metres / 1000).toFixed(1)}km`

/**
 * Compared with ===, so a searchType sent as the text '2' does not count as a route.
 */
const ON_ROUTE = 2

/** A route in its own order, all others with the nearest first when the request says where the phone is. */
function findShops(call: UserCall, isAsked: (customer: Customer) => boolean = () => true) {
  const { company, user, body } = call
  const { book, today } = company
  const isLocated = body.longitude && body.latitude
  const far = ({ longitude, latitude }: Customer) =>
    offsetDistance(longitude, latitude, Number(body.longitude), Number(body.latitude))

  /** Who is signed in at a shop is seeing it now. */
  const open = company.openVisits.of(user)

  // A route needs both the search type and a lineID. Without them places stays undefined, placeOf
  // gives 0 for all shops, and the distance alone decides the order.
  const isRoute = body.searchType === ON_ROUTE && body.lineID
  const places = isRoute ? stopsOf(company, among(body.lineID)) : undefined
  const placeOf = ({ customerID }: Customer) => places?.get(customerID) ?? 0

  // The place on the route is compared first and the metres only break ties. With neither route
  // nor position all values are 0, and the stable sort keeps the order of customersMatching.
  const shops = customersMatching(call)
    .filter(isAsked)
    .map((customer) => ({ customer, metres: isLocated ? far(customer) : 0 }))
    .sort((a, b) => placeOf(a.customer) - placeOf(b.customer) || a.metres - b.metres)
  return pageOf(shops, body).map(({ customer, metres }) => {
    const { customerID, customerName } = customer
    // A visit still open goes before the stored last visit, so the shop where the user is signed
    // in shows the date of that visit.
    const visit = open?.customerID === customerID ? open.date : book.lastVisits.get(customerID)
    // Takes the first sale in the order that billsWith gives. Without one, sale stays undefined
    // and noSales reports that nothing was ever ordered.
    const sale = book.billsWith(customerID).find(({ billType }) => billType === 'XSD')
    return {
      id: customerID,
      customerName,
      ...cardOf(company, customer),
      labelArr: labelsOf(customer).map(({ text }) => text),
      isVisit: visit === today ? 'Y' : 'N',
      lastVisitTime: visit ?? '',
      lastVisitDays: visit ? daysSince(company, visit) : '',
      numberVisit: customer.numberVisit || 0,
      noSalesDays: noSales(sale && daysSince(company, sale.date)),
      distanceStr: isLocated ? distanceText(metres) : '',
    }
  })
}

export default {
  [`${BUSINESS}mobile/selectCustomerListNew.html`]: signedIn((call) => findShops(call)),
  // Who has ordered at a meeting has goods to come.
  [`${BUSINESS}mobile/selectCustomerListForBackOrder.html`]: signedIn((call) =>
    findShops(call, ({ customerID }) => hasOwedGoods(call.company, customerID)),
  ),
  // Who settles for others stands for them all.
  [`${BUSINESS}settlementCustomer/selectHasArrearsCustomerList.html`]: signedIn((call) => {
    const { company, body } = call
    const units = customersMatching(call).map(({ customerID }) => unitOf(company, customerID))
    // Several shops can lead to the same unit; the Map keeps one entry for each
    // settlementCustomerId, in the order in which the units first turned up. In the rows below the
    // card comes from the first shop, so isHasArrears must follow the spread to show the debt of
    // the whole unit.
    const all = new Map(units.map((unit) => [unit.settlementCustomerId, unit]))
    return {
      records: pageOf([...all.values()], body).map((unit) => ({
        settlementCustomerId: unit.settlementCustomerId,
        settlementCustomerName: unit.settlementCustomerName,
        ...cardOf(company, unit.shops[0]!),
        isHasArrears: balanceOfUnit(company, unit).arrearAmt > 0 ? 'Y' : 'N',
      })),
    }
  }),

  [`${BUSINESS}common/selectCustomerInfoComboListWithPage.html`]: signedIn((call) => {
    return pageOf(customersMatching(call, amongQuoted), call.body).map(
      ({ customerID, customerName, image }) => ({
        value: customerID,
        text: customerName,
        image,
      }),
    )
  }),
  [`${BUSINESS}customerDefine/selectCustomerList.html`]: recorded(({ company }) =>
    company.customers.map(({ customerID, customerName }) => ({ value: customerID, text: customerName })),
  ),
  // The customers to begin every bill with.
  [`${BUSINESS}mobile/selectCustomerList.html`]: signedIn((call) =>
    pageOf(customersMatching(call), call.body).map(({ customerID, customerName }) => ({
      id: customerID,
      customerName,
    })),
  ),

  // The company keeps its places as the phones' maps count.
  [`${BUSINESS}common/convertCoordinate.html`]: signedIn(({ body }) => {
    const [latitude, longitude] = [Number(body.latitude), Number(body.longitude)]
    // An absent or unreadable number becomes NaN and is refused, and so is a coordinate of exactly
    // 0. What passes is returned unchanged, as numbers.
    if (!latitude || !longitude) throw new Refusal('坐标不正确')
    return { latitude, longitude }
  }),
} satisfies Area
