import { num, type Figure } from '@/domain/bill/units'
import { netAmt, tailDiscount, type Tail } from './amounts'
import {
  BY_PRIORITY,
  editPart,
  fillParts,
  spreadParts,
  type BrandRights,
  type ClassicPart,
  type ClassicParts,
  type Priority,
} from './classicParts'
import { splitMoney } from './classicSplit'
import { discountOf, rateOf, type Discount } from './discount'
import { inCash, type MoneySplit } from './moneySplit'
import { CASH, type BrandRow } from './payment'

/** What the customer owes and has paid in advance, and his part of the bill under each financial brand. */
export interface PayBalance {
  customerPrePayAmt: Figure
  customerArrearAmt: Figure
  /** The vouchers of a supplier. */
  customerPrizeAmt?: Figure
  balanceDetailList: BrandRow[]
}

export interface SettlementRights extends BrandRights {
  maxDiscountAmt?: Figure
}

/** How a bill is settled with money, a debt and advances. */
export interface ClassicSettlement extends MoneySplit {
  /** Below 0 the company pays. */
  signed: number
  /** Any amount can be left with the company, or with its supplier: balances set no limit. */
  isRefund: boolean
  /** Nothing until one is given. */
  discount?: number
  /** The discount in percent. */
  rate: Figure
  priority: Priority
  parts: ClassicParts
  balance: PayBalance
  rights: SettlementRights
}

export const newClassicSettlement = (signed: number, isRefund = signed < 0): ClassicSettlement => ({
  signed,
  isRefund,
  rate: '',
  priority: 0,
  parts: fillParts(Math.abs(signed), 0),
  ...inCash(Math.abs(signed)),
  balance: { customerPrePayAmt: '0', customerArrearAmt: '0', balanceDetailList: [] },
  rights: {},
})

export const totalOf = ({ signed }: ClassicSettlement) => Math.abs(signed)

/** What changes hands in the end; below 0 the company pays. */
export const dueOf = (settlement: ClassicSettlement) =>
  Math.sign(settlement.signed) * netAmt(totalOf(settlement), settlement.discount)

function termsOf(settlement: ClassicSettlement) {
  const { isRefund, discount, priority, balance } = settlement
  const [prePayAmt, prizeAmt] = [balance.customerPrePayAmt, balance.customerPrizeAmt].map((amount) =>
    Math.max(0, num(amount)),
  )
  const caps = isRefund ? {} : { prePayAmt, prizeAmt }
  return { net: netAmt(totalOf(settlement), discount), priority, caps }
}

/** Money is in cash again, and brands have their usual shares, whenever an amount has changed. */
function withParts(settlement: ClassicSettlement, parts: ClassicParts): ClassicSettlement {
  const { isRefund, rights, balance } = settlement
  const balanceDetailList = spreadParts(balance.balanceDetailList, parts, isRefund, rights)
  return { ...settlement, ...inCash(parts.payAmt), parts, balance: { ...balance, balanceDetailList } }
}

/** The whole amount anew, by what comes first. */
export function prioritised(settlement: ClassicSettlement, priority = settlement.priority) {
  const next = { ...settlement, priority }
  const { net, caps } = termsOf(next)
  return withParts(next, fillParts(net, priority, caps))
}

/** `problem`: why it is not what the user typed. */
interface Typed {
  settlement: ClassicSettlement
  problem?: string
}

export function partTyped(settlement: ClassicSettlement, part: ClassicPart, typed: Figure): Typed {
  const { parts, over } = editPart(settlement.parts, part, typed, termsOf(settlement))
  return { settlement: withParts(settlement, parts), problem: over ? '合计不能大于总金额' : undefined }
}

function discounted(settlement: ClassicSettlement, { discount, rate, problem }: Discount): Typed {
  return { settlement: prioritised({ ...settlement, discount, rate }), problem }
}

function maxDiscount({ rights }: ClassicSettlement) {
  const allowed = num(rights.maxDiscountAmt)
  return allowed > 0 ? allowed : Infinity
}

/** How a bill was to be paid when it was saved as a draft. */
export interface DraftPayment {
  discountAmt?: Figure
  payAmt?: Figure
  arrearAmt?: Figure
  prePayAmt?: Figure
  payList?: { accountID?: string; accountName: string; payAmt?: Figure }[]
}

/**
 * Goes on as the draft says. Where its goods have changed since, the part that comes first takes the difference; of the
 * money that is the cash, unless another account was to pay all.
 */
export function resumed(settlement: ClassicSettlement, draft: DraftPayment): ClassicSettlement {
  const [first = 'payAmt', ...others] = BY_PRIORITY.filter((part) => num(draft[part]))
  const { discount, rate } = discountOf(totalOf(settlement), num(draft.discountAmt))
  const begun = { ...settlement, ...(discount && { discount, rate }) }
  const parted = others.reduce(
    (next, part) => partTyped(next, part, draft[part]).settlement,
    prioritised(begun, BY_PRIORITY.indexOf(first) as Priority),
  )

  const [account, ...further] = (draft.payList ?? []).filter(
    ({ accountID, payAmt }) => num(payAmt) && String(accountID) !== CASH,
  )
  // Money can be split over one account beside the cash.
  if (!account || further.length || !num(parted.parts.payAmt)) return parted
  const { payAmt } = parted.parts
  const paysAlone = num(account.payAmt) === num(draft.payAmt)
  const [othersPayAmt, cashsPayAmt] = splitMoney(payAmt, paysAlone ? payAmt : account.payAmt)
  const { accountID = '', accountName } = account
  return { ...parted, cashsPayAmt: cashsPayAmt || '0', othersPayAmt, accountID, accountName }
}

export const discountTyped = (settlement: ClassicSettlement, typed: Figure) =>
  discounted(settlement, discountOf(totalOf(settlement), num(typed), { max: maxDiscount(settlement) }))

export function rateTyped(settlement: ClassicSettlement, rate: Figure) {
  const amount = (num(rate) / 100) * totalOf(settlement)
  return discounted(
    settlement,
    discountOf(totalOf(settlement), amount, { rate, max: maxDiscount(settlement) }),
  )
}

/** What makes a round sum is given without asking how much it may be. */
export function tailLeftOff(settlement: ClassicSettlement, tail: Tail): ClassicSettlement {
  const total = totalOf(settlement)
  const discount = tailDiscount(total, tail)
  return prioritised({ ...settlement, discount, rate: rateOf(total, discount) })
}

/** The settlement as the server and the pages that divide its parts know it. */
export function settlementFields(settlement: ClassicSettlement) {
  const { signed, discount, parts, balance } = settlement
  const { cashsPayAmt, othersPayAmt, accountID, accountName } = settlement
  return {
    totalAmtAll: signed,
    totalAmt: totalOf(settlement),
    discountAmt: discount,
    payAmt: parts.payAmt || '0',
    arrearAmt: parts.arrearAmt || '0',
    prePayAmt: parts.prePayAmt || '0',
    ...{ cashsPayAmt, othersPayAmt, accountID, accountName },
    customerPrePayAmt: balance.customerPrePayAmt,
    customerArrearAmt: balance.customerArrearAmt,
  }
}

/** Lists travel as texts; an empty one is an empty text. */
export const listText = (list: readonly object[] = []) => (list.length ? JSON.stringify(list) : '')
