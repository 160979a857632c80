/*
 * Answers the hand-in of bills and money: a list of sums for each member of staff, the bills
 * behind them with totals by account, and the operation that sets or clears the marks on bills.
 * Both lists let askedStaff settle whose bills may be read and fetch them through broughtBills.
 * byStaff then groups them by bringer, while ofOne has them narrowed by isWanted before it sums,
 * sorts and pages. handIn goes the other way: it turns the row ids made by rowOf back into bill
 * numbers and gives them to takeIn.
 */
import type { Company } from '../company.ts'
import { isBooked, kindOf } from '../company/billKinds.ts'
import { headOf, nameOf } from '../company/billTexts.ts'
import { ACCOUNTS, type Bill, type BillLine, type Posting } from '../company/book.ts'
import { usualPrices } from '../company/goodsFile.ts'
import { labelsOf } from '../company/groups.ts'
import {
  broughtBills,
  byBringer,
  handInAmounts,
  handInFigures,
  isMoneyIn,
  isStruck,
  takeIn,
} from '../company/handIn.ts'
import { sum } from '../company/money.ts'
import { UNITS } from '../company/postedLines.ts'
import { unitOf } from '../company/units.ts'
import { idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { openedBy } from './bills.ts'

const OWNER = '001'

/** The owner sees everybody's, the others nothing but their own. */
export function askedStaff({ user, body }: UserCall): string[] {
  // A request may name staff in either field, so both are read and joined. An owner who names
  // nobody gets an empty list back.
  const asked = [...idsIn(body.salesmanIDList), ...idsIn(body.salesmanID)]
  if (user.userTypeCode === OWNER) return asked
  // One foreign id refuses the whole request instead of being dropped from it. Naming nobody is
  // fine and falls through to the user's own id.
  if (asked.some((id) => id !== user.id)) throw new Refusal('您只能查看自己的交账')
  return [user.id]
}

/**
 * Missing, null and empty dates come out alike: '' for the start and undefined for the end.
 */
const periodOf = ({ body }: UserCall) => ({
  from: String(body.beginDate || ''),
  to: String(body.endDate || '') || undefined,
})
export const broughtIn = (call: UserCall) => broughtBills(call.company, askedStaff(call), periodOf(call))

function inDepartments({ company, body }: UserCall) {
  // Without a chosen department everybody passes and the staff are not looked up. With one, each
  // bringer must be found in company.staff, because the lookup has no fallback.
  const chosen = idsIn(body.departmentIDList)
  return (bringer: string) =>
    !chosen.length || chosen.includes(company.staff.find(({ id }) => id === bringer)!.departmentID)
}

/** Everybody who brings something, with what he still has. */
function byStaff(call: UserCall) {
  const isAsked = inDepartments(call)
  // Somebody without a booked bill in the period is left out. The others keep their unbooked bills
  // too, so what follows has to tell them apart.
  const brought = [...byBringer(call.company, broughtIn(call))]
    .filter(([id, bills]) => isAsked(id) && bills.some(isBooked))
    .sort(([a], [b]) => a.localeCompare(b))
  // The checkout status is 1 when the money of each booked bill is in; unbooked bills don't hold
  // it back. As the filter above leaves at least one booked bill for each person, it can't become
  // 1 for want of bills.
  const list = brought.map(([salesmanID, bills]) => {
    const { handPaySum, handPay, handBillSum, handBill, needHandBill } = handInFigures(bills)
    return {
      salesmanID,
      salesmanName: nameOf(call.company, salesmanID),
      confirmCheckoutStatus: Number(bills.every((bill) => !isBooked(bill) || isMoneyIn(bill))),
      confirmBillStatus: Number(!needHandBill),
      ...{ handPaySum, handPay, handBillSum, handBill },
    }
  })
  // The sum covers everybody in the list, not just the page that is cut from it.
  return { sum: handInFigures(brought.flatMap(([, bills]) => bills)), list: pageOf(list, call.body) }
}

/**
 * A and C look at the bill itself, B and D at its money. A bill of which nothing has been taken in
 * meets both A and B.
 */
const STATES: Record<string, (bill: Bill) => boolean> = {
  A: ({ billTakenBy }) => !billTakenBy,
  B: (bill) => !isMoneyIn(bill),
  C: ({ billTakenBy }) => !!billTakenBy,
  D: isMoneyIn,
}
/**
 * These ask for an amount other than zero, so a negative one counts as well.
 */
const PAYMENTS: Record<string, (bill: Bill) => boolean> = {
  A: ({ payAmt }) => !!payAmt,
  B: ({ prePayAmt }) => !!prePayAmt,
  C: (bill) => !!handInAmounts(bill).arrearAmt,
}

/** What is chosen in the filters of one salesman's bills. */
function isWanted({ company, body }: UserCall) {
  // Builds one filter. An empty choice lets each bill pass; otherwise one matching value is
  // enough, and a bill without a value never matches.
  const one = (chosen: unknown, valuesOf: (bill: Bill) => readonly (string | undefined)[]) => {
    const wanted = idsIn(chosen)
    return (bill: Bill) => !wanted.length || valuesOf(bill).some((value) => value && wanted.includes(value))
  }
  // The same for letters, where one passing test is enough. An unknown letter has no test and
  // matches nothing, so choosing only such letters leaves no bills.
  const lettered = (chosen: unknown, tests: typeof STATES) => {
    const letters = idsIn(chosen)
    return (bill: Bill) => !letters.length || letters.some((letter) => tests[letter]?.(bill))
  }
  // A bill has to pass all of these, while the choices within one filter are alternatives. A
  // customer together with the letters A and B gives that customer's bills that lack either the
  // bill or the money.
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
export const flag = (isSet: boolean) => (isSet ? 'Y' : 'N')

/** Whether goods changed hands at another price than the customer's own. */
function isRepriced(company: Company, bill: Bill, line: BillLine) {
  // Only lines with "Z" are compared, and only if they carry prices, follow no plan and belong to
  // a kind of bill that isn't free.
  const { isLargess, plan, prices } = line
  if (!prices || isLargess !== 'Z' || plan || kindOf(bill).isFree) return false
  const usual = usualPrices(company, bill, line)
  // UNITS pairs each quantity field with its price field. A unit counts if it has a quantity and a
  // usual price: 2 at 50 instead of 48 is repriced, but 0 at 50 is not.
  return UNITS.some(([qty, price]) => line[qty] && usual[price] && prices[price] !== usual[price])
}

/** The hand-in of a bill has an id of its own. */
const ID = /^JZ-/
function rowOf(company: Company) {
  return (bill: Bill) => {
    const { billNo, billType, lines } = bill
    // Taken out of the head because billStatus means something else in the row: there it is 1 for
    // a struck bill, and the bill's own state moves to sourceBillStatus.
    const { billStatus, billTypeName, ...head } = headOf(company, bill)
    // Renamed, as opening is spread after the row's own id and would otherwise overwrite it.
    const { id: sourceID, ...opening } = openedBy(bill)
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
      confirmCheckoutStatus: Number(isMoneyIn(bill)),
      isChangePrice: flag(lines.some((line) => isRepriced(company, bill, line))),
      isGift: flag(lines.some(({ isLargess }) => isLargess === 'L')),
      isCashBillNo: flag(lines.some(({ isLargess }) => isLargess === 'D')),
      isDiscount: flag(!!bill.discountAmt),
      ...opening,
      sourceID,
    }
  }
}

/** In the order that the list asks for, the last first. */
export function sorted(bills: readonly Bill[], { sortField }: UserCall['body']) {
  // Any other field keeps the order in which the bills came. The sort works on a copy, since it
  // would reorder the caller's array, and bills without a customer end up last.
  if (sortField !== 'customerID') return bills
  return [...bills].sort((a, b) => String(b.customerID ?? '').localeCompare(String(a.customerID ?? '')))
}

/**
 * One missing mark is enough: a booked bill that was taken in while its money was not still needs
 * a hand-in.
 */
const needsHandIn = (bill: Bill) => isBooked(bill) && !(bill.billTakenBy && isMoneyIn(bill))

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
  // The amounts and accounts below count booked bills only, whereas handInFigures is given all of
  // them.
  const booked = bills.filter(isBooked)
  const amounts = booked.map(handInAmounts)
  const total = (name: keyof (typeof amounts)[number]) => sum(amounts, (each) => each[name])
  // Postings to payAmt, grouped by account: 30 and 20 paid into the same account become one entry
  // of 50. Each such account must be in ACCOUNTS, where its name is looked up without a fallback.
  const accounts = new Map<string, Posting[]>()
  for (const posting of booked.flatMap(({ postings }) => postings))
    if (posting.field === 'payAmt') accounts.set(posting.id, [...(accounts.get(posting.id) ?? []), posting])
  // This narrows the rows alone; sums and accounts still cover everything that was found.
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

/**
 * Which marks each billType touches. Whether they are set or cleared depends on operateType, which
 * is also the first key of WORDS.
 */
const OPERATIONS = { A: ['billTakenBy'], B: ['moneyTakenBy'], C: ['billTakenBy', 'moneyTakenBy'] } as const
const WORDS = {
  A: { A: '交单', B: '交款', C: '交单并交款' },
  B: { A: '撤销交单', B: '撤销交款', C: '全部撤销' },
} as const

/** Bills that it doesn't apply to stay as they are. */
function handIn({ company, user, body }: UserCall) {
  const marks = OPERATIONS[body.billType as 'A']
  const words = WORDS[body.operateType as 'A']
  // Both letters are checked before takeIn runs, so an unknown one changes nothing.
  if (!marks || !words) throw new Refusal('操作类型不正确')
  const billNos = idsIn(body.idList).map((id) => id.replace(ID, ''))
  const count = takeIn(company, user, billNos, marks, body.operateType === 'A')
  return told(words[body.billType as 'A'], count, billNos.length)
}
/**
 * With 3 bills changed out of 5 asked for, the message tells of 3 done and adds that 2 needed
 * nothing; when the numbers agree, the second half is left out.
 */
export function told(word: string, count: number, asked: number) {
  const message = `${word}成功${count}单${count < asked ? `，${asked - count}单无需操作` : ''}`
  return new Plain('application/json;charset=utf-8', JSON.stringify({ code: 0, message, data: null }))
}

/** What staff bring to the office in the evening: their bills, and the money that they took. */
export default {
  [`${BUSINESS}checkoutMobile/checkoutSumList`]: signedIn(byStaff),
  [`${BUSINESS}checkoutMobile/checkoutDetailList`]: signedIn(ofOne),
  [`${BUSINESS}checkoutMobile/payAndBillBySalesman`]: signedIn(handIn),
} satisfies Area
