import type { Query } from '@/runtime/navigation'
import { askPage } from '../askPage'

/** The small choosers of bill lines: route, the event that tells them what it is about, and that of the answer. */
export const ROW_PICKERS = {
  saleType: ['pages/functions/saleTypeDetail', 'saleType', 'saleTypeInfo'],
  price: ['pages/functions/priceGrade', 'priceGrade', 'priceGradeInfo'],
  orderMeeting: ['pages/functions/orderGoods', 'orderGoods', 'orderGoodsInfo'],
  cause: ['pages/functions/resultList', 'cause', 'resultInfo'],
} as const satisfies Record<string, readonly [route: string, opener: string, opened: string]>

export type RowPicker = keyof typeof ROW_PICKERS

/** Opens one of them and gives the chosen fields; undefined when the user went back without a choice. */
export function pickRow<R extends object>(
  name: RowPicker,
  query: Query,
  opening?: object,
): Promise<R | undefined> {
  const [route, opener, opened] = ROW_PICKERS[name]
  return askPage<R>(route, query, { [opened]: (row) => row }, opening && [opener, opening])
}
