/*
 * Answers the home page of a user and the business figures of the owner. The figures follow one
 * path: forOwner turns away everybody else, period checks what was asked, and a function for the
 * figures gets the book or company with the two values. dayOf needs no such right, as its sales,
 * money, orders and customers are narrowed to the user who asks. It reads today's bills once and
 * splits them by type and by whether they are collections.
 */
import type { Bill } from '../company/book.ts'
import {
  balanceFigures,
  bookedBetween,
  lastDays,
  moneyFigures,
  ofType,
  orderStates,
  salesFigures,
  stockFigures,
  type PeriodType,
} from '../company/figures.ts'
import { broughtBills, handInFigures, isCollection } from '../company/handIn.ts'
import { sum } from '../company/money.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** "Day" with 2024-05-17, "Month" with 2024-05, "Year" with 2024. */
function period({ body }: UserCall): [PeriodType, string] {
  const { periodType, queryDate } = body
  // The length that the date must have. An unknown type has none and is refused below.
  const length = { Day: 10, Month: 7, Year: 4 }[periodType as PeriodType]
  // The pattern accepts all three forms, so the length ties the form to the type: 2024-05 is
  // refused for "Day", because it has 7 characters instead of 10.
  if (!length || !/^\d{4}(-\d\d){0,2}$/.test(queryDate) || queryDate.length !== length)
    throw new Refusal('查询日期不正确')
  // Fills up to a full date, the first of the period: 2024 becomes 2024-01-01, and 2024-05 becomes
  // 2024-05-01-01, cut after 10 characters to 2024-05-01. A full date stays as it is.
  return [periodType, (queryDate + '-01-01').slice(0, 10)]
}

/** The company's figures are the owner's. */
export const forOwner = (answer: (call: UserCall) => unknown) =>
  signedIn((call) => {
    // Checked before answer is called, so no figures are worked out for a refused user.
    if (call.user.userTypeCode !== '001') throw new Refusal('您没有查看经营数据的权限')
    return answer(call)
  })

const amount = (bills: Bill[]) => sum(bills, ({ totalAmt }) => totalAmt)
/**
 * The sign is dropped after summing, not for each bill: 30 and -50 give 20.
 */
const paid = (bills: Bill[]) => Math.abs(sum(bills, ({ payAmt }) => payAmt))

