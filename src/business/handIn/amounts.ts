import { num, type Figure } from '@/domain/bill/units'

/** A figure of the sums: nothing counts as 0, and until they are known nobody knows. */
export const figure = <S extends object>(sums: S | null | undefined, name: keyof S) =>
  sums ? ((sums[name] as Figure | undefined) ?? 0) : '–'

interface Amounts {
  payAmt?: Figure
  discountAmt?: Figure
  arrearAmt?: Figure
  prePayAmt?: Figure
}

/** "总金额100元，实收60元，欠款40元": how a bill was settled. A price adjustment uses what was paid in advance. */
export function amountsText(total: Figure | undefined, amounts: Amounts, billType?: string) {
  const parts = [
    ['实收', amounts.payAmt],
    ['折扣', amounts.discountAmt],
    ['欠款', amounts.arrearAmt],
    [billType === 'TZD' ? '使用预收' : '预收', amounts.prePayAmt],
  ] as const
  return [
    `总金额${total || 0}元`,
    ...parts.flatMap(([label, amount]) => (num(amount) ? `${label}${amount}元` : [])),
  ].join('，')
}
