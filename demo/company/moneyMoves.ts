/*
 * Turns the booked bills of a period into single movements of money, one for each `payAmt`
 * posting, so a bill paid into two accounts gives two. Each carries a reason picked from one
 * shared table by the bill's type and, for receipts, its pay type.
 */
import type { Choice } from '../lists.ts'
import { isBooked } from './billKinds.ts'
import type { Bill, BillType, Book } from './book.ts'

/** What money came in for, or went out for. */
const WHYS = {
  sale: { value: '1', text: '销售收款' },
  debt: { value: '2', text: '收欠款' },
  advance: { value: '3', text: '收预收款' },
  fee: { value: '4', text: '费用支出' },
  purchase: { value: '5', text: '采购付款' },
  returned: { value: '6', text: '销售退款' },
  sentBack: { value: '7', text: '采购退款' },
  meeting: { value: '8', text: '订货收款' },
  other: { value: '9', text: '其他收支' },
} satisfies Record<string, Choice>
export const MONEY_MOVES: readonly Choice[] = Object.values(WHYS)

/**
 * SKD and SKJ are left out because their type alone doesn't settle the reason; other types without
 * an entry fall to `other`.
 */
const BY_TYPE: Partial<Record<BillType, Choice>> = {
  XSD: WHYS.sale,
  XST: WHYS.returned,
  FYD: WHYS.fee,
  FHD: WHYS.fee,
  CGD: WHYS.purchase,
  CGT: WHYS.sentBack,
  DHD: WHYS.meeting,
}
function whyOf({ billType, payType }: Bill): Choice {
  // Anything but 'B', even a missing pay type, counts as an advance.
  if (billType === 'SKD' || billType === 'SKJ') return payType === 'B' ? WHYS.debt : WHYS.advance
  return BY_TYPE[billType] ?? WHYS.other
}

export interface MoneyMove {
  bill: Bill
  why: Choice
  accountID: string
  /** Below 0 it went out. */
  amount: number
}

/** What came into the company's accounts and left them, the latest first. */
export const moneyMoves = (book: Book, from: string, to: string): MoneyMove[] =>
  book
    .between(from, to)
    .filter(isBooked)
    .flatMap((bill) =>
      bill.postings
        .filter(({ field }) => field === 'payAmt')
        .map(({ id, amount }) => ({ bill, why: whyOf(bill), accountID: id, amount })),
    )
    .reverse()

/**
 * With `loss` it splits a signed amount into two figures that are never negative: -30 gives a gain
 * of 0 and a loss of 30.
 */
export const gain = (amount: number) => Math.max(amount, 0)
export const loss = (amount: number) => Math.max(-amount, 0)
