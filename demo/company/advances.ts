/*
 * Takes money that customers pay before they buy, and turns it into one posted bill. A shop pays
 * under one financial brand, a unit under several; both ways bring the request into the same
 * shares, which are checked and posted together. A posting holds the paid and the given amount as
 * one sum with the given part beside it, and the functions for display and receipts split it again
 * by subtraction.
 */
import type { Company } from '../company.ts'
import { Refusal, type UserCall } from '../route.ts'
import { advanced, type Bill, type Draft } from './book.ts'
import { amountIn, headOfCollection, moneyFromShop, moneyOn } from './collections.ts'
import { money, sum } from './money.ts'
import { postBills } from './posting.ts'
import { amountText, printedHead } from './printing.ts'
import { unitWith } from './units.ts'

/** What is paid under one financial brand, and what the company gives on top. */
interface Share {
  brandID: string
  payAmt: number
  discountAmt: number
}

/**
 * `payAmt` and `discountAmt` are summed apart because only the first is real money. Shares of 100
 * + 10 and 200 + 0 give 300 and 10, so `totalAmt` is 310.
 */
function save(call: UserCall, draft: Pick<Draft, 'billType' | 'userID' | 'customerID'>, shares: Share[]) {
  const { company, body } = call
  const total = (amountOf: (share: Share) => number) => sum(shares, amountOf)
  const [payAmt, discountAmt] = [total((share) => share.payAmt), total((share) => share.discountAmt)]
  const totalAmt = money(payAmt + discountAmt)
  // A brand that isn't counted alone is refused under its own id; its money belongs under the
  // general one.
  if (shares.some(({ brandID }) => !company.financialBrands.some(({ value }) => value === brandID)))
    throw new Refusal('财务品牌不存在')
  // Written as a negation so that NaN is refused along with zero and less.
  if (!(totalAmt > 0)) throw new Refusal('预收金额必须大于0')
  // The totals in the request must equal the sums of its rows; in the example above, 300 and 10.
  if (payAmt !== amountIn(body.payAmt) || discountAmt !== amountIn(body.discountAmt))
    throw new Refusal('预收合计与各品牌金额不符')
  const accounts = draft.billType === 'SKJ' ? (body.payList ?? []) : moneyFromShop(body)
  // `draft` is spread after the common head, so its type, user and customer win. The accounts
  // receive 300, while the brands are credited with 110 and 200.
  const [bill] = postBills(company, [
    {
      ...headOfCollection(call),
      ...draft,
      ...{ payType: 'A', totalAmt, discountAmt },
      postings: [
        ...moneyOn(accounts, payAmt),
        ...shares.map((share) => ({
          ...advanced(money(share.payAmt + share.discountAmt), share.brandID),
          discountAmt: share.discountAmt,
        })),
      ],
    },
  ])
  return bill!
}

/** What a unit pays in advance is kept with the shop that pays for all. */
export function advanceFromUnit(call: UserCall): Bill {
  const { company, body } = call
  const { settlementCustomerId: customerID } = unitWith(company, body.settlementCustomerId)
  // Without `detail` there are no shares, and so no amount above zero to post.
  const rows: Record<string, unknown>[] = body.detail ?? []
  return save(
    call,
    { billType: 'SKJ', userID: String(body.handleID), customerID },
    rows.map((row) => ({
      brandID: String(row.financialBrandID),
      payAmt: amountIn(row.payAmt),
      discountAmt: amountIn(row.discountAmt),
    })),
  )
}

export function advanceFromShop(call: UserCall): Bill {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  // With `||` an empty `salesmanID` also falls back to the user who is signed in.
  return save(call, { billType: 'SKD', userID: String(body.salesmanID || user.id), customerID }, [
    {
      brandID: String(body.financialBrandID),
      payAmt: amountIn(body.payAmt),
      discountAmt: amountIn(body.discountAmt),
    },
  ])
}

/** What a bill has brought in advance, brand by brand. */
export const advancesOn = ({ financialBrands }: Company, { postings }: Bill) =>
  postings
    .filter(({ field, amount }) => field === 'prePayAmt' && amount > 0)
    .map(({ id, amount, discountAmt = 0 }) => ({
      financialBrandName: financialBrands.find(({ value }) => value === id)?.text ?? '',
      payAmt: money(amount - discountAmt),
      discountAmt,
      totalAmt: amount,
    }))

/** For a receipt: the head, then the brands. */
export const printedAdvance = (company: Company, bill: Bill) => [
  { ...printedHead(company, bill), totalAmt: amountText(bill.totalAmt) },
  ...advancesOn(company, bill).map(({ financialBrandName, payAmt, discountAmt, totalAmt }) => ({
    financialBrandName,
    payAmt: amountText(payAmt),
    discountAmt: amountText(discountAmt),
    totalAmt: amountText(totalAmt),
  })),
]
