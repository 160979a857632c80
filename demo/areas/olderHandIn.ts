/*
 * Serves the older hand-in pages: totals by kind of bill, lists by tab, a month calendar and a
 * check-out list, plus settling bills and undoing it. The totals, the tabs and the check-out list
 * start from broughtIn, while the calendar asks broughtBills for a whole month of its own. Apart
 * from the check-out list, the reading pages take their hand-in figures from olderFigures.
 * Settling changes the one mark moneyTakenBy through takeIn, and isMoneyIn is what the check-out
 * list reads to show a bill as settled.
 */
import dayjs from 'dayjs'
import { isBooked, type BillType } from '../company/billKinds.ts'
import { headOf } from '../company/billTexts.ts'
import type { Bill } from '../company/book.ts'
import {
  broughtBills,
  handInAmounts,
  handInFigures,
  isCollection,
  isMoneyIn,
  takeIn,
  wayOf,
} from '../company/handIn.ts'
import { sum } from '../company/money.ts'
import { amongQuoted, idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { accountsText } from './billDetail.ts'
import { isListedAs, openedBy } from './bills.ts'
import { askedStaff, broughtIn, flag, sorted, told } from './handIn.ts'

/** The older pages have one mark: the money. */
const settle = (word: string, isTaken: boolean) =>
  signedIn(({ company, user, body }) => {
    // The numbers may stand in either field, so one handler serves both endpoints; isTaken alone
    // decides whether the mark is set or removed.
    const billNos = [body.checkBillNo, body.unCheckBillNo].flatMap((quoted) => {
      amongQuoted(quoted)
      return idsIn(quoted)
    })
    return told(word, takeIn(company, user, billNos, ['moneyTakenBy'], isTaken), billNos.length)
  })

/**
 * Renames handPaySum to the sumHandPay of the older pages and passes on just these three figures.
 */
const olderFigures = (bills: readonly Bill[]) => {
  const { handPaySum: sumHandPay, handPay, needHandPay } = handInFigures(bills)
  return { sumHandPay, handPay, needHandPay }
}

/** The money by kind of bill: what came in and, for the others, what was paid out. */
const KINDS: [type: BillType, num: string, amount: string, isPaidOut?: boolean][] = [
  ['XSD', 'saleNum', 'salePayAmt'],
  ['DHD', 'ordermeetNum', 'ordermeetPayAmt'],
  ['XST', 'returnNum', 'returnPayAmt', true],
  ['FYD', 'feeNum', 'feePayAmt', true],
  ['HHD', 'meetRetBillNum', 'meetRetPayTotalAmt', true],
  ['CHD', 'exchangeBillNum', 'exchangePayTotalAmt', true],
  ['FHD', 'agreementBillNum', 'agreementPayTotalAmt', true],
  ['JRD', 'stillBillNum', 'stillPayTotalAmt', true],
  ['WLTF', 'putBillNum', 'putPayTotalAmt'],
  ['WLHS', 'recoveryBillNum', 'recoveryPayTotalAmt', true],
]
/**
 * These kinds are answered with zeros: 'adjustBill' yields adjustBillNum and, with "Bill" cut out,
 * adjustPayTotalAmt.
 */
const EMPTY_KINDS = ['adjustBill']

export function payments(call: UserCall) {
  // The hand-in figures at the top of the answer get the full list, whereas the counts and sums
  // below take booked bills only. Keep the two apart when changing either.
  const all = broughtIn(call)
  const bills = all.filter(isBooked)
  const paid = (some: readonly Bill[]) => sum(some, ({ payAmt }) => payAmt)
  const ofType = (type: BillType) => bills.filter(({ billType }) => billType === type)
  // A tap opens the list of those that are paid or approved.
  const listed = (type: BillType) => ofType(type).filter((bill) => isListedAs(bill, 'B'))
  const collected = bills.filter(isCollection)
  // Collections are split in two by payType: 'A' is money in advance, and any other value counts
  // as paying off debt, so no collection falls out of both.
  const inAdvance = collected.filter(({ payType }) => payType === 'A')
  const debts = collected.filter(({ payType }) => payType !== 'A')
  // way picks the sign and also turns it round, so reductions come out positive: an arrearAmt of
  // -30 with way -1 adds 30 to reduceArrearAmt. Bills where the field is 0 count on neither side.
  const moved = (name: string, field: 'arrearAmt' | 'prePayAmt', way: 1 | -1) => {
    const some = bills.filter((bill) => bill[field] * way > 0)
    return { [`${name}Num`]: some.length, [`${name}Amt`]: sum(some, (bill) => bill[field] * way) }
  }
  // The set counts different goods, not lines: an item sold on three bills adds 1 to the number,
  // while the total adds up all three bills.
  const goods = (name: string, type: BillType, total: string) => {
    const some = ofType(type)
    const items = new Set(some.flatMap(({ lines }) => lines.map((line) => line.goods.itemID)))
    return { [`${name}ItemNum`]: items.size, [total]: sum(some, ({ totalAmt }) => totalAmt) }
  }
  // Kinds marked as paid out have their sign turned, so a payAmt of -20 shows as 20. Subtracting
  // from 0 keeps an empty sum at 0, where a plain minus would make it -0.
  return {
    handPayResponse: olderFigures(all),
    capitalIOCollectResponse: {
      ...Object.fromEntries(
        KINDS.flatMap(([type, num, amount, isPaidOut]) => [
          [num, listed(type).length],
          [amount, isPaidOut ? 0 - paid(listed(type)) : paid(listed(type))],
        ]),
      ),
      ...{ arrearNum: debts.length, arrearPayAmt: paid(debts) },
      ...{ prepayNum: inAdvance.length, prepayAmt: paid(inAdvance) },
      ...Object.fromEntries(
        EMPTY_KINDS.flatMap((name) => [
          [`${name}Num`, 0],
          [`${name.replace('Bill', '')}PayTotalAmt`, 0],
        ]),
      ),
    },
    balanceIOCollectResponse: {
      ...moved('addArrear', 'arrearAmt', 1),
      ...moved('reduceArrear', 'arrearAmt', -1),
      ...moved('addPrepay', 'prePayAmt', 1),
      ...moved('reducePrepay', 'prePayAmt', -1),
    },
    saleCollectResponse: {
      ...goods('sale', 'XSD', 'saleTotalAmt'),
      ...goods('return', 'XST', 'returnTotalAmt'),
      ...goods('ordermeet', 'DHD', 'ordermeetTotalAmt'),
    },
  }
}

/** The tabs of the older lists. */
const TABS: Record<string, readonly BillType[]> = {
  XSD: ['XSD', 'HHD', 'JRD'],
  XST: ['XST', 'CHD'],
  DHD: ['DHD'],
  SKD: ['SKD', 'SKJ'],
  FYD: ['FYD', 'FHD'],
}

function byDays(call: UserCall) {
  const { company, body } = call
  const all = broughtIn(call)
  const bills = all.filter(isBooked)
  // A tab that isn't in TABS matches no bill, so an unknown or missing billType gives an empty
  // list instead of an error.
  const under = (tab: string) => bills.filter(({ billType }) => TABS[tab]?.includes(billType))
  // The counts cover every tab, the list just the one asked for. In each row the last spread has
  // to stay last, as its signed totalAmt replaces the one from headOf.
  return {
    ...olderFigures(all),
    billHeadMap: Object.fromEntries(Object.keys(TABS).map((tab) => [tab, under(tab).length])),
    billList: pageOf(under(body.billType), body).map((bill) => ({
      ...headOf(company, bill),
      ...openedBy(bill),
      // Here what was paid back doesn't stand among what was received.
      ...{ totalAmt: wayOf(bill) * bill.totalAmt, payAmt: bill.payAmt, collectionInfo: accountsText(bill) },
    })),
  }
}

function calendar(call: UserCall) {
  const { company, body } = call
  // The month is padded to form a full date: 2024 and 5 give 2024-05-01, and the period then runs
  // to 2024-05-31.
  const month = dayjs(`${body.calYear}-${String(body.calMonth).padStart(2, '0')}-01`)
  if (!month.isValid()) throw new Refusal('月份不正确')
  const period = { from: month.format('YYYY-MM-DD'), to: month.endOf('month').format('YYYY-MM-DD') }
  const days = new Map<string, Bill[]>()
  // Groups the bills by their date. Days without bills get no entry, so the answer may skip days
  // of the month.
  for (const bill of broughtBills(company, askedStaff(call), period))
    days.set(bill.date, [...(days.get(bill.date) ?? []), bill])
  return [...days].map(([calendarDate, bills]) => ({
    calendarDate,
    sumHandPay: olderFigures(bills).sumHandPay,
  }))
}

function checkList(call: UserCall) {
  const { company, body } = call
  // Only 'N' narrows the list, to booked bills whose money isn't in yet; with any other isCheckOut
  // settled and unsettled bills stand together.
  const bills = broughtIn(call).filter(
    (bill) => isBooked(bill) && !(body.isCheckOut === 'N' && isMoneyIn(bill)),
  )
  return pageOf(sorted(bills, body), body).map((bill) => {
    const { billNo, billTypeName, customerName, entryDateTime, salesmanName, warehouseName } = headOf(
      company,
      bill,
    )
    // billTotalAmt goes out under the name totalAmt; the remaining amounts keep their names and
    // are spread into the row.
    const { billTotalAmt: totalAmt, ...amounts } = handInAmounts(bill)
    return {
      ...{ billNo, customerName, salesmanName, warehouseName, totalAmt },
      ...amounts,
      billType: billTypeName,
      billDate: bill.date,
      entryDate: entryDateTime,
      checkAmt: bill.payAmt,
      checkStatus: flag(isMoneyIn(bill)),
      checkStatusFormat: isMoneyIn(bill) ? '已结' : '未结',
      remark: bill.remark,
    }
  })
}

/** The hand-in as older companies know it: a bill has one mark, its money is settled or not. */
export default {
  [`${BUSINESS}mobile/selectHandinPayment.html`]: signedIn(payments),
  [`${BUSINESS}mobile/selectHandPayByDays.html`]: signedIn(byDays),
  [`${BUSINESS}mobile/selectCalendarByHandinList.html`]: signedIn(calendar),
  [`${BUSINESS}salCheckOut/selectCheckoutList.html`]: signedIn(checkList),
  [`${BUSINESS}salCheckOut/useBillNoToUpdateCheckout.html`]: settle('结账', true),
  [`${BUSINESS}salCheckOut/useBillNoToUnCheckout.html`]: settle('反结账', false),
} satisfies Area
