import type { Company } from '../company.ts'
import { Refusal, type Call } from '../route.ts'
import { ACCOUNTS, advanced, isOnline, owed, paid, type Bill, type Posting } from './book.ts'
import { money, sum } from './money.ts'

/** Bills that the customer is asked to pay online, and how often the app has asked whether he did. */
export interface OnlineOrder {
  bills: readonly Bill[]
  questions: number
}

type Row = Record<string, unknown>
const amount = (value: unknown) => money(Number(value ?? 0))

/** The posted payment of a bill over `total`, which is below 0 where the company owes the customer. */
export function paymentOf(
  company: Company,
  { discountAmt: posted, arrearAndPrepayDetail = {} }: Call['body'],
  total: number,
): { discountAmt: number; postings: Posting[] } {
  const discountAmt = amount(posted)
  if (!(discountAmt >= 0 && discountAmt <= Math.abs(total))) throw new Refusal('优惠金额不能大于单据金额')

  const sign = total < 0 ? -1 : 1
  const rows = (name: string): Row[] => arrearAndPrepayDetail?.[name] ?? []
  const postings = [
    ...rows('cashDetailList').map((row) => paid(String(row.accountID), sign * amount(row.payAmt))),
    ...rows('arrearDetailList').map((row) => owed(sign * amount(row.arrearAmt), String(row.brandId))),
    ...rows('prepayDetailList').map((row) => advanced(-sign * amount(row.prePayAmt), String(row.brandId))),
  ].filter((posting) => posting.amount)
  checkPlaces(company, postings)
  const settled = sum(postings, (posting) => (posting.field === 'prePayAmt' ? -1 : 1) * posting.amount)
  const net = money(total - sign * discountAmt)
  if (settled !== net) throw new Refusal(`收款合计￥${settled}与结算金额￥${net}不符，请重新结算`)
  return { discountAmt, postings }
}

function checkPlaces({ financialBrands }: Company, postings: readonly Posting[]) {
  const brands = financialBrands.map(({ value }) => value)
  const accounts = ACCOUNTS.map(({ value }) => value)
  for (const { field, id } of postings)
    if (!(field === 'payAmt' ? accounts : brands).includes(id))
      throw new Refusal(field === 'payAmt' ? '收款账户不存在' : '品牌不存在')
}

/** Nobody scans the codes here: after so many questions the customer has paid. */
export const QUESTIONS_TO_PAY = 3

export const isPaidOnline = ({ onlineOrders }: Company, bills: readonly Bill[]) =>
  [...onlineOrders.values()].some(
    (order) => order.questions >= QUESTIONS_TO_PAY && order.bills.some((bill) => bills.includes(bill)),
  )

/** Whether the customer was to pay them online, even if he pays otherwise now. */
export const isOnlineSale = (company: Company, bills: readonly Bill[]) =>
  openOnline(company, bills) > 0 ||
  [...company.onlineOrders.values()].some((order) => order.bills.some((bill) => bills.includes(bill)))

export const isToPayOnline = ({ field, id }: Posting) => field === 'payAmt' && isOnline(id)

/** What the customer is still to pay online. */
export const openOnline = (company: Company, bills: readonly Bill[]) =>
  isPaidOnline(company, bills)
    ? 0
    : sum(bills, ({ postings }) => sum(postings.filter(isToPayOnline), ({ amount }) => amount))
