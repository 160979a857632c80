import { ask } from '@/common/request'
import type { Quantities, Prices, UnitNames } from '@/domain/bill/units'
import { busy, ERP } from './calls'

/** The goods that a salesman sold to a customer. */
export interface HistoryQuery {
  itemID: string
  customerID: string
  salesmanID: string
}

export interface SoldLine extends UnitNames, Quantities, Prices {
  billDate: string
  billType: string
  salesmanName: string
}

/** The quantity sold by bill type. */
export const countSales = (query: HistoryQuery) =>
  ask<Record<string, string | number>>(`${ERP}saleMobile/selectSaleHistoryCount`, query, busy)

export const listSales = (query: HistoryQuery) =>
  ask<{ records?: SoldLine[] }>(
    `${ERP}saleMobile/selectSaleHistoryPage`,
    { ...query, size: -1, current: 1 },
    busy,
  ).then((data) => data.records ?? [])
