/*
 * Turns an agreement into label and text pairs for display; rows that don't apply are left out by
 * spreading an empty list.
 */
import type { Agreement } from '@/api/agreements'
import { num } from '@/domain/bill/units'

type Row = readonly [label: string, text?: string]

/** Who has signed what, and when. */
export const headRows = (agreement: Agreement): Row[] => [
  ['协议编号', agreement.agreementNumber],
  ['甲方', agreement.companyName],
  ['乙方', agreement.customerName],
  ['签约信息', agreement.signedTime],
  ['签约人', agreement.signedName],
  ...([1, 3, 4, 6].includes(agreement.checkState) ? [['审核时间', agreement.checkTime] as const] : []),
  [
    '协议时间',
    `${agreement.startAgreementTimeStr}到${agreement.endAgreementTimeStr}(共${agreement.agreementDateSum}月)`,
  ],
  ['兑付时间', `${agreement.startCashTimeStr}(${agreement.cashPeriod}期兑付完成)`],
]

/** What the shop has to do for it. */
export function displayRows({ typeName, display, huiFangInterval, huiFangIsMust }: Agreement): Row[] {
  // An interval of 30 with photos required reads "30天一次，需拍照"; with an interval of 0 the first part
  // is dropped and only the photo rule remains.
  const interval = num(huiFangInterval) > 0 ? `${huiFangInterval}天一次，` : ''
  return [
    ['陈列形式', typeName],
    ...(display ? [['陈列内容', display] as const] : []),
    ['回访要求', interval + (num(huiFangIsMust) === 1 ? '需拍照' : '不需要拍照')],
  ]
}
