/*
 * Picks the customers that a list shows, by the search words and filters of a request. The
 * request's fields are first turned into tests, and a customer has to pass all of them. A caller
 * can hand in its own way of reading ids in place of among, and stopsOf also serves on its own to
 * give customers their place on a route.
 */
import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { among, search } from '../lists.ts'
import type { UserCall } from '../route.ts'
import { isActive, type Customer } from './customers.ts'
import { labelsOf } from './groups.ts'
import { unitOf } from './units.ts'

/**
 * Counts from the company's today, not from the clock; a past date gives a positive number.
 */
export const daysSince = (company: Company, date: string) => dayjs(company.today).diff(date, 'day')

/** The customers of some routes, each with its place. */
export const stopsOf = ({ routes }: Company, isAsked: (id: string) => boolean) =>
  new Map(
    routes.all
      .filter(({ id }) => isAsked(id))
      .flatMap(({ stops }) => stops)
      .map(({ customerID }, place) => [customerID, place]),
  )

/** Who asks for no state deals with the customers; the lists of their files ask for one. */
function isInState(customer: Customer, { isEnabled, isConfirmed }: UserCall['body']) {
  // Only fields that are absent mean active customers. An empty text counts as asked, and lets
  // every state through.
  if (isEnabled === undefined && isConfirmed === undefined) return isActive(customer)
  return (
    (!isEnabled || customer.isEnabled === isEnabled) && (!isConfirmed || customer.isConfirmed === isConfirmed)
  )
}

/** The customers that pass the search and the filters of a list; a filter that wasn't sent lets all through. */
export function customersMatching({ company, body }: UserCall, idsOf = among): Customer[] {
  const { domainID, smallDomainID, settlementCustomerId, beginDate, endDate, isUsePricePlan } = body
  const { book, customerTypes } = company
  // Customers keep the name of their type while the filter sends ids, so names are translated
  // first.
  const types = new Map(customerTypes.map(({ text, value }) => [text, value]))
  const isFound = search(body.keyWords)
  const [isOfType, isLabelled] = [idsOf(body.classifyID), idsOf(body.label)]
  const isOnPlan = idsOf(body.itemcodePriceID)
  const stops = stopsOf(company, idsOf(body.lineID))
  const days = Number(body.visitDay) || 0
  // Somebody never visited counts as neglected. With 7 days asked, a visit 7 days ago is still
  // recent enough and one 8 days ago isn't.
  const isNeglected = (visit?: string) => !visit || daysSince(company, visit) > days

  // The id of a district begins those of its parts, so 10 also finds customers in 1003. Dates are
  // compared as texts, which works because YYYY-MM-DD sorts by time.
  return company.customers.filter(
    (customer) =>
      isFound(customer.customerName, customer.contactNumber) &&
      isInState(customer, body) &&
      customer.domainID.startsWith(domainID || '') &&
      (!smallDomainID || customer.domainID === smallDomainID) &&
      (!settlementCustomerId ||
        unitOf(company, customer.customerID).settlementCustomerId === settlementCustomerId) &&
      (!beginDate || customer.createDate >= beginDate) &&
      (!endDate || customer.createDate <= endDate) &&
      (!days || isNeglected(book.lastVisits.get(customer.customerID))) &&
      (body.isHasArrears !== 'Y' || book.balanceOf(customer.customerID).arrearAmt > 0) &&
      isOnPlan(customer.itemcodePriceID) &&
      (!isUsePricePlan || (isUsePricePlan === 'Y') === !!customer.itemcodePriceID) &&
      isOfType(types.get(customer.customerTypeName)) &&
      isLabelled(...labelsOf(customer).map(({ value }) => value)) &&
      (!body.lineID || stops.has(customer.customerID)),
  )
}
