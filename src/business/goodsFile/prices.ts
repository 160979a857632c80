import type { GoodsFile, PriceColumns, StoredPrices } from '@/api/goodsFile'
import type { PriceField, UnitPrices } from '@/domain/unitPrices'

/** A line of the price table: what one price of a goods is in each unit. */
export type PriceRow = UnitPrices & {
  columnName: string
  columnText: string
  /** The unit whose price was typed last. */
  typed?: PriceField
}

export const COST = 'costPrice'

/** The columns that the user may see, with what is stored for them. */
export const priceRows = (
  columns: PriceColumns['priceColumnList1'],
  stored: readonly StoredPrices[] | null | undefined,
  allowCostPrice?: 'Y' | 'N',
): PriceRow[] =>
  (columns ?? [])
    .filter(({ fieldColumn }) => fieldColumn !== COST || allowCostPrice !== 'N')
    .map(({ fieldColumn, fieldIsShow }) => {
      const prices = stored?.find(({ columnName }) => columnName === fieldColumn)
      return {
        columnName: fieldColumn,
        columnText: fieldIsShow,
        salUnitPrice: prices?.salUnitPrice ?? '',
        midUnitPrice: prices?.midUnitPrice ?? '',
        invUnitPrice: prices?.invUnitPrice ?? '',
      }
    })

export interface PriceUnit {
  field: PriceField
  name: string
}

type Units = Pick<GoodsFile, 'salUnitName' | 'midUnitName' | 'invUnitName'>
/** The named units of a goods, the largest first. */
export const priceUnits = ({ salUnitName, midUnitName, invUnitName }: Units): PriceUnit[] =>
  (
    [
      { field: 'salUnitPrice', name: salUnitName },
      { field: 'midUnitPrice', name: midUnitName },
      { field: 'invUnitPrice', name: invUnitName },
    ] as const
  ).filter(({ name }) => name)

/** The prices as a save takes them: a row for each unit, with a field for each column. */
export function priceInfo(rows: readonly PriceRow[], { salUnitName, midUnitName }: Units): string {
  const rowOf = (isInvOrSal: string, field: PriceField) => ({
    isInvOrSal,
    ...Object.fromEntries(rows.map((row) => [row.columnName, row[field]])),
  })
  return JSON.stringify([
    rowOf('I', 'invUnitPrice'),
    rowOf('S', salUnitName ? 'salUnitPrice' : 'invUnitPrice'),
    ...(midUnitName ? [rowOf('M', 'midUnitPrice')] : []),
  ])
}
