import type { Figure } from '@/domain/bill/units'

/** How money is paid: in cash, and into one other account. */
export interface MoneySplit {
  cashsPayAmt: Figure
  othersPayAmt: Figure
  accountID: string
  accountName: string
}

export const inCash = (amount: number): MoneySplit => ({
  cashsPayAmt: amount || '0',
  othersPayAmt: '0',
  accountID: '',
  accountName: '',
})

export const moneyText = ({ cashsPayAmt, othersPayAmt, accountName }: MoneySplit) =>
  `现金：${cashsPayAmt || 0}元${accountName && `，${accountName}：${othersPayAmt}元`}`
