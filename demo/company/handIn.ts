import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { isBooked, isVoid, kindOf, type BillType } from './billKinds.ts'
import { billsMatching, delivererOf, makerOf, type BillQuery } from './billsMatching.ts'
import type { Bill } from './book.ts'
import { money, sum } from './money.ts'
import type { Staff } from './people.ts'

/*
 * In the evening staff bring the office their bills, and the money that they took on them.
 */

const SALES: readonly BillType[] = ['XSD', 'XST']
const COLLECTIONS: readonly BillType[] = ['SKD', 'SKJ']
const BROUGHT: readonly BillType[] = [
  ...SALES,
  'CHD',
  'HHD',
  'JRD',
  'DHD',
  ...COLLECTIONS,
  'FYD',
  'FHD',
  'WLTF',
  'WLHS',
]

export const isCollection = ({ billType }: Bill) => COLLECTIONS.includes(billType)
export const isStruck = (bill: Bill) => bill.billStatus === kindOf(bill).struck

/** Who brings a bill and its money: of a sale, as the company has set, who wrote it ("A") or who delivered it. */
function bringerOf({ settings }: Company, bill: Bill): string {
  if (SALES.includes(bill.billType) && settings.checkOutPersonType === 'A') return makerOf(bill)
  return delivererOf(bill) ?? bill.userID
}

/** What some of the staff bring, or all of them; the latest first. Struck bills are among it, but count nowhere. */
export function broughtBills(company: Company, users: readonly string[], query: BillQuery = {}): Bill[] {
  return billsMatching(company.book, {
    ...query,
    types: query.types ?? BROUGHT,
    where: (bill) =>
      (isBooked(bill) || (isStruck(bill) && !isVoid(bill))) &&
      (!users.length || users.includes(bringerOf(company, bill))) &&
      (query.where?.(bill) ?? true),
  })
}

/** The bills of each who brings some. */
export function byBringer(company: Company, bills: readonly Bill[]): Map<string, Bill[]> {
  const found = new Map<string, Bill[]>()
  for (const bill of bills) {
    const id = bringerOf(company, bill)
    found.set(id, [...(found.get(id) ?? []), bill])
  }
  return found
}

/** Nothing of its money is still to come; on some there was none. */
export const isMoneyIn = ({ payAmt, moneyTakenBy }: Bill) => !payAmt || !!moneyTakenBy

/** Money that the office has taken stays with its bill. */
export function checkMoneyTaken(bills: readonly Bill[]) {
  const taken = bills.find(
    ({ billType, payAmt, moneyTakenBy }) => BROUGHT.includes(billType) && payAmt && moneyTakenBy,
  )
  if (taken) throw new Refusal(`单据${taken.billNo}的款项已交账，请先撤销交款`)
}

const paidOn = (bills: readonly Bill[]) => sum(bills, ({ payAmt }) => payAmt)

/** All figures of the hand-in. What was paid out on returns and fees lessens the money. */
export function handInFigures(brought: readonly Bill[]) {
  const bills = brought.filter(isBooked)
  const collected = bills.filter(isCollection)
  const inAdvance = paidOn(collected.filter(({ payType }) => payType === 'A'))
  const handPaySum = paidOn(bills)
  const handPay = paidOn(bills.filter(({ moneyTakenBy }) => moneyTakenBy))
  const handBill = bills.filter(({ billTakenBy }) => billTakenBy).length
  /** Together the kinds come to the total below them. */
  const kind = (name: string, some: readonly Bill[], way = 1) => ({
    [`${name}Count`]: some.length,
    [`${name}TotalAmt`]: sum(some, (bill) => way * handInAmounts(bill).billTotalAmt),
  })
  const ofType = (type: BillType) => bills.filter(({ billType }) => billType === type)
  const others = bills.filter(({ billType }) => !['XSD', 'XST', 'FYD'].includes(billType))
  return {
    handPaySum,
    handPay,
    needHandPay: money(handPaySum - handPay),
    handPayAmt: money(handPaySum - paidOn(collected)),
    handArrearAmt: money(paidOn(collected) - inAdvance),
    handPrePayAmt: inAdvance,
    handBillSum: bills.length,
    handBill,
    needHandBill: bills.length - handBill,
    ...kind('sale', ofType('XSD')),
    ...kind('return', ofType('XST'), -1),
    ...kind('fee', ofType('FYD'), -1),
    ...kind('other', others),
  }
}

/** -1 where the customer gets what a bill comes to. */
export const wayOf = ({ billType }: Bill) => (['XST', 'FYD', 'FHD', 'WLHS'].includes(billType) ? -1 : 1)
/** Goods for nothing settle nothing. */
const comesTo = (bill: Bill) => (kindOf(bill).isFree && bill.lines.length ? 0 : wayOf(bill) * bill.totalAmt)

/**
 * What a bill adds to the sums; below 0 where the customer got it. It comes to what it was settled with: money, a
 * discount, credit, and what had been paid in advance.
 */
export function handInAmounts(bill: Bill) {
  const { payType, payAmt, arrearAmt, prePayAmt } = bill
  const discountAmt = wayOf(bill) * bill.discountAmt
  return {
    // A collection tells what it settles, other bills what is left after the discount.
    billTotalAmt: isCollection(bill) ? comesTo(bill) : money(comesTo(bill) + discountAmt),
    discountAmt,
    payAmt,
    // A collection leaves nothing on credit.
    arrearAmt: isCollection(bill) ? 0 : arrearAmt,
    prePayAmt: isCollection(bill) && payType === 'A' ? 0 : 0 - prePayAmt,
  }
}

type Mark = 'billTakenBy' | 'moneyTakenBy'

/** The office takes bills or their money, or gives them back. Answers how many had to be changed. */
export function takeIn(
  company: Company,
  user: Staff,
  billNos: readonly string[],
  marks: readonly Mark[],
  isTaken: boolean,
) {
  if (user.userTypeCode !== '001') throw new Refusal('您没有交账的权限')
  const bills = billNos.map((billNo) => company.book.billWith(billNo))
  if (!bills.length || bills.some((bill) => !bill || !BROUGHT.includes(bill.billType)))
    throw new Refusal('单据不存在，请刷新后重试')
  const open = (bills as Bill[]).filter(
    (bill) => isBooked(bill) && marks.some((mark) => !bill[mark] === isTaken),
  )
  for (const bill of open)
    for (const mark of marks) if (!bill[mark] === isTaken) bill[mark] = isTaken ? user.id : undefined
  return open.length
}
