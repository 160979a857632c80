import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { isBooked, type BillType } from '../company/billKinds.ts'
import { headOf, meetOf, nameOf } from '../company/billTexts.ts'
import { ACCOUNTS, type Bill, type BillLine, type Posting } from '../company/book.ts'
import { labelsOf } from '../company/groups.ts'
import {
  broughtBills,
  byBringer,
  handInAmounts,
  handInFigures,
  isCollection,
  isStruck,
  takeIn,
} from '../company/handIn.ts'
import { sum } from '../company/money.ts'
import { visitRecord } from '../company/printedParts.ts'
import { amountText, qtySum } from '../company/printing.ts'
import { unitOf } from '../company/units.ts'
import { amongQuoted, idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { visitsAsked } from './visitReports.ts'

const OWNER = '001'

/** The owner sees everybody's, the others nothing but their own. */
function askedStaff({ user, body }: UserCall): string[] {
  const asked = [...idsIn(body.salesmanIDList), ...idsIn(body.salesmanID)]
  if (user.userTypeCode === OWNER) return asked
  if (asked.some((id) => id !== user.id)) throw new Refusal('您只能查看自己的交账')
  return [user.id]
}

const periodOf = ({ body }: UserCall) => ({
  from: String(body.beginDate || ''),
  to: String(body.endDate || '') || undefined,
})
const broughtIn = (call: UserCall) => broughtBills(call.company, askedStaff(call), periodOf(call))

function inDepartments({ company, body }: UserCall) {
  const chosen = idsIn(body.departmentIDList)
  return (bringer: string) =>
    !chosen.length || chosen.includes(company.staff.find(({ id }) => id === bringer)!.departmentID)
}

/** Everybody who brings something, with what he still has. */
function byStaff(call: UserCall) {
  const isAsked = inDepartments(call)
  const brought = [...byBringer(call.company, broughtIn(call))]
    .filter(([id, bills]) => isAsked(id) && bills.some(isBooked))
    .sort(([a], [b]) => a.localeCompare(b))
  const list = brought.map(([salesmanID, bills]) => {
    const { handPaySum, handPay, handBillSum, handBill, needHandBill } = handInFigures(bills)
    const isPaid = bills.every((bill) => !isBooked(bill) || !bill.payAmt || bill.moneyTakenBy)
    return {
      salesmanID,
      salesmanName: nameOf(call.company, salesmanID),
      confirmCheckoutStatus: Number(isPaid),
      confirmBillStatus: Number(!needHandBill),
      ...{ handPaySum, handPay, handBillSum, handBill },
    }
  })
  return { sum: handInFigures(brought.flatMap(([, bills]) => bills)), list: pageOf(list, call.body) }
}

const STATES: Record<string, (bill: Bill) => boolean> = {
  A: ({ billTakenBy }) => !billTakenBy,
  B: ({ moneyTakenBy }) => !moneyTakenBy,
  C: ({ billTakenBy }) => !!billTakenBy,
  D: ({ moneyTakenBy }) => !!moneyTakenBy,
}
const PAYMENTS: Record<string, (bill: Bill) => boolean> = {
  A: ({ payAmt }) => !!payAmt,
  B: (bill) => !!handInAmounts(bill).prePayAmt,
  C: (bill) => !!handInAmounts(bill).arrearAmt,
}

/** What is chosen in the filters of one salesman's bills. */
function isWanted({ company, body }: UserCall) {
  const one = (chosen: unknown, valuesOf: (bill: Bill) => readonly (string | undefined)[]) => {
    const wanted = idsIn(chosen)
    return (bill: Bill) => !wanted.length || valuesOf(bill).some((value) => value && wanted.includes(value))
  }
  const lettered = (chosen: unknown, tests: typeof STATES) => {
    const letters = idsIn(chosen)
    return (bill: Bill) => !letters.length || letters.some((letter) => tests[letter]?.(bill))
  }
  const tests = [
    one(body.customerIDList, ({ customerID }) => [customerID]),
    one(body.settlementCustomerIDList, ({ customerID }) =>
      customerID ? [unitOf(company, customerID).settlementCustomerId] : [],
    ),
    one(body.label, ({ customerID }) =>
      customerID ? labelsOf(company.customerWith(customerID)).map(({ value }) => value) : [],
    ),
    one(body.confirmBillUserIDList, ({ billTakenBy }) => [billTakenBy]),
    one(body.confirmCheckoutUserIDList, ({ moneyTakenBy }) => [moneyTakenBy]),
    lettered(body.billAndPayList, STATES),
    lettered(body.confirmCheckoutTypeList, PAYMENTS),
    (bill: Bill) => body.isRed !== 'Y' || !isStruck(bill),
    // Here every bill is dated on the day on which it is written.
    () => body.dealDate !== 'Y',
  ]
  return (bill: Bill) => tests.every((test) => test(bill))
}

/** "Y" when it says so. */
const flag = (isSet: boolean) => (isSet ? 'Y' : 'N')

/** The hand-in of a bill has an id of its own. */
const ID = /^JZ-/
function rowOf(company: Company) {
  return (bill: Bill) => {
    const { billNo, billType, lines } = bill
    const { billStatus, billTypeName, ...head } = headOf(company, bill)
    return {
      ...head,
      ...handInAmounts(bill),
      id: `JZ-${billNo}`,
      sourceBillNo: billNo,
      billType,
      billTypeStr: billTypeName,
      billStatus: Number(isStruck(bill)),
      sourceBillStatus: billStatus,
      confirmBillStatus: Number(!!bill.billTakenBy),
      confirmCheckoutStatus: Number(!!bill.moneyTakenBy),
      isChangePrice: flag(lines.some(({ prices }) => prices)),
      isGift: flag(lines.some(({ isLargess }) => isLargess === 'L')),
      isCashBillNo: flag(lines.some(({ isLargess }) => isLargess === 'D')),
      isDiscount: flag(!!bill.discountAmt),
      ...(billType === 'SKJ' && { settlementCustomerBillNo: billNo }),
      ...(billType === 'DHD' && { meetType: meetOf(lines[0])?.orderItemType, orderMeetType: 'A' }),
    }
  }
}

/** In the order that the list asks for, the last first. */
function sorted(bills: readonly Bill[], { sortField }: UserCall['body']) {
  if (sortField !== 'customerID') return bills
  return [...bills].sort((a, b) => String(b.customerID ?? '').localeCompare(String(a.customerID ?? '')))
}

const needsHandIn = (bill: Bill) => isBooked(bill) && !(bill.billTakenBy && bill.moneyTakenBy)

export function broughtByOne(call: UserCall) {
  const { company, body } = call
  return broughtBills(company, askedStaff(call), {
    ...periodOf(call),
    billNo: String(body.sourceBillNo ?? ''),
    where: isWanted(call),
  })
}

function ofOne(call: UserCall) {
  const { company, body } = call
  const bills = broughtByOne(call)
  const booked = bills.filter(isBooked)
  const amounts = booked.map(handInAmounts)
  const total = (name: keyof (typeof amounts)[number]) => sum(amounts, (each) => each[name])
  const accounts = new Map<string, Posting[]>()
  for (const posting of booked.flatMap(({ postings }) => postings))
    if (posting.field === 'payAmt') accounts.set(posting.id, [...(accounts.get(posting.id) ?? []), posting])
  const shown = body.onlyNeedHand === 'Y' ? bills.filter(needsHandIn) : bills
  return {
    sum: {
      ...handInFigures(bills),
      billTotalAmt: total('billTotalAmt'),
      payAmt: total('payAmt'),
      discountAmt: total('discountAmt'),
      prePayAmt: total('prePayAmt'),
      arrearAmt: total('arrearAmt'),
    },
    moneyList: [...accounts]
      .sort(([a], [b]) => a.localeCompare(b))
      .map(([id, postings]) => ({
        skAccountName: ACCOUNTS.find(({ value }) => value === id)!.text,
        othersPayAmt: sum(postings, ({ amount }) => amount),
      })),
    list: pageOf(sorted(shown, body), body).map(rowOf(company)),
  }
}

const OPERATIONS = { A: ['billTakenBy'], B: ['moneyTakenBy'], C: ['billTakenBy', 'moneyTakenBy'] } as const
const WORDS = {
  A: { A: '交单', B: '交款', C: '交单并交款' },
  B: { A: '撤销交单', B: '撤销交款', C: '全部撤销' },
} as const

/** Bills that it doesn't apply to stay as they are. */
function handIn({ company, user, body }: UserCall) {
  const marks = OPERATIONS[body.billType as 'A']
  const words = WORDS[body.operateType as 'A']
  if (!marks || !words) throw new Refusal('操作类型不正确')
  const billNos = idsIn(body.idList).map((id) => id.replace(ID, ''))
  const count = takeIn(company, user, billNos, marks, body.operateType === 'A')
  return told(words[body.billType as 'A'], count, billNos.length)
}
function told(word: string, count: number, asked: number) {
  const message = `${word}成功${count}单${count < asked ? `，${asked - count}单无需操作` : ''}`
  return new Plain('application/json;charset=utf-8', JSON.stringify({ code: 0, message, data: null }))
}

/** The older pages have one mark: the money. */
const settle = (word: string, isTaken: boolean) =>
  signedIn(({ company, user, body }) => {
    const billNos = [body.checkBillNo, body.unCheckBillNo].flatMap((quoted) => {
      amongQuoted(quoted)
      return idsIn(quoted)
    })
    return told(word, takeIn(company, user, billNos, ['moneyTakenBy'], isTaken), billNos.length)
  })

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
  ['JRD', 'stillBillNum', 'stillPayTotalAmt', true],
]
const EMPTY_KINDS = ['agreementBill', 'putBill', 'recoveryBill', 'adjustBill']

