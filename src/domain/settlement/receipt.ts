import type { Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { tailDiscount, type Tail } from './amounts'
import { discountOf, isWithin, rateOf, type Discount } from './discount'
import { inCash, type MoneySplit } from './moneySplit'

/** Money that is received for a total, and what is taken off it; below 0 the customer gets it. */
export interface Receipt extends MoneySplit {
  total: number
  /** With what was received it makes up the total. */
  discount: number
  /** The discount in percent. */
  rate: Figure
  received: number
}

/** What was typed, and why it isn't what was typed. */
interface Typed {
  receipt: Receipt
  problem?: string
}

/** Money is in cash again whenever an amount has changed. */
const received = (receipt: Receipt, amount: number): Receipt => ({
  ...receipt,
  ...inCash(amount),
  received: amount,
})

export const newReceipt = (total: number) =>
  received({ total, discount: 0, rate: '', received: 0, ...inCash(0) }, total)

const discounted = (receipt: Receipt, { discount, rate, problem }: Discount): Typed => ({
  receipt: received({ ...receipt, discount, rate }, toFixedRe(receipt.total - discount)),
  problem,
})

export const discountTyped = (receipt: Receipt, typed: number) =>
  discounted(receipt, discountOf(receipt.total, typed))

export const rateTyped = (receipt: Receipt, rate: number) =>
  discounted(receipt, discountOf(receipt.total, (rate / 100) * receipt.total, { rate }))

export function tailLeftOff(receipt: Receipt, tail: Tail) {
  const discount = toFixedRe(tailDiscount(receipt.total, tail))
  return discounted(receipt, { discount, rate: rateOf(receipt.total, discount) })
}

/** What isn't received is taken off. */
export function receivedTyped(receipt: Receipt, typed: number): Typed {
  const { total } = receipt
  const amount = toFixedRe(typed)
  if (!isWithin(total, amount)) return { receipt: newReceipt(total), problem: '合计不能大于总金额' }
  const discount = toFixedRe(total - amount)
  return { receipt: received({ ...receipt, discount, rate: rateOf(total, discount) }, amount) }
}

/** The receipt as the server and the page that divides its money know it. */
export function receiptFields({ total, discount, received: payAmt, rate: _, ...money }: Receipt) {
  return { totalAmt: total, discountAmt: discount, payAmt, ...money }
}
