/*
 * Gathers the data for two printed sheets, a hand-in statement and the report of a day. Both get
 * their bills from the hand-in area, so the same limits on whose bills may be read hold here. The
 * statement is an array: first an entry with names, period and sums, then one for each section,
 * built by the functions in SECTIONS. The report is a single object that joins totals by type of
 * bill, movements of debts and prepayments, the accounts used and the visits.
 */
import type { Company } from '../company.ts'
import { isBooked, type BillType } from '../company/billKinds.ts'
import { headOf, nameOf } from '../company/billTexts.ts'
import { ACCOUNTS, type Bill, type BillLine } from '../company/book.ts'
import { handInAmounts, handInFigures, isCollection } from '../company/handIn.ts'
import { sum } from '../company/money.ts'
import { visitRecord } from '../company/printedParts.ts'
import { amountText, qtySum } from '../company/printing.ts'
import { idsIn } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'
import { broughtByOne, broughtIn } from './handIn.ts'
import { payments } from './olderHandIn.ts'
import { visitsAsked } from './visitReports.ts'

interface PrintedRow {
  name: string
  /** What it is about: a kind of bill, a quantity. */
  about: string
  /**
   * Already formatted, so amounts have to be summed before they get here.
   */
  totalAmt: string
}

/**
 * One row for each item, in the order in which the items first appear. Lines of 10 and 15 for the
 * same item give one row of 25. A group starts with a line, so there is a first one to take the
 * name from.
 */
const goodsRows = (bills: readonly Bill[]): PrintedRow[] => {
  const byGoods = new Map<string, BillLine[]>()
  for (const line of bills.flatMap(({ lines }) => lines))
    byGoods.set(line.goods.itemID, [...(byGoods.get(line.goods.itemID) ?? []), line])
  return [...byGoods.values()].map((lines) => ({
    name: lines[0]!.goods.itemName,
    about: qtySum(lines),
    totalAmt: amountText(sum(lines, ({ totalAmt }) => totalAmt)),
  }))
}

/** The parts of a statement that can be ticked before it is printed. */
const SECTIONS: Record<
  string,
  (company: Company, bills: readonly Bill[]) => [title: string, rows: PrintedRow[]][]
> = {
  // Collections with payType "A" are left out.
  collectOutstandingDebts: (company, bills) => [
    ['收欠款明细', bills.filter((bill) => isCollection(bill) && bill.payType !== 'A').map(paidRow(company))],
  ],
  needHand: (company, bills) => [['单据收款信息', bills.map(paidRow(company))]],
  // Only XSD bills go in, so returns, which are XST bills, don't reduce the quantities or amounts.
  itemSum: (_, bills) => [['商品汇总', goodsRows(bills.filter(({ billType }) => billType === 'XSD'))]],
  // Gives a section of its own to each customer, with the name as its title, in the order of their
  // first sale among the bills.
  customerItemSum: (company, bills) => {
    const sold = bills.filter(({ billType }) => billType === 'XSD')
    return [...new Set(sold.map(({ customerID }) => customerID))].map((id) => [
      company.customerWith(id).customerName,
      goodsRows(sold.filter(({ customerID }) => customerID === id)),
    ])
  },
}

/**
 * Takes the company first, so that the result can be handed straight to map. The amount in the row
 * is what was paid, not the total of the bill.
 */
function paidRow(company: Company) {
  return (bill: Bill): PrintedRow => {
    const { customerName, billTypeName } = headOf(company, bill)
    return {
      name: `${bill.billNo} ${customerName}`,
      about: billTypeName,
      totalAmt: amountText(bill.payAmt),
    }
  }
}

/** One salesman's statement: the sums, then what was ticked. */
function printedHandIn(call: UserCall) {
  const { company, body } = call
  const bills = broughtByOne(call)
  const booked = bills.filter(isBooked)
  const { handPaySum, needHandPay, handBillSum, needHandBill } = handInFigures(bills)
  // Sections follow the order in which they were ticked, and an unknown name adds nothing. They
  // see booked bills only.
  const sections = idsIn(body.selection).flatMap((name) => SECTIONS[name]?.(company, booked) ?? [])
  // A section without rows is dropped together with its title, but the first entry is there even
  // when nothing was ticked.
  return [
    {
      salesmanName: idsIn(body.salesmanIDList)
        .map((id) => nameOf(company, id))
        .join('、'),
      ...{ beginDate: body.beginDate ?? '', endDate: body.endDate ?? '' },
      ...{ handPaySum: amountText(handPaySum), needHandPay: amountText(needHandPay) },
      ...{ handBillSum, needHandBill },
    },
    ...sections
      .filter(([, rows]) => rows.length)
      .map(([title, printItemDetailModels]) => ({ title, printItemDetailModels })),
  ]
}

/** The sales report of somebody's day, with the visits that he made. */
function printedDay(call: UserCall) {
  const { company, body } = call
  const bills = broughtIn(call).filter(isBooked)
  const { handPay, needHandPay, handArrearAmt, handPrePayAmt } = handInFigures(bills)
  const total = (amountOf: (bill: Bill) => number) => amountText(sum(bills, amountOf))
  // Bills of other types count as 0, so a type that is missing from the day still gives an amount.
  // With an XSD of 100 and an XST of 40, asking for XSD adds 100 and 0.
  const ofType = (type: BillType) => total(({ billType, totalAmt }) => (billType === type ? totalAmt : 0))
  const { balanceIOCollectResponse: moved } = payments(call)
  // Postings to other fields put false into the set. That does no harm, since the set is only
  // asked about the values of accounts.
  const used = new Set(
    bills.flatMap(({ postings }) => postings).map(({ field, id }) => field === 'payAmt' && id),
  )
  // billsOf finds the bills that belong to a visit, and visitRecord needs both.
  const { visits, billsOf } = visitsAsked(call)
  return {
    salTotalAmt: ofType('XSD'),
    salReturnTotalAmt: ofType('XST'),
    meetTotalAmt: ofType('DHD'),
    feeCashAmt: ofType('FYD'),
    payArrearAmt: amountText(handArrearAmt),
    payPrePayAmt: amountText(handPrePayAmt),
    subArrearAmt: amountText(moved.reduceArrearAmt!),
    subPrePayAmtAmt: amountText(moved.reducePrepayAmt!),
    addArrearAmt: amountText(moved.addArrearAmt!),
    addPrePayAmtAmt: amountText(moved.addPrepayAmt!),
    ysAmt: total((bill) => handInAmounts(bill).billTotalAmt),
    discountAmt: total((bill) => handInAmounts(bill).discountAmt),
    ssAmt: total(({ payAmt }) => payAmt),
    salesmanName: nameOf(company, body.salesmanID),
    needHandPay: amountText(needHandPay),
    handPay: amountText(handPay),
    payTypes: ACCOUNTS.filter(({ value }) => used.has(value))
      .map(({ text }) => text)
      .join('、'),
    ...{ beginDate: body.beginDate ?? '', endDate: body.endDate ?? '' },
    visitPrintHeadResponses: visits.map((visit) => visitRecord(company, visit, billsOf(visit))),
  }
}

/** What is printed of a hand-in, and of a day. */
export default {
  [`${BUSINESS}print/selectCheckOutObj.html`]: signedIn(printedHandIn),
  [`${BUSINESS}print/selectDailyPrintObj.html`]: signedIn(printedDay),
} satisfies Area
