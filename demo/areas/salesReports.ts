/*
 * Builds the sales reports, which differ only in how they group the same sold lines. salesAsked
 * turns the filters of the request into a list of lines, summed groups that list by a key, orders
 * and pages the groups, and a callback of each report shapes the rows. The totals and the printed
 * sheet read the same list, so their sums rest on the same filters as the rows. Nothing is stored
 * here; each request works everything out anew from the company's book.
 */
import type { Company } from '../company.ts'
import { billsMatching } from '../company/billsMatching.ts'
import { headOf, SALE_TYPES } from '../company/billTexts.ts'
import { kindOf } from '../company/billKinds.ts'
import type { Bill, BillLine, BillType } from '../company/book.ts'
import { categoryTest } from '../company/categories.ts'
import type { Customer } from '../company/customers.ts'
import { costPrices, qtyText } from '../company/goods.ts'
import { labelsOf } from '../company/groups.ts'
import { isSale, qtyOf, soldFigures, soldLines, type SoldLine } from '../company/sales.ts'
import { amongQuoted, idsIn, pageOf } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

/**
 * The filters are parsed once and the returned test is then run for each customer. A customer
 * carries its type by name while the filter holds values, so the name is first looked up among the
 * company's types.
 */
function customerTest({ customerTypes }: Company, body: UserCall['body']) {
  const [isOfType, isLabelled] = [amongQuoted(body.classifyID), amongQuoted(body.labelID)]
  return (customer: Customer) =>
    isOfType(customerTypes.find(({ text }) => text === customer.customerTypeName)?.value) &&
    isLabelled(...labelsOf(customer).map(({ value }) => value))
}

/** Some ways to sell, and some promotions: each lets through what was sold so. */
function saleTypeTest({ saleType, planID }: UserCall['body']) {
  // With neither filter set every line passes. With both set, matching either is enough. The
  // checks for an empty filter keep it from taking part: when only planID is given, the sale type
  // has no say.
  const [isType, isPlan] = [amongQuoted(saleType), amongQuoted(planID)]
  return ({ isLargess, plan }: BillLine) =>
    saleType || planID ? (!!saleType && isType(isLargess)) || (!!planID && isPlan(plan?.planID)) : true
}

/** What was sold in the period and under the filters of a report, the latest first. */
function salesAsked({ company, body }: UserCall): SoldLine[] {
  const { staff, customers } = company
  const [isBuyer, isSeller] = [amongQuoted(body.customerID), amongQuoted(body.salesmanID)]
  const isGoods = amongQuoted(body.itemID)
  const isSoldSo = saleTypeTest(body)
  const isInCategory = categoryTest(company.categories, body)
  const isCustomer = customerTest(company, body)
  const isInDepartment = amongQuoted(body.departmentID)

  // Customers, sellers and goods are narrowed to sets before the book is searched, so each bill or
  // line costs a lookup instead of a new run of the filters.
  const buyers = new Set(
    customers
      .filter((customer) => isBuyer(customer.customerID) && isCustomer(customer))
      .map(({ customerID }) => customerID),
  )
  const sellers = new Set(
    staff.filter(({ id, departmentID }) => isSeller(id) && isInDepartment(departmentID)).map(({ id }) => id),
  )
  // This set holds the goods objects themselves, so a line passes only if it refers to the same
  // object as company.goods, not to an equal copy.
  const goods = new Set(company.goods.filter((each) => isGoods(each.itemID) && isInCategory(each)))
  // Empty dates become undefined, which leaves that end of the period unset.
  const bills = billsMatching(company.book, {
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    types: idsIn(body.billType) as BillType[],
    isValid: true,
    where: (bill) => isSale(bill) && buyers.has(bill.customerID!) && sellers.has(bill.userID),
  })
  // Goods and sale type are tested on lines, not on bills: a bill with three lines of which one
  // matches contributes just that one.
  return bills.flatMap(soldLines).filter(({ line }) => goods.has(line.goods) && isSoldSo(line))
}

