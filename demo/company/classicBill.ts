import { toFixedRe } from '../../src/domain/rounding.ts'
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { fromJson, Refusal, type UserCall } from '../route.ts'
import { CASH, type BillLine } from './book.ts'
import { money, sum } from './money.ts'
import { paymentOf } from './payment.ts'
import { setsOf } from './plans.ts'
import { handedOver, postedLines } from './postedLines.ts'

/*
 * The older bills: their lists arrive as JSON texts, empty ones as empty texts, and their payment in flat fields.
 */

/** The amount of each unit is rounded before they are added; of goods that were entered by flavour only the sum is. */
function roundedAs(posted: unknown, line: BillLine): BillLine {
  const { prices = line.goods, salUnitQty, midUnitQty, invUnitQty } = line
  const amounts = [
    salUnitQty * prices.salUnitPrice,
    midUnitQty * prices.midUnitPrice,
    invUnitQty * prices.invUnitPrice,
  ]
  const byUnit = toFixedRe(amounts.reduce((sum, amount) => sum + toFixedRe(amount), 0))
  const once = toFixedRe(amounts.reduce((sum, amount) => sum + amount, 0))
  return { ...line, totalAmt: Number(posted) === once ? once : byUnit }
}

const listIn = (text: unknown) => (text ? fromJson<Record<string, unknown>[]>(text) : [])

/** Of an order that is being delivered, what the customer gets. */
export function classicLines(company: Company, text: unknown, part: string): BillLine[] {
  const rows = listIn(text)
  const taken = rows.some(({ isDelivery }) => isDelivery) ? handedOver(rows) : rows
  return postedLines(company, taken, part).map((line, at) => ({
    ...roundedAs(taken[at]!.amt, line),
    plan: setsOf(company.plans, taken[at]!.planID, line),
  }))
}

/** The posted payment of a bill over `total`, which is below 0 where the company owes the customer. */
export function classicPayment(company: Company, body: UserCall['body'], total: number) {
  const { cashsPayAmt, othersPayAmt, accountID, payAmt, discountAmt } = body
  const received = [
    { accountID: CASH, payAmt: cashsPayAmt },
    ...(Number(othersPayAmt) ? [{ accountID, payAmt: othersPayAmt }] : []),
  ]
  if (sum(received, (row) => Number(row.payAmt)) !== money(Number(payAmt)))
    throw new Refusal('现金与其他账户的合计与实收金额不符')
  const brands = listIn(body.brandArrearAndPrepayList).map((row) => ({
    ...row,
    brandId: row.financialBrandID,
  }))
  return paymentOf(
    company,
    {
      discountAmt,
      arrearAndPrepayDetail: { cashDetailList: received, arrearDetailList: brands, prepayDetailList: brands },
    },
    total,
  )
}

export const picturesIn = ({ picStr }: UserCall['body']) =>
  String(picStr ?? '')
    .split(',')
    .filter(Boolean)

/** Who wrote a posted bill, when and for whom. What changed hands at once needs nobody's approval. */
export function classicHead({ company, user, body }: UserCall) {
  const { customerID } = company.customerWith(body.customerID)
  return {
    billStatus: 'B',
    ...thisMinute(),
    userID: user.id,
    customerID,
    remark: String(body.remark ?? ''),
    pictures: picturesIn(body),
  } as const
}
