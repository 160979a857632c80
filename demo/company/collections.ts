/*
 * Turns a posted payment into one collection bill: of type SKD when a shop pays, SKJ when a unit
 * pays for its shops. Both ways match the named bills with debts that are open in the book, turn
 * them into clearings and refuse them if they repeat. The sums of clearings, money and discount
 * must then agree. Only after these checks does the draft, with its postings for money, debts and
 * advances, go to postBills.
 */
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { fromJson, Refusal, type UserCall } from '../route.ts'
import {
  ACCOUNTS,
  advanced,
  CASH,
  owed,
  paid,
  type Bill,
  type Clearing,
  type Debt,
  type Draft,
  type Posting,
} from './book.ts'
import { picturesIn } from './classicBill.ts'
import { money, sum } from './money.ts'
import { postBills, reviewedBy } from './posting.ts'
import { unitWith, type Unit } from './units.ts'

type Row = Record<string, unknown>
/**
 * A missing, null or empty amount counts as 0, so optional fields need no check of their own. What
 * doesn't come out as a finite number is refused here, before it can reach a sum.
 */
export const amountIn = (value: unknown) => {
  const amount = money(Number(value || 0))
  if (!Number.isFinite(amount)) throw new Refusal('金额不正确')
  return amount
}

/** Nobody pays more on a bill than is open, nor something on a credit. */
function clearing(debts: readonly Debt[], billNo: unknown, brandID: unknown, amount: number): Clearing {
  const debt = debts.find((each) => each.bill.billNo === billNo && each.brandID === brandID)
  if (!debt) throw new Refusal(`单据${billNo}没有欠款，请重新选择`)
  // The amount has the sign of what is open and is no larger: 80 open takes 0 to 80, a credit of
  // -30 takes -30 to 0.
  const isWithin =
    debt.openAmt > 0 ? amount >= 0 && amount <= debt.openAmt : amount <= 0 && amount >= debt.openAmt
  if (!isWithin) throw new Refusal(`单据${billNo}待结算￥${debt.openAmt}，不能结算￥${amount}`)
  return { bill: debt.bill, brandID: debt.brandID, amount }
}

/** A bill under a brand, as the lists of a unit know it. */
export const debtID = ({ bill, brandID }: Pick<Debt, 'bill' | 'brandID'>) => `${bill.billNo}-${brandID}`

/** What is open on a bill can be paid once. */
function refuseRepeated(clearings: readonly Clearing[]) {
  const ids = clearings.map(debtID)
  // Each row was checked alone against the full open amount, so two rows of 60 would both pass on
  // a debt of 80. For the ids a, b, a this finds place 2, since a already stands at 0.
  const at = ids.findIndex((id, place) => ids.indexOf(id) < place)
  if (at >= 0) throw new Refusal(`单据${clearings[at]!.bill.billNo}重复，请重新选择`)
}

/**
 * Holds who entered the bill, but no userID: each caller adds the salesman or handler, who may be
 * somebody else.
 */
export function headOfCollection({ user, body }: UserCall) {
  return {
    ...thisMinute(),
    billStatus: 'B',
    entryUserID: user.id,
    ...reviewedBy(user),
    remark: String(body.remark ?? ''),
    visitNo: body.shopSalesBillNo ? String(body.shopSalesBillNo) : undefined,
  } as const
}

export function moneyOn(rows: readonly { accountID: unknown; payAmt: unknown }[], total: number): Posting[] {
  const postings = rows.map(({ accountID, payAmt }) => paid(String(accountID), amountIn(payAmt)))
  // A row without money may name no account, as the second row from moneyFromShop does when a shop
  // pays in cash alone.
  const wrong = postings.find(({ id, amount }) => amount && !ACCOUNTS.some(({ value }) => value === id))
  if (wrong) throw new Refusal('收款账户不存在')
  if (sum(postings, ({ amount }) => amount) !== total) throw new Refusal('各账户收款合计与实收金额不符')
  return postings
}

/** Shops pay in cash and into one other account. */
export const moneyFromShop = ({ cashsPayAmt, accountID, othersPayAmt }: UserCall['body']) => [
  { accountID: CASH, payAmt: cashsPayAmt },
  { accountID, payAmt: othersPayAmt },
]

