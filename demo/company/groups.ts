/*
 * Derives customers' labels and types from their own data and numbers them as choices.
 */
import type { Choice } from '../lists.ts'
import type { Customer } from './customers.ts'

const numbered = (start: number, texts: readonly string[]): Choice[] =>
  texts.map((text, index) => ({ value: String(start + index), text }))

const MONTHLY = '月结客户'
export const LABELS = numbered(
  801,
  `重点客户 有冷柜 送货上门 ${MONTHLY} 陈列门店 新开店 价格敏感 节假日休息`.split(' '),
)

/** Most customers have none, some have two. */
export function labelsOf({ customerID, isMonthCheck }: Customer): Choice[] {
  const number = Number(customerID) % 97
  // For 30, remainders by 5, 6 and 10 are 0, but the cut after two leaves 801 and 802.
  const isLabelled = ({ text }: Choice, at: number) =>
    text === MONTHLY ? isMonthCheck === 'Y' : number % (at + 5) === 0
  return LABELS.filter(isLabelled).slice(0, 2)
}

/**
 * Numbers follow first appearance, so reordering customers changes them.
 */
export const customerTypesOf = (customers: readonly Customer[]) =>
  numbered(901, [...new Set(customers.map(({ customerTypeName }) => customerTypeName))])
