/*
 * Checks a store fee and turns it into a request body, for one of two ways of payment. The entry
 * of WAYS that is passed in supplies the keys under which complaintOf and toBody find the amount
 * and the remark, so neither reads those of the other way. toBody checks nothing itself and gives
 * undefined ids and names for an empty choice, so complaintOf has to come first.
 */
import type { Choice } from '@/domain/choice'
import type { DateRange } from '@/domain/dates'
import type { Complaint } from '@/use/complaint'

export const GENERAL_BRAND: Choice = { text: '综合品牌', value: '2010010101010000000' }

/** A shop gets money, or owes less. Each way has an amount and a remark of its own. */
export const WAYS = [
  { text: '现金', payType: 'A', amount: 'cash', remark: 'cashRemark' },
  { text: '冲抵欠款', payType: 'C', amount: 'debt', remark: 'debtRemark' },
] as const
export type Way = (typeof WAYS)[number]

export interface StoreFee {
  period: DateRange
  type: readonly Choice[]
  handler: readonly Choice[]
  account: readonly Choice[]
  brand: readonly Choice[]
  cash: string
  cashRemark: string
  debt: string
  debtRemark: string
}

/** What stands against sending it, in words. */
export function complaintOf(fee: StoreFee, { payType, amount }: Way): Complaint<keyof StoreFee> | undefined {
  if (payType === 'C' && !fee.brand.length) return ['brand', '请填写品牌名称']
  if (!fee.type.length) return ['type', '请填写费用类型名称']
  // Number('') is 0 and Number('abc') is NaN, so an empty, zero or unreadable amount ends here,
  // while '-5' goes on to the next check.
  if (!Number(fee[amount])) return [amount, '请输入金额']
  if (Number(fee[amount]) < 0) return [amount, '金额不能为负数']
  if (!fee.handler.length) return ['handler', '请选择经手人']
  // Way C needs no account, because toBody sends one for way A only.
  return payType === 'A' && !fee.account.length ? ['account', '请选择支付方式'] : undefined
}

export interface FeeCustomer {
  customerID?: string
  customerName?: string
  /** The visit on which it is paid. */
  vehicleNo?: string
}

/**
 * With cash '50', way A gives payAmt '50' and the account; with debt '50', way C gives arrearAmt
 * '50' and the brand.
 */
export function toBody(fee: StoreFee, { payType, amount, remark }: Way, customer: FeeCustomer) {
  const [[startDate, endDate], [type], [handler]] = [fee.period, fee.type, fee.handler]
  const [account] = fee.account
  const [brand] = fee.brand
  return {
    payType,
    customerID: customer.customerID,
    customerName: customer.customerName,
    shopSalesBillNo: customer.vehicleNo ?? '',
    ...{ typeID: type?.value, typeName: type?.text, handId: handler?.value, handName: handler?.text },
    ...{ startDate, endDate, remark: fee[remark] },
    ...(payType === 'A'
      ? { payAmt: fee[amount], accountID: account?.value, accountName: account?.text }
      : { arrearAmt: fee[amount], brandID: brand?.value, brandName: brand?.text }),
  }
}
