import { isUndone } from '../company/billKinds.ts'
import { billsMatching } from '../company/billsMatching.ts'
import { headOf } from '../company/billTexts.ts'
import type { Bill, BillStatus } from '../company/book.ts'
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
      sum(bill.postings, ({ field, amount }) => {
        const grown = signOf(bill) * amount
        return field === 'arrearAmt' ? gain(grown) : field === 'prePayAmt' ? loss(grown) : 0
      }),
  )

/** The purchases under the filters of the report. Who manages them ("A") asks for some states, all others see what counts. */
function purchases({ company, body }: UserCall) {
  const isManaged = body.fromType === 'A'
  const isGoods = amongQuoted(body.itemID)
  const isInCategory = categoryTest(company.categories, body)
  return billsMatching(company.book, {
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    types: ['CGD', 'CGT'],
    states: isManaged ? (idsIn(body.billStatus) as BillStatus[]) : ['B'],
    suppliers: idsIn(body.customerID),
    users: idsIn(body.recordedUserID),
    where: ({ lines }) =>
      lines.some(
        ({ goods, isLargess }) =>
          isGoods(goods.itemID) && isInCategory(goods) && (!body.purType || isLargess === body.purType),
      ),
  })
}

const REPORT = `${BUSINESS}purreport/selectPurBillHeader`

export default {
  [`${REPORT}Sum.html`]: signedIn((call) => {
    const bills = purchases(call).filter((bill) => !isUndone(bill))
    return {
      itemNum: new Set(bills.flatMap(({ lines }) => lines.map(({ goods }) => goods))).size,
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