/** A row for each bill, customer … with what was sold, the most important first. */
function summed<K, R>(
  call: UserCall,
  keyOf: (sold: SoldLine) => K,
  rowOf: (key: K, sold: readonly SoldLine[]) => R,
  { isSorted = true } = {},
): R[] {
  // A Map keeps its keys in the order they first appear, so unsorted groups stay in the order of
  // salesAsked. Object keys such as bills and goods are matched by identity, strings by value.
  const groups = new Map<K, SoldLine[]>()
  for (const sold of salesAsked(call)) {
    const key = keyOf(sold)
    const group = groups.get(key)
    if (group) group.push(sold)
    else groups.set(key, [sold])
  }
  // Totals are needed for every group before paging, as the order decides which groups fall on the
  // page. Unsorted reports skip that work and carry 0.
  const rows = [...groups].map(([key, sold]) => ({
    key,
    sold,
    total: isSorted ? soldFigures(sold).totalAmt : 0,
  }))
  // The sort is stable, so groups with equal totals keep the order in which they were found.
  if (isSorted) rows.sort((a, b) => b.total - a.total)
  // Rows are built after paging, so the lookups in rowOf are made only for groups that are shown.
  return pageOf(rows, call.body).map(({ key, sold }) => rowOf(key, sold))
}

/**
 * Bills keep the order in which they were found instead of being ranked by amount.
 */
const byBill = (call: UserCall) =>
  summed(
    call,
    ({ bill }) => bill,
    (bill: Bill, sold) => {
      // This amount covers just the lines that passed the filters, whereas payAmt is read from the
      // bill itself.
      const { totalAmt } = soldFigures(sold)
      const head = headOf(call.company, bill)
      // What was paid back stands below 0, like the return itself.
      return { ...head, totalAmt, payAmt: bill.payAmt }
    },
    { isSorted: false },
  )

/**
 * The quantity in stock is the present one over all warehouses and doesn't depend on the period;
 * the sold figures do.
 */
const byGoods = (call: UserCall) =>
  summed(
    call,
    ({ line }) => line.goods,
    (goods, sold) => ({
      itemID: goods.itemID,
      itemName: goods.itemName,
      picUrl: '',
      invQtyFormat: qtyText(goods, call.company.stock.qtyOfAll(goods)),
      invBarCode: goods.invBarCode,
      salBarCode: goods.salBarCode,
      salCostPrice: costPrices(goods).salUnitPrice,
      ...soldFigures(sold),
    }),
  )

/** How often somebody was visited, or went, and how many sales were made. */
function timesOf({ company, body }: UserCall, field: 'customerID' | 'userID') {
  // Visits are counted by period alone, without the other filters of the report. Open ends become
  // '' and '9999', which as text sort before and after ordinary dates.
  const counts = new Map<string, number>()
  for (const visit of company.book.visitsBetween(body.beginDate || '', body.endDate || '9999'))
    counts.set(visit[field], (counts.get(visit[field]) ?? 0) + 1)
  // Sales are counted as distinct bills, since one bill can bring several lines: three lines from
  // two 'XSD' bills make 2. Returns and other types don't count.
  return (id: string, sold: readonly SoldLine[]) => ({
    visitTimes: counts.get(id) ?? 0,
    transTimes: new Set(sold.filter(({ bill }) => bill.billType === 'XSD').map(({ bill }) => bill)).size,
  })
}

function byCustomer(call: UserCall) {
  const { company } = call
  // The visits are counted once here, before grouping, and each row only looks up its own number.
  const times = timesOf(call, 'customerID')
  const areaOf = (id: string) => company.districts.find((district) => district.id === id)?.domainDesc ?? ''
  return summed(
    call,
    ({ bill }) => bill.customerID!,
    (id, sold) => {
      // The first two characters of domainID name the wider district: '0102' gives the names of
      // '01' and '0102' with a slash between. An unknown district leaves its side empty.
      const { customerID, customerName, customerTypeName, domainID, contacts, contactNumber } =
        company.customerWith(id)
      return {
        customerID,
        customerName,
        image: '',
        classifyName: customerTypeName,
        domainDescFormat: `${areaOf(domainID.slice(0, 2))}/${areaOf(domainID)}`,
        boss: contacts,
        phoneNumber: contactNumber,
        ...times(id, sold),
        ...soldFigures(sold),
      }
    },
  )
}

