import type { PeriodGoods, PromisedGoods, Redemption } from '@/api/agreements'
import type { StatusColor } from '@/domain/bill/statusColors'
import { sumsText } from '@/domain/bill/parts'
import { num } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import { getNowFormatDate } from '@/domain/dates'
import { toFixedRe } from '@/domain/rounding'

/** A kind of goods that a period may be paid with: brands, large categories or small ones. */
export interface RangeList {
  type: 'brand' | 'type' | 'small'
  list: readonly Choice[]
}

/** How far an agreement has come. What is new waits for the owner. */
export const AGREEMENT_STATES: Partial<Record<number, { text: string; color: StatusColor }>> = {
  0: { text: '待审核', color: 'orange' },
  1: { text: '已审核', color: 'green' },
  2: { text: '审核拒接', color: 'grey' },
  3: { text: '已终止', color: 'grey' },
  4: { text: '已完成', color: 'green' },
  5: { text: '已作废', color: 'grey' },
  6: { text: '正在执行', color: 'green' },
}

/** Its periods are being paid. */
export const isRunning = (checkState: number) => checkState === 1 || checkState === 6

export const paysGoods = ({ cashWay }: Redemption) => num(cashWay) === 1

/** So many months later. A day that the month doesn't have runs on into the next one. */
export function monthsLater(day: string, months: number) {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number)
  return getNowFormatDate(new Date(year, month - 1 + months, date))
}

/** "冰柜陈列(堆头费)" */
export const headlineOf = ({ headline, typeName }: { headline?: string; typeName?: string }) =>
  headline ? `${headline}(${typeName ?? ''})` : ''

/** "5大2小" for so many periods. */
export function goodsText(goods: PeriodGoods, periods = 1) {
  const total = (qty: unknown) => toFixedRe(num(qty) * periods)
  const { cashCountSalQty, cashCountMidQty, cashCountInvQty } = goods
  return sumsText({
    sal: total(cashCountSalQty),
    mid: total(cashCountMidQty),
    inv: total(cashCountInvQty),
  })
}

/** Fixed goods as their cards show them: with what one period holds. */
export const ofOnePeriod = (line: PromisedGoods): PromisedGoods => ({
  ...line,
  amt: line.totalAmt,
  salUnitQty: line.cashSalQty || 0,
  midUnitQty: line.cashMidQty || 0,
  invUnitQty: line.cashInvQty || 0,
})

/** "现金：60元，微信：40元"; what is nothing is left out. */
export function paymentText(cash: unknown, accountName = '', amount: unknown = 0) {
  const parts = [
    (num(cash) || !accountName) && `现金：${num(cash)}元`,
    accountName && `${accountName}：${num(amount)}元`,
  ]
  return parts.filter(Boolean).join('，')
}

/** Of money, fixed goods, a pool and a range: under which names the server prints them. */
const printed =
  (codes: readonly string[]) =>
  (agreement: Redemption): string | undefined =>
    codes[paysGoods(agreement) ? num(agreement.assignWay) || -1 : 0]
export const agreementPrint = printed(['FXYQ', 'FXYSA', 'FXYSB', 'FXYSC'])
export const periodPrint = printed(['FHDQ', 'FHYSA', 'FHYSB', 'FHYSB'])
