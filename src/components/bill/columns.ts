import type { Column } from '@/api/saleEntry'

/** Which details of the goods a list shows, as the user chose them. */
export interface GoodsColumns {
  /** The stock; where goods are counted, what the books say. */
  showAvailable: boolean
  /** What of it is free, and what is reserved. */
  showFree: boolean
  showReserved: boolean
  showConversion: boolean
  showSpec: boolean
  showItemCode: boolean
  /** The unit whose bar code is shown: "S", "M", "I"; none when empty. */
  barIndex: string
}

export const NO_COLUMNS: GoodsColumns = {
  showAvailable: false,
  showFree: false,
  showReserved: false,
  showConversion: false,
  showSpec: false,
  showItemCode: false,
  barIndex: '',
}

const isShown = (columns: readonly Column[], prop: string) =>
  columns.find((column) => column.prop === prop)?.isShow === 'Y'

export function goodsColumns(columns: readonly Column[]): GoodsColumns {
  const barCode = columns.find((column) => column.prop === 'barCode')?.isShow ?? 'N'
  return {
    showAvailable: isShown(columns, 'inventory'),
    showFree: isShown(columns, 'availableQtyFormat'),
    showReserved: isShown(columns, 'onLoadQtyFormat'),
    showConversion: isShown(columns, 'transitionRelation'),
    showSpec: isShown(columns, 'itemSpec'),
    showItemCode: isShown(columns, 'itemCode'),
    barIndex: barCode === 'N' ? '' : barCode,
  }
}
