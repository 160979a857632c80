import type { Fields } from './models/text'

/** What paper and screen say in the same words. */
export const DATE_AND_REMARK = ['[productionDate]生产日期：{productionDate?}', '[remark]备注：{remark?}']
const RETAIL =
  '[salRetailPrice,midRetailPrice,invRetailPrice]建议零售价：{salRetailPrice!}{midRetailPrice!}{invRetailPrice!}'
export const FACTS = [
  `${RETAIL} | [itemWeight]重量：{itemWeight}`,
  '[productFactoryName]生产厂家：{productFactoryName?} | [itemValid]保质期：{itemValid}',
]

export const STAY = ['进店时间：{inDateTime}', '离店时间：{outDateTime}', '停留时间：{stayDateTime}']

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
export function shortVisit(visit: Fields, index: number, balance: readonly string[]): string[] {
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
    ...balance,
  ]
}