function bySalesman(call: UserCall) {
  const times = timesOf(call, 'userID')
  return summed(
    call,
    ({ bill }) => bill.userID,
    (salesmanID, sold) => {
      // The lookup can't fail, because salesAsked lets through only bills whose userID was taken
      // from this same staff list.
      const { userName, phone } = call.company.staff.find(({ id }) => id === salesmanID)!
      return {
        salesmanID,
        salesmanName: userName,
        phoneNumber: phone,
        ...times(salesmanID, sold),
        ...soldFigures(sold),
      }
    },
  )
}

/** "正常", and for other bills than sales what they are as well. */
const saleTypeText = (billType: BillType, isLargess: string) =>
  `${billType === 'XSD' ? '' : kindOf({ billType }).name.replace('单', '')}${SALE_TYPES[isLargess] ?? isLargess}`

/**
 * The key is a string because a Map would treat two equal pairs as different objects. The space
 * lets the callback split it again, which works as long as neither part contains one.
 */
const bySaleType = (call: UserCall) =>
  summed(
    call,
    ({ bill, line }) => `${bill.billType} ${line.isLargess}`,
    (key, sold) => {
      const [billType, isLargess] = key.split(' ') as [BillType, string]
      // saleAmt, returnAmt and salBackAmt are taken out so that they don't travel along in the row
      // with the other figures.
      const { totalAmt, saleAmt: _, returnAmt: __, salBackAmt, ...figures } = soldFigures(sold)
      // For 'HHD' the amount shown comes from salBackAmt; the other types show totalAmt.
      return {
        ...figures,
        billType,
        isLargess,
        isLargessFormat: saleTypeText(billType, isLargess),
        totalAmt: billType === 'HHD' ? salBackAmt : totalAmt,
        totalQtyFormat: qtyOf(sold),
      }
    },
  )

function totals(call: UserCall) {
  // One pass of the filters serves all four figures; the Set counts a goods once however many
  // lines it has.
  const sold = salesAsked(call)
  const { totalAmt, totalProfitAmt, saleProfitRate } = soldFigures(sold)
  return {
    itemNum: new Set(sold.map(({ line }) => line.goods)).size,
    totalAmt,
    totalProfitAmt,
    saleProfitRate,
  }
}

/** What goes on paper: the sums first, then each goods. */
function printed(print: UserCall) {
  // The print request has its bill type in another field, so it is moved to where salesAsked
  // looks, and isPage is set to 'N' for pageOf. The original request stays unchanged.
  const { beginDate, endDate, sourceBillType: billType } = print.body
  // The type of the print stands where that of the bills does.
  const call = { ...print, body: { ...print.body, billType, isPage: 'N' } }
  // The heading sums come from the sold lines directly, not from adding up the goods rows.
  const all = soldFigures(salesAsked(call))
  const goods = byGoods(call)
  // A kind of movement whose amount is 0 prints as an empty text.
  return [
    {
      itemKind: `商品种类：${goods.length}`,
      saleSum: `销售：￥${all.saleAmt}`,
      returnSum: `退货：￥${all.returnAmt}`,
      saleBackSum: `还货：￥${all.salBackAmt}`,
      startDate: beginDate,
      endDate,
    },
    ...goods.map((row) => ({
      itemName: row.itemName,
      salType: row.saleAmt ? `销售：${row.salQtyFormat} ￥${row.saleAmt}` : '',
      returnType: row.returnAmt ? `退货：${row.returnQtyFormat} ￥${row.returnAmt}` : '',
      returnMeetType: row.salBackAmt ? `还货：${row.salBackQtyFormat}` : '',
    })),
  ]
}

const REPORT = `${BUSINESS}salreport/`

export default {
  [`${REPORT}selectBillHeaderSum.html`]: signedIn(totals),
  [`${REPORT}selectBillHeaderCollectList.html`]: signedIn(byBill),
  [`${REPORT}selectSaleItemCollectList.html`]: signedIn(byGoods),
  [`${REPORT}selectCustomerCollectList.html`]: signedIn(byCustomer),
  [`${REPORT}selectSalesmanCollectList.html`]: signedIn(bySalesman),
  [`${REPORT}selectItemSalTypeCollectList.html`]: signedIn(bySaleType),
  [`${BUSINESS}print/selectItemSaleSumPrintDetailList.html`]: signedIn(printed),
} satisfies Area
