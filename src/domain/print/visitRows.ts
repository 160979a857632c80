import type { Fields } from './fields'
import type { Receipt } from './receipt'

/*
 * Visits and days of salesmen, as on paper; on the screen the amounts have their unit, see `inYuan`.
 */

export const STAY = ['进店时间：{inDateTime}', '离店时间：{outDateTime}', '停留时间：{stayDateTime}']

const VISITOR = ['^{customerName}', '*{title}', '业务员：{salesmanName}']
const SUMS = [
  '销售总价：{salTotalAmt} | 退货总价：{salReturnTotalAmt}',
  '现金费用：{feeCashAmt} | 订货总额：{meetTotalAmt}',
  '还货数量：{returnMeetQtyFormat} | 换货数量：{exchangeQtyFormat}',
  '应上交金额：{needHandPay} | 收款总额：{payTotalAmt}',
]

/** A visit in a report, whose warehouse is that of the whole report. */
export const REPORTED_VISIT = [
  ...VISITOR,
  '仓库：{warehouseName?}',
  ...STAY,
  ...SUMS,
  '[arrearAmt]欠款余额：{arrearAmt} | [prePayAmt]预收款余额：{prePayAmt}',
  '[offsetDistance]偏差距离：{offsetDistance} | [isdeal]是否达成：{isdeal}',
]
export const reportedVisits = ({ head, lines }: Receipt) =>
  lines.map((visit) => ({ ...visit, warehouseName: head.warehouseName }))

export const DAY = [
  '*销售日报',
  '销售总金额：{salTotalAmt} | 退货总金额：{salReturnTotalAmt}',
  '订货总金额：{meetTotalAmt} | 费用金额：{feeCashAmt}',
  '收欠款：{payArrearAmt} | 收预收款：{payPrePayAmt}',
  '冲抵欠款：{subArrearAmt} | 冲抵预收：{subPrePayAmtAmt}',
  '新增欠款：{addArrearAmt} | 新增预收：{addPrePayAmtAmt}',
  '应收金额：{ysAmt} | 优惠金额：{discountAmt}',
  '实收金额：{ssAmt}',
  '*',
  '业务员：{salesmanName}',
  '应上交金额：{needHandPay} | 已上交款：{handPay}',
  '支付方式：{payTypes}',
  '*',
  '日期：{beginDate} - {endDate}',
]

type Settings = Pick<Receipt, 'power'>
const balance = ({ power }: Settings, row: string) => (power.isPrintBalance === 'Y' ? [row] : [])
export const balanceLeft = (settings: Settings) =>
  balance(settings, '剩余欠款：{arrearAmt} | 剩余预收：{prePayAmt}')

/** A visit of the day with all that happened. */
export const fullVisit = (settings: Settings) => [
  ...VISITOR,
  ...STAY,
  ...SUMS,
  ...balance(settings, '欠款余额：{arrearAmt} | 预收款余额：{prePayAmt}'),
]

/** What may have happened in a visit, in words; each only when there was any. */
const MOVES = [
  ['销售', 'salTotalAmt'],
  ['退货', 'salReturnTotalAmt'],
  ['订货', 'meetTotalAmt'],
  ['优惠', 'discountAmt'],
  ['欠款增加', 'arrearAmtAdd'],
  ['欠款减少', 'arrearAmtSub'],
  ['预收增加', 'prePayAmtAdd'],
  ['预收减少', 'prePayAmtSub'],
] as const
const hasAmount = (visit: Fields, field: string) => Number(visit[field] ?? 0) !== 0

/** A customer in three lines; one where no money moved is left out, but keeps its number. */
export function shortVisit(visit: Fields, index: number, balances: readonly string[]): string[] {
  const moves = MOVES.filter(([, field]) => hasAmount(visit, field))
  // Ordered goods alone are paid later.
  const isListed =
    visit.feeGoodsAmt ||
    hasAmount(visit, 'needHandPay') ||
    moves.some(([, field]) => field !== 'meetTotalAmt')
  if (!isListed) return []
  return [
    ...(index ? ['-'] : []),
    '{number}.门店：{customerName}  应上缴：{needHandPay}元',
    [
      ...moves.map(([label, field]) => `${label}：{${field}}元`),
      ...(visit.feeGoodsAmt ? ['{feeGoodsAmt}'] : []),
    ].join('  '),
    ...balances,
  ]
}
