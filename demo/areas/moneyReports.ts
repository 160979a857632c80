/*
 * Serves two pairs of reports, each pair a sum and a list over one shared selection: money
 * movements through moves, and fee bills through fees. Both helpers read the filters from the
 * request body, so a sum and its list start from the same rows for the same filters. The sums then
 * add up the whole selection, while the lists cut out one page and look up names just for the rows
 * on it.
 */
import { billsMatching } from '../company/billsMatching.ts'
import { headOf } from '../company/billTexts.ts'
import { isBooked } from '../company/billKinds.ts'
import { ACCOUNTS, type Bill } from '../company/book.ts'
import { REPORTED_FEES, reportedFeeOf } from '../company/fees.ts'
import { sum } from '../company/money.ts'
import { gain, loss, moneyMoves } from '../company/moneyMoves.ts'
import { among, amongQuoted, idsIn, pageOf } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

const accountName = (id: string) => ACCOUNTS.find(({ value }) => value === id)?.text ?? ''
/**
 * A missing number becomes an empty text, which is contained in any bill number, so no number
 * means no filter. Typing " xs12 " searches for "XS12" anywhere in the number.
 */
const numberOf = ({ billNo }: UserCall['body']) =>
  String(billNo ?? '')
    .trim()
    .toUpperCase()

/** What came in and went out under the filters; which way is left open, so that both sums stand. */
function moves({ company, body }: UserCall) {
  const [isCustomer, isAccount, isType] = [
    amongQuoted(body.customerID),
    among(body.accountID),
    among(body.transTypeID),
  ]
  return moneyMoves(company.book, body.beginDate || '', body.endDate || '9999').filter(
    ({ bill, accountID, why }) =>
      isCustomer(bill.customerID) &&
      isAccount(accountID) &&
      isType(why.value) &&
      bill.billNo.includes(numberOf(body)),
  )
}

const WAYS: Record<string, string> = { B: '货物冲抵', C: '冲抵欠款' }
/**
 * A payType listed in WAYS gives its own wording; otherwise the names of the accounts in the
 * payAmt postings are joined, so money split over two accounts shows both names with "、" between
 * them.
 */
const wayOfPaying = ({ payType = '', postings }: Bill) =>
  WAYS[payType] ?? postings.flatMap(({ field, id }) => (field === 'payAmt' ? accountName(id) : [])).join('、')

function fees({ company, body }: UserCall) {
  const isAccount = amongQuoted(body.accountID)
  const isType = among(body.typeID)
  return billsMatching(company.book, {
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    types: ['FYD', 'FHD'],
    customers: idsIn(body.customerID),
    users: idsIn(body.handleID),
    billNo: body.billNo,
    // A bill may be paid from several accounts, so the ids of its payAmt postings go to the filter
    // together.
    where: (bill) =>
      isBooked(bill) &&
      isType(reportedFeeOf(bill).value) &&
      isAccount(...bill.postings.flatMap(({ field, id }) => (field === 'payAmt' ? id : []))),
  })
}

/** The company's money: what moved in its accounts, and what it spent. */
export default {
  [`${BUSINESS}voucherreport/selectVoucherSum.html`]: signedIn((call) => {
    const all = moves(call)
    return {
      cashInSumAmt: sum(all, ({ amount }) => gain(amount)),
      cashOutSumAmt: sum(all, ({ amount }) => loss(amount)),
    }
  }),
  [`${BUSINESS}voucherreport/selectVoucherList.html`]: signedIn((call) => {
    const { company, body } = call
    // The sign of the amount decides the side: -50 is 'C' and is listed below as 'O' with 50,
    // while zero counts as 'D' and 'I'.
    const isAsked = ({ amount }: { amount: number }) =>
      !body.dcFlag || (amount < 0 ? 'C' : 'D') === body.dcFlag
    return pageOf(moves(call).filter(isAsked), body).map(({ bill, why, amount }) => {
      const { billNo, billDate, customerName, entryUserName } = headOf(company, bill)
      return {
        ...{ billNo, billDate, entryUserName },
        transTypeName: why.text,
        cashIOType: amount < 0 ? 'O' : 'I',
        cashSumAmt: Math.abs(amount),
        auxiliaryUnitName: customerName,
      }
    })
  }),

  [`${BUSINESS}feereport/selectFeeSum.html`]: signedIn((call) => {
    const all = fees(call)
    // Bills are grouped by comparing the fee objects themselves, so reportedFeeOf has to hand back
    // the very entries of REPORTED_FEES; an equal copy would fall into no group. Kinds without
    // bills are dropped at the end.
    return REPORTED_FEES.map((type) => {
      const bills = all.filter((bill) => reportedFeeOf(bill) === type)
      return {
        typeID: type.value,
        typeName: type.text,
        billNum: bills.length,
        totalAmt: sum(bills, ({ totalAmt }) => totalAmt),
      }
    }).filter(({ billNum }) => billNum)
  }),
  [`${BUSINESS}feereport/selectFeeList.html`]: signedIn((call) =>
    pageOf(fees(call), call.body).map((bill) => {
      const { billNo, billDate, customerName, salesmanName, remark, totalAmt } = headOf(call.company, bill)
      return {
        ...{ billNo, billDate, customerName, remark, totalAmt },
        typeName: bill.feeName,
        handleName: salesmanName,
        payTypeName: wayOfPaying(bill),
      }
    }),
  ),
} satisfies Area