function payments(call: UserCall) {
  const all = broughtIn(call)
  const bills = all.filter(isBooked)
  const paid = (some: readonly Bill[]) => sum(some, ({ payAmt }) => payAmt)
  const ofType = (type: BillType) => bills.filter(({ billType }) => billType === type)
  const collected = bills.filter(isCollection)
  const inAdvance = collected.filter(({ payType }) => payType === 'A')
  const debts = collected.filter(({ payType }) => payType !== 'A')
  const moved = (name: string, field: 'arrearAmt' | 'prePayAmt', way: 1 | -1) => {
    const some = bills.filter((bill) => bill[field] * way > 0)
    return { [`${name}Num`]: some.length, [`${name}Amt`]: sum(some, (bill) => bill[field] * way) }
  }
  const goods = (name: string, type: BillType, total: string) => {
    const some = ofType(type)
    const items = new Set(some.flatMap(({ lines }) => lines.map((line) => line.goods.itemID)))
    return { [`${name}ItemNum`]: items.size, [total]: sum(some, ({ totalAmt }) => totalAmt) }
  }
  return {
    handPayResponse: olderFigures(all),
    capitalIOCollectResponse: {
      ...Object.fromEntries(
        KINDS.flatMap(([type, num, amount, isPaidOut]) => [
          [num, ofType(type).length],
          [amount, isPaidOut ? 0 - paid(ofType(type)) : paid(ofType(type))],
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
  FYD: ['FYD'],
}

function byDays(call: UserCall) {
  const { company, body } = call
  const all = broughtIn(call)
  const bills = all.filter(isBooked)
  const under = (tab: string) => bills.filter(({ billType }) => TABS[tab]?.includes(billType))
  return {
    ...olderFigures(all),
    billHeadMap: Object.fromEntries(Object.keys(TABS).map((tab) => [tab, under(tab).length])),
    billList: pageOf(under(body.billType), body).map((bill) => ({
      ...headOf(company, bill),
      ...(bill.billType === 'SKJ' && { settlementCustomerBillNo: bill.billNo }),
      ...(bill.billType === 'DHD' && {
        meetType: meetOf(bill.lines[0])?.orderItemType,
        orderMeetType: 'A',
      }),
    })),
  }
}

function calendar(call: UserCall) {
  const { company, body } = call
  const month = dayjs(`${body.calYear}-${String(body.calMonth).padStart(2, '0')}-01`)
  if (!month.isValid()) throw new Refusal('月份不正确')
  const period = { from: month.format('YYYY-MM-DD'), to: month.endOf('month').format('YYYY-MM-DD') }
  const days = new Map<string, Bill[]>()
  for (const bill of broughtBills(company, askedStaff(call), period))
    days.set(bill.date, [...(days.get(bill.date) ?? []), bill])
  return [...days].map(([calendarDate, bills]) => ({
    calendarDate,
    sumHandPay: olderFigures(bills).sumHandPay,
  }))
}

function checkList(call: UserCall) {
  const { company, body } = call
  const bills = broughtIn(call).filter(
    (bill) => isBooked(bill) && !(body.isCheckOut === 'N' && bill.moneyTakenBy),
  )
  return pageOf(sorted(bills, body), body).map((bill) => {
    const { billNo, billTypeName, customerName, entryDateTime, salesmanName, warehouseName } = headOf(
      company,
      bill,
    )
    const { billTotalAmt: totalAmt, ...amounts } = handInAmounts(bill)
    return {
      ...{ billNo, customerName, salesmanName, warehouseName, totalAmt },
      ...amounts,
      billType: billTypeName,
      billDate: bill.date,
      entryDate: entryDateTime,
      checkAmt: bill.payAmt,
      checkStatus: flag(!!bill.moneyTakenBy),
      checkStatusFormat: bill.moneyTakenBy ? '已结' : '未结',
      remark: bill.remark,
    }
  })
}

interface PrintedRow {
  name: string
  /** What it is about: a kind of bill, a quantity. */
  about: string
  totalAmt: string
}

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
  collectOutstandingDebts: (company, bills) => [
    ['收欠款明细', bills.filter((bill) => isCollection(bill) && bill.payType !== 'A').map(paidRow(company))],
  ],
  needHand: (company, bills) => [['单据收款信息', bills.map(paidRow(company))]],
  itemSum: (_, bills) => [['商品汇总', goodsRows(bills.filter(({ billType }) => billType === 'XSD'))]],
  customerItemSum: (company, bills) => {
    const sold = bills.filter(({ billType }) => billType === 'XSD')
    return [...new Set(sold.map(({ customerID }) => customerID))].map((id) => [
      company.customerWith(id).customerName,
      goodsRows(sold.filter(({ customerID }) => customerID === id)),
    ])
  },
}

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
export function printedHandIn(call: UserCall) {
  const { company, body } = call
  const bills = broughtByOne(call)
  const booked = bills.filter(isBooked)
  const { handPaySum, needHandPay, handBillSum, needHandBill } = handInFigures(bills)
  const sections = idsIn(body.selection).flatMap((name) => SECTIONS[name]?.(company, booked) ?? [])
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
export function printedDay(call: UserCall) {
  const { company, body } = call
  const bills = broughtIn(call).filter(isBooked)
  const { handPay, needHandPay, handArrearAmt, handPrePayAmt } = handInFigures(bills)
  const total = (amountOf: (bill: Bill) => number) => amountText(sum(bills, amountOf))
  const ofType = (type: BillType) => total(({ billType, totalAmt }) => (billType === type ? totalAmt : 0))
  const { balanceIOCollectResponse: moved } = payments(call)
  const used = new Set(
    bills.flatMap(({ postings }) => postings).map(({ field, id }) => field === 'payAmt' && id),
  )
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

/** What staff bring to the office in the evening: their bills, and the money that they took. */
export default {
  [`${BUSINESS}checkoutMobile/checkoutSumList`]: signedIn(byStaff),
  [`${BUSINESS}checkoutMobile/checkoutDetailList`]: signedIn(ofOne),
  [`${BUSINESS}checkoutMobile/payAndBillBySalesman`]: signedIn(handIn),

  [`${BUSINESS}mobile/selectHandinPayment.html`]: signedIn(payments),
  [`${BUSINESS}mobile/selectHandPayByDays.html`]: signedIn(byDays),
  [`${BUSINESS}mobile/selectCalendarByHandinList.html`]: signedIn(calendar),
  [`${BUSINESS}salCheckOut/selectCheckoutList.html`]: signedIn(checkList),
  [`${BUSINESS}salCheckOut/useBillNoToUpdateCheckout.html`]: settle('结账', true),
  [`${BUSINESS}salCheckOut/useBillNoToUnCheckout.html`]: settle('反结账', false),
} satisfies Area