/** The day of one user: what he sold, delivered or collected himself. */
function dayOf({ company, user }: UserCall) {
  const { book, today } = company
  // A bill counts for whoever delivers it, and for its writer only if no deliverer is set. So no
  // bill is in the day of two users.
  const isOwn = ({ userID, deliverUserID }: Bill) => (deliverUserID ?? userID) === user.id
  // Kept unfiltered beside bills, because the warehouse counts below are those of the whole
  // company.
  const all = bookedBetween(book, [today, today])
  const bills = all.filter(isOwn)
  const month = lastDays(company, 30)
  // Orders are looser than bills: here both the writer and the deliverer have them.
  const orders = ofType(book.between(...month), 'XSY').filter(
    ({ userID, deliverUserID }) => userID === user.id || deliverUserID === user.id,
  )
  const customers = company.customers.filter(({ salesmanID }) => salesmanID === user.id)
  // Counts customers, not visits: three calls on the same customer make 1.
  const visited = (from: string, to: string) =>
    new Set(
      book
        .visitsBetween(from, to)
        .filter(({ userID }) => userID === user.id)
        .map(({ customerID }) => customerID),
    ).size

  const sold = ofType(bills, 'XSD')
  const returned = ofType(bills, 'XST')
  // Kept apart from the other bills, so that a falling debt is either collected or used, never
  // both. The helper rising adds up changes in one direction, without letting bills offset each
  // other: 50 and -20 give 50 upwards and 20 downwards.
  const collected = bills.filter(isCollection)
  // Returns, fees and agreements are set against debts, too.
  const others = bills.filter((bill) => !isCollection(bill))
  // What is owed to suppliers, and paid to them, is the company's matter.
  const rising = (field: 'arrearAmt' | 'prePayAmt', direction: 1 | -1, rows: Bill[]) =>
    sum(rows, (bill) => (bill.supplierID ? 0 : Math.max(bill[field] * direction, 0)))
  // Uses the same calculation as the hand-in lists, so that both show the same money for the day.
  const handIn = handInFigures(broughtBills(company, [user.id], { from: today, to: today }))
  const states = orderStates(orders)

  // The visit rate is a rounded percentage of the user's own customers, 6 visited for 8 giving 75,
  // and 0 for somebody who has none, which avoids dividing by zero.
  return {
    indexCustomerResponse: {
      todayVisitCustomerCount: visited(today, today),
      addCustomerCount30: customers.filter(({ createDate }) => createDate >= month[0]).length,
      visitRateCount30: customers.length ? Math.round((visited(...month) / customers.length) * 100) : 0,
    },
    indexSaleResponse: {
      todaySalTotalAmt: amount(sold),
      todaySalPayAmt: paid(sold),
      todaySalCount: sold.length,
    },
    indexReturnResponse: {
      todayReturnTotalAmt: amount(returned),
      todayReturnPayAmt: paid(returned),
      todayReturnCount: returned.length,
    },
    indexBusinessResponse: {
      todayAddArrearAmt: rising('arrearAmt', 1, bills),
      todayUseArrearAmt: rising('arrearAmt', -1, others),
      todayCollectArrearAmt: rising('arrearAmt', -1, collected),
      todayAddPrePayAmt: rising('prePayAmt', 1, bills),
      todayUsePrePayAmt: rising('prePayAmt', -1, bills),
      todayCollectPrePayAmt: rising('prePayAmt', 1, collected),
    },
    indexPayResponse: {
      todayCheckTotalAmt: handIn.handPaySum,
      todayUncheckAmt: handIn.needHandPay,
      todayCheckedAmt: handIn.handPay,
    },
    indexWarehouseResponse: {
      todayInvMoveCount: ofType(all, 'DBD').length,
      todayInvCheckCount: ofType(all, 'PKD').length,
      purReceiveCount: ofType(all, 'CGD').length,
    },
    indexOrderResponse: {
      orderDeliveryCount: orders.filter(({ billStatus }) => billStatus === 'B').length,
      orderAccomplishCount: orders.filter(({ billStatus }) => billStatus === 'C').length,
      orderCallbackCount: orders.filter(({ billStatus }) => billStatus === 'A').length,
    },
    orderAccountResponse: { monthPercentage: states.done, order30DayList: states.rows },
  }
}

export default {
  [`${BUSINESS}HomeStatistics/queryHomeStatistics`]: forOwner((call) =>
    salesFigures(call.company.book, ...period(call)),
  ),
  [`${BUSINESS}business/selectCapital.html`]: forOwner((call) =>
    moneyFigures(call.company.book, ...period(call)),
  ),
  [`${BUSINESS}business/selectCustomerAccount.html`]: forOwner((call) =>
    balanceFigures(call.company.book, ...period(call)),
  ),
  [`${BUSINESS}business/selectWarehouseAccount.html`]: forOwner((call) =>
    stockFigures(call.company, ...period(call)),
  ),
  [`${BUSINESS}business/selectOrderAccount.html`]: forOwner(({ company }) => {
    // These spans are fixed, so this answer doesn't read a period from the request.
    const orders = (days: number) =>
      orderStates(ofType(company.book.between(...lastDays(company, days)), 'XSY'))
    const week = orders(7)
    const month = orders(30)
    return {
      weekPercentage: week.done,
      monthPercentage: month.done,
      order7DayList: week.rows,
      order30DayList: month.rows,
    }
  }),
  [`${BUSINESS}business/selectIndexData.html`]: signedIn(dayOf),
} satisfies Area
