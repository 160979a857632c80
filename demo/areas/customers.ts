import dayjs from 'dayjs'
import { offsetDistance } from '../../src/domain/distance.ts'
import type { Company } from '../company.ts'
import { CREDIT_LIMIT, type Customer } from '../company/customers.ts'
import { labelsOf } from '../company/groups.ts'
import { money } from '../company/money.ts'
import { among, amongQuoted, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const daysSince = (company: Company, date: string) => dayjs(company.today).diff(date, 'day')

/** The customers of some routes, each with its place. */
const stopsOf = ({ routes }: Company, isAsked: (id: string) => boolean) =>
  new Map(
    routes.all
      .filter(({ id }) => isAsked(id))
      .flatMap(({ stops }) => stops)
      .map(({ customerID }, place) => [customerID, place]),
  )

/** The customers that pass the search and the filters of a list; a filter that wasn't sent lets all through. */
function wanted({ company, body }: UserCall, idsOf = among): Customer[] {
  const { domainID = '', smallDomainID, settlementCustomerId, beginDate, endDate } = body
  const { book, customerTypes } = company
  const types = new Map(customerTypes.map(({ text, value }) => [text, value]))
  const isFound = search(body.keyWords)
  const [isOfType, isLabelled] = [idsOf(body.classifyID), idsOf(body.label)]
  const stops = stopsOf(company, idsOf(body.lineID))
  const days = Number(body.visitDay) || 0
  const isNeglected = (visit?: string) => !visit || daysSince(company, visit) > days

  return company.customers.filter(
    (customer) =>
      isFound(customer.customerName, customer.contactNumber) &&
      customer.domainID.startsWith(domainID) &&
      (!smallDomainID || customer.domainID === smallDomainID) &&
      (!settlementCustomerId || customer.customerID === settlementCustomerId) &&
      (!beginDate || customer.createDate >= beginDate) &&
      (!endDate || customer.createDate <= endDate) &&
      (!days || isNeglected(book.lastVisits.get(customer.customerID))) &&
      (body.isHasArrears !== 'Y' || book.balanceOf(customer.customerID).arrearAmt > 0) &&
      isOfType(types.get(customer.customerTypeName)) &&
      isLabelled(...labelsOf(customer).map(({ value }) => value)) &&
      (!body.lineID || stops.has(customer.customerID)),
  )
}

/** What every list shows of a customer. */
function cardOf({ book }: Company, customer: Customer) {
  const { arrearAmt } = book.balanceOf(customer.customerID)
  return {
    image: '',
    classifyName: customer.customerTypeName,
    address: customer.address,
    latitude: customer.latitude,
    longitude: customer.longitude,
    isHasArrears: arrearAmt > 0 ? 'Y' : 'N',
    islastArrears: arrearAmt > CREDIT_LIMIT / 2 ? 'Y' : 'N',
    arrears: money(Math.max(0, CREDIT_LIMIT - arrearAmt)),
  }
}

const noSales = (days?: number) => (days ? `${days}天未下单` : days === 0 ? '今天已下单' : '从未下单')

const distanceText = (metres: number) =>
  metres < 1000 ? `${Math.round(metres / 10) * 10}m` : `${(metres / 1000).toFixed(1)}km`

const ON_ROUTE = 2

/** A route in its own order, all others with the nearest first when the request says where the phone is. */
function findShops(call: UserCall, isAsked: (customer: Customer) => boolean = () => true) {
  const { company, user, body } = call
  const { book, today } = company
  const isLocated = body.longitude && body.latitude
  const far = ({ longitude, latitude }: Customer) =>
    offsetDistance(longitude, latitude, Number(body.longitude), Number(body.latitude))

  const isRoute = body.searchType === ON_ROUTE && body.lineID
  const places = isRoute ? stopsOf(company, among(body.lineID)) : undefined
  const placeOf = ({ customerID }: Customer) => places?.get(customerID) ?? 0

  const shops = wanted(call)
    .filter(isAsked)
    .map((customer) => ({ customer, metres: isLocated ? far(customer) : 0 }))
    .sort((a, b) => placeOf(a.customer) - placeOf(b.customer) || a.metres - b.metres)
  return pageOf(shops, body).map(({ customer, metres }) => {
    const { customerID, customerName } = customer
    const visit = book.lastVisits.get(customerID)
    const sale = book.billsWith(customerID).find(({ billType }) => billType === 'XSD')
    return {
      id: customerID,
      customerName,
      ...cardOf(company, customer),
      labelArr: labelsOf(customer).map(({ text }) => text),
      isVisit: visit === today || company.openVisits.of(user)?.customerID === customerID ? 'Y' : 'N',
      lastVisitTime: visit ?? '',
      lastVisitDays: visit ? daysSince(company, visit) : '',
      numberVisit: Number(customerID) % 3 ? 7 : 0,
      noSalesDays: noSales(sale && daysSince(company, sale.date)),
      distanceStr: isLocated ? distanceText(metres) : '',
    }
  })
}

export default {
  [`${BUSINESS}mobile/selectCustomerListNew.html`]: signedIn((call) => findShops(call)),
  // Who has paid in advance has goods to come, or to give back.
  [`${BUSINESS}mobile/selectCustomerListForBackOrder.html`]: signedIn((call) =>
    findShops(call, ({ customerID }) => call.company.book.balanceOf(customerID).prePayAmt > 0),
  ),
  // Every customer settles for itself here.
  [`${BUSINESS}settlementCustomer/selectHasArrearsCustomerList.html`]: signedIn((call) => ({
    records: pageOf(wanted(call), call.body).map((customer) => ({
      settlementCustomerId: customer.customerID,
      settlementCustomerName: customer.customerName,
      ...cardOf(call.company, customer),
    })),
  })),

  [`${BUSINESS}common/selectCustomerInfoComboListWithPage.html`]: signedIn((call) => {
    const { isEnabled, isConfirmed } = call.body
    // Nobody has been struck off, or waits for review.
    const customers = isEnabled === 'N' || isConfirmed === 'N' ? [] : wanted(call, amongQuoted)
    return pageOf(customers, call.body).map(({ customerID, customerName }) => ({
      value: customerID,
      text: customerName,
      image: '',
    }))
  }),
  // The customers to begin every bill with.
  [`${BUSINESS}mobile/selectCustomerList.html`]: signedIn((call) =>
    pageOf(wanted(call), call.body).map(({ customerID, customerName }) => ({ id: customerID, customerName })),
  ),

  // The company keeps its places as the phones' maps count.
  [`${BUSINESS}common/convertCoordinate.html`]: signedIn(({ body }) => {
    const [latitude, longitude] = [Number(body.latitude), Number(body.longitude)]
    if (!latitude || !longitude) throw new Refusal('坐标不正确')
    return { latitude, longitude }
  }),
} satisfies Area