/** Money from a shop for the bills that it names, or for the oldest ones under a brand. */
export function collectFromShop(call: UserCall): Bill {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  const brandID = String(body.financialBrandID)
  const [totalAmt, discountAmt, payAmt] = [body.totalAmt, body.discountAmt, body.payAmt].map(amountIn) as [
    number,
    number,
    number,
  ]
  const { book } = company
  const debts = book.openDebtsOf(customerID)
  const rows = body.strikePerOrder ? fromJson<Row[]>(body.strikePerOrder) : undefined
  const { arrearAmt } = book.brandBalanceOf(customerID, brandID)
  // These limits hold only where no bills are named. Named ones may include credits, so their
  // total may be 0 or less, and clearing limits each of them.
  if (!rows && totalAmt <= 0) throw new Refusal('收款金额必须大于0')
  if (!rows && totalAmt > arrearAmt) throw new Refusal(`收款金额不能大于欠款余额￥${arrearAmt}`)
  const clearings = rows
    ? rows.map((row) => clearing(debts, row.soureBillNo, brandID, amountIn(row.strikAmt)))
    : book.debtsPaidBy(customerID, totalAmt, brandID)
  refuseRepeated(clearings)
  // Both sums must meet the total: 95 in money and 5 of discount settle clearings of 100. The
  // postings below then add 95 to the accounts and take the full 100 off the debt.
  if (sum(clearings, ({ amount }) => amount) !== totalAmt || money(payAmt + discountAmt) !== totalAmt)
    throw new Refusal('收款合计与单据结算金额不符')
  const draft: Draft = {
    ...headOfCollection(call),
    billType: 'SKD',
    ...{ payType: 'B', customerID, totalAmt, discountAmt, clearings },
    userID: String(body.salesmanID || user.id),
    pictures: picturesIn(body),
    postings: [...moneyOn(moneyFromShop(body), payAmt), owed(-totalAmt, brandID)],
  }
  return postBills(company, [draft])[0]!
}

/** What a unit takes from its advances, from the shops that have paid them. */
function takenFromAdvances({ book }: Company, { shops }: Unit, brandID: string, amount: number): Posting[] {
  // Shops give in the order of the unit, each up to its own advance, and a balance below 0 gives
  // nothing. To take 100 from 30, -5 and 90, the parts are 30, 0 and 70. Rounding what is left
  // keeps a stray fraction from causing a refusal.
  let left = amount
  const postings = shops.map(({ customerID }) => {
    const part = Math.min(left, Math.max(0, book.brandBalanceOf(customerID, brandID).prePayAmt))
    left = money(left - part)
    return { ...advanced(-part, brandID), partnerID: customerID }
  })
  if (left) throw new Refusal('预收余额不足，请重新结算')
  return postings
}

/** Money from a unit, and what it has paid in advance, for bills of its shops. */
export function collectFromUnit(call: UserCall): Bill {
  const { company, body } = call
  const unit = unitWith(company, body.settlementCustomerId)
  const debts = unit.shops.flatMap(({ customerID }) => company.book.openDebtsOf(customerID))
  const rows: Row[] = body.arrearsList ?? []
  const clearings = rows.map((row) => {
    // The id of a row joins bill number and brand as debtID does, so the brand is read from the
    // debt that it finds.
    const debt = debts.find((each) => debtID(each) === row.id)
    const discountAmt = amountIn(row.thisDiscountAmt)
    return { ...clearing(debts, row.billNo, debt?.brandID, amountIn(row.thisPayAmt)), discountAmt }
  })
  if (!clearings.length || clearings.some(({ amount }) => !amount)) throw new Refusal('请选择要结算的单据')
  refuseRepeated(clearings)

  const [payAmt, prePayAmt, discountAmt] = [body.payAmt, body.prePayAmt, body.discountAmt].map(amountIn) as [
    number,
    number,
    number,
  ]
  const totalAmt = sum(clearings, ({ amount }) => amount)
  // Here the total comes from the clearings, not from the request. Bills of 300 may be settled by
  // 200 in money, 80 from advances and 20 of discount; the discounts of the rows must then add up
  // to that 20.
  if (money(payAmt + prePayAmt + discountAmt) !== totalAmt) throw new Refusal('收款合计与单据结算金额不符')
  if (sum(clearings, (each) => each.discountAmt) !== discountAmt) throw new Refusal('折扣金额与折扣分摊不符')
  const advances: Row[] = body.prepayList ?? []
  if (sum(advances, (row) => amountIn(row.prePayAmt)) !== prePayAmt)
    throw new Refusal('预收明细与预收金额不符')

  // The bill belongs to the unit, while each debt and advance belongs to a shop. Hence those
  // postings carry a partnerID of their own.
  const draft: Draft = {
    ...headOfCollection(call),
    billType: 'SKJ',
    ...{
      payType: 'B',
      customerID: unit.settlementCustomerId,
      totalAmt,
      discountAmt,
      clearings,
    },
    userID: String(body.handleID),
    postings: [
      ...moneyOn(body.payList ?? [], payAmt),
      ...clearings.map(({ bill, brandID, amount }) => ({
        ...owed(-amount, brandID),
        partnerID: bill.customerID,
      })),
      ...advances.flatMap((row) =>
        takenFromAdvances(company, unit, String(row.financialBrandID), amountIn(row.prePayAmt)),
      ),
    ],
  }
  return postBills(company, [draft])[0]!
}
