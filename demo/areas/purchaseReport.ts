import { isUndone } from '../company/billKinds.ts'
import { billsMatching } from '../company/billsMatching.ts'
import { headOf } from '../company/billTexts.ts'
import type { Bill, BillLine, BillStatus } from '../company/book.ts'
import { categoryTest } from '../company/categories.ts'
import { money, sum } from '../company/money.ts'
import { gain, loss } from '../company/moneyMoves.ts'
import { amongQuoted, idsIn, pageOf } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

/** What went back to suppliers counts against what was bought. */
const signOf = ({ billType }: Bill) => (billType === 'CGT' ? -1 : 1)

/** What was paid on the bill itself, and neither later nor before. */
const paidOn = (bill: Bill) =>
  money(
    bill.totalAmt -
      (bill.prizeAmt ?? 0) -
      sum(bill.postings, ({ field, amount }) => {
        const grown = signOf(bill) * amount
        return field === 'arrearAmt' ? gain(grown) : field === 'prePayAmt' ? loss(grown) : 0
      }),
  )

/** Tells the lines with the goods that are asked for. */
function lineTest({ company, body }: UserCall) {
  const isGoods = amongQuoted(body.itemID)
  const isInCategory = categoryTest(company.categories, body)
  return ({ goods, isLargess }: BillLine) =>
    isGoods(goods.itemID) && isInCategory(goods) && (!body.purType || isLargess === body.purType)
}

/** The purchases under the filters of the report. Who manages them ("A") asks for some states, all others see what counts. */
function purchases(call: UserCall) {
  const { company, body } = call
  const isManaged = body.fromType === 'A'
  const isAsked = lineTest(call)
  return billsMatching(company.book, {
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    types: ['CGD', 'CGT'],
    states: isManaged ? (idsIn(body.billStatus) as BillStatus[]) : ['B'],
    suppliers: idsIn(body.customerID),
    users: idsIn(body.recordedUserID),
    where: ({ lines }) => lines.some(isAsked),
  })
}

const REPORT = `${BUSINESS}purreport/selectPurBillHeader`

export default {
  [`${REPORT}Sum.html`]: signedIn((call) => {
    const isAsked = lineTest(call)
    const bills = purchases(call).filter((bill) => !isUndone(bill))
    return {
      itemNum: new Set(bills.flatMap(({ lines }) => lines.filter(isAsked).map(({ goods }) => goods))).size,
      totalAmt: sum(bills, (bill) => signOf(bill) * bill.totalAmt),
    }
  }),
  [`${REPORT}CollectList.html`]: signedIn((call) =>
    pageOf(purchases(call), call.body).map((bill) => {
      const head = headOf(call.company, bill)
      return {
        ...head,
        recordedUserName: head.salesmanName,
        totalAmt: signOf(bill) * bill.totalAmt,
        payAmt: signOf(bill) * paidOn(bill),
      }
    }),
  ),
} satisfies Area
