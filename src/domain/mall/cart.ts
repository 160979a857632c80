import { sumOf } from '@/domain/settlement/amounts'

interface Line {
  price?: number
  quantity: number
  cart_type?: string
}

export const totalOf = (lines: readonly Line[]) => sumOf(lines, ({ price = 0, quantity }) => price * quantity)

const isActivity = ({ cart_type }: Line) => cart_type === 'activity'

/** Goods of a sales activity are ordered alone. */
export const standsAlone = (lines: readonly Line[]) => lines.length < 2 || !lines.some(isActivity)

/** Why these lines can't be ordered together. */
export function orderProblem(lines: readonly Line[]): string | undefined {
  if (lines.some(({ cart_type }) => cart_type === 'invalid')) return '商品已失效'
  return standsAlone(lines) ? undefined : '活动商品只能单独购买'
}
