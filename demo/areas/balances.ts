/*
 * Answers the balance pages for customers and suppliers. The exported table maps each path to a
 * handler wrapped in signedIn, which passes on the call with its company and body. Account
 * handlers filter the company's customers or suppliers, turn them into balance rows through
 * balancesOf, then either sum or page them. Detail handlers start from statementOf instead and sum
 * its entries, page them or group them by month. Paging comes last, so filters and sorting act on
 * the full list.
 */
import { GENERAL_BRAND } from '../company/book.ts'
import {
  balancesOf,
  balanceSums,
  behindFigure,
  entryRow,
  monthsOf,
  statementOf,
  sumOfEntries,
} from '../company/statements.ts'
import { among, idsIn, pageOf, search } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

/**
 * Keyed by arrearAmtStatus: a balance of -5 passes only under 3, and 0 only under 2.
 */
const SIGNS: Record<string, (amount: number) => boolean> = {
  1: (amount) => amount > 0,
  2: (amount) => amount === 0,
  3: (amount) => amount < 0,
}

/** What is open with the customers that the filters let through. */
function customerBalances({ company, body }: UserCall) {
  const isFound = search(body.keyWords)
  const [isOfType, isInArea, isHis] = [body.classifyID, body.domainID, body.salesmanID].map(among)
  // Brands without balances of their own count together.
  const brands = idsIn(body.financialBrandID).map((id) =>
    company.financialBrands.some(({ value }) => value === id) ? id : GENERAL_BRAND,
  )
  // Customers carry the name of their type while the filter holds IDs, so names are translated
  // back first.
  const types = new Map(company.customerTypes.map(({ text, value }) => [text, value]))
  // Only the first two characters of a customer's domainID are compared, so "0103" is found under
  // "01".
  const customers = company.customers.filter(
    ({ customerName, customerTypeName, domainID, salesmanID }) =>
      isFound(customerName) &&
      isOfType!(types.get(customerTypeName)) &&
      isInArea!(domainID.slice(0, 2)) &&
      isHis!(salesmanID),
  )
  // A status without an entry in SIGNS lets every balance through.
  const isOfSign = SIGNS[body.arrearAmtStatus] ?? (() => true)
  return balancesOf(company, customers, among(brands.join(','))).filter(({ arrearTotalAmt }) =>
    isOfSign(arrearTotalAmt),
  )
}

function sortedBalances(call: UserCall) {
  const { arrearAndPrepayStatus, sortBy } = call.body
  // Typed as unknown so that the check below narrows it to the two amount fields, which makes
  // indexing the rows type-check.
  const sortField: unknown = call.body.sortField
  const rows = behindFigure(customerBalances(call), arrearAndPrepayStatus)
  if (sortField !== 'arrearTotalAmt' && sortField !== 'prePayTotalAmt') return rows
  // Anything but "DESC" sorts ascending. With "DESC", 30 against 10 gives -20, so 30 comes first.
  const direction = sortBy === 'DESC' ? -1 : 1
  // Sorts a copy, because sort would reorder the array from behindFigure in place.
  return [...rows].sort((a, b) => direction * (a[sortField] - b[sortField]))
}

function supplierBalances({ company, body }: UserCall) {
  const isFound = search(body.keyWords)
  // Suppliers take on the customer field names, so balancesOf can treat both alike.
  const suppliers = company.suppliers
    .filter(({ supplierName }) => isFound(supplierName))
    .map(({ supplierID, supplierName }) => ({ customerID: supplierID, customerName: supplierName }))
  return balancesOf(company, suppliers)
}

/** The bills behind a balance, page by page. */
const billsBehind = (field: 'arrearAmt' | 'prePayAmt') =>
  signedIn(({ company, body }) => {
    // Drops entries whose amount in this field is 0; negative ones stay.
    const entries = statementOf(company, body).filter((entry) => entry[field])
    return pageOf(entries, body).map((entry) => entryRow(company, entry))
  })
const months = signedIn(({ company, body }) => pageOf(monthsOf(statementOf(company, body)), body))

const [CUSTOMERS, SUPPLIERS] = [`${BUSINESS}salreport/selectCustomer`, `${BUSINESS}purreport/selectSupplier`]

/** What customers owe the company and what it owes its suppliers, with the bills that it comes from. */
export default {
  [`${CUSTOMERS}AccountSum.html`]: signedIn((call) => balanceSums(customerBalances(call))),
  [`${CUSTOMERS}AccountDetailList.html`]: signedIn((call) => pageOf(sortedBalances(call), call.body)),
  [`${CUSTOMERS}DetailSum.html`]: signedIn(({ company, body }) => sumOfEntries(statementOf(company, body))),
  [`${CUSTOMERS}ArrearAmtDetailList.html`]: billsBehind('arrearAmt'),
  [`${CUSTOMERS}PrePayAmtDetailList.html`]: billsBehind('prePayAmt'),
  [`${CUSTOMERS}DetailMonthSum.html`]: months,

  [`${SUPPLIERS}AccountSum.html`]: signedIn((call) => balanceSums(supplierBalances(call))),
  [`${SUPPLIERS}AccountDetailList.html`]: signedIn((call) =>
    pageOf(behindFigure(supplierBalances(call), call.body.arrearAndPrepayStatus), call.body),
  ),
  [`${SUPPLIERS}DetailSum.html`]: signedIn(({ company, body }) => {
    const { arrearBalanceAmt, prePayBalanceAmt } = sumOfEntries(statementOf(company, body))
    return { arrearStrikAmt: arrearBalanceAmt, prePayStrikAmt: prePayBalanceAmt }
  }),
  [`${SUPPLIERS}ArrearAccountList.html`]: billsBehind('arrearAmt'),
  [`${SUPPLIERS}PrePayAccountList.html`]: billsBehind('prePayAmt'),
  [`${SUPPLIERS}DetailMonthList.html`]: months,
} satisfies Area
