import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { netAmt, tailDiscount, type Tail } from './amounts'
import {
  editPart,
  fillParts,
  spreadParts,
  type BrandRights,
  type ClassicPart,
  type ClassicParts,
  type Priority,
} from './classicParts'
import type { BrandRow } from './payment'

/** How the money is paid: in cash, and into one other account. */
export interface MoneySplit {
  cashsPayAmt: Figure
  othersPayAmt: Figure
  accountID: string
  accountName: string
}

/** What the customer owes and has paid in advance, and his part of the bill under each financial brand. */
export interface PayBalance {
  customerPrePayAmt: Figure
  customerArrearAmt: Figure
  balanceDetailList: BrandRow[]
}

export interface SettlementRights extends BrandRights {
  maxDiscountAmt?: Figure
}

/** How a bill is settled with money, a debt and advances. */
export interface ClassicSettlement extends MoneySplit {
  /** Below 0 the company pays. */
  signed: number
  /** Nothing until one is given. */
  discount?: number
  /** The discount in percent. */
  rate: Figure
  priority: Priority
  parts: ClassicParts
  balance: PayBalance
  rights: SettlementRights
}

const inCash = (amount: number): MoneySplit => ({
  cashsPayAmt: amount || '0',
  othersPayAmt: '0',
  accountID: '',
  accountName: '',
})

export const newClassicSettlement = (signed: number): ClassicSettlement => ({
  signed,
  rate: '',
  priority: 0,
  parts: fillParts(Math.abs(signed), 0),
  ...inCash(Math.abs(signed)),
  balance: { customerPrePayAmt: '0', customerArrearAmt: '0', balanceDetailList: [] },
  rights: {},
})

export const totalOf = ({ signed }: ClassicSettlement) => Math.abs(signed)

function termsOf(settlement: ClassicSettlement) {
  const { signed, discount, priority, balance } = settlement
  // Who gets money back can leave any amount of it with the company.
  const caps = signed < 0 ? {} : { prePayAmt: Math.max(0, num(balance.customerPrePayAmt)) }
  return { net: netAmt(totalOf(settlement), discount), priority, caps }
}

/** Money is in cash again, and brands have their usual shares, whenever an amount has changed. */
function withParts(settlement: ClassicSettlement, parts: ClassicParts): ClassicSettlement {
  const { signed, rights, balance } = settlement
  const balanceDetailList = spreadParts(balance.balanceDetailList, parts, signed < 0, rights)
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

const rateOf = (total: number, discount: number) => toFixedRe((100 * discount) / total)

function discounted(settlement: ClassicSettlement, typed: number, typedRate?: Figure): Typed {
  const total = totalOf(settlement)
  const allowed = num(settlement.rights.maxDiscountAmt)
  const max = allowed > 0 ? allowed : Infinity
  // 7 % of 100 is 7.000000000000001, which is no more than 7.
  const asked = toFixedRe(typed)
  const discount = toFixedRe(Math.min(Math.max(0, asked), total, max))
  const isBound = asked > total || asked > max
  const rate = typedRate === undefined || isBound ? rateOf(total, discount) : typedRate
  const problem = Math.min(asked, total) > max ? '优惠金额不能大于最大折扣' : '优惠金额不能大于总金额'
  return {
    settlement: prioritised({ ...settlement, discount, rate }),
    problem: isBound ? problem : undefined,
  }
}

export const discountTyped = (settlement: ClassicSettlement, typed: Figure) =>
  discounted(settlement, num(typed))

export const rateTyped = (settlement: ClassicSettlement, typed: Figure) =>
  discounted(settlement, (num(typed) / 100) * totalOf(settlement), typed)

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
