import { ask } from '@/common/request'
import type { HistoryLine, HistoryQuery } from '@/domain/bill/lineKind'
import { busy, ERP } from './calls'

const sold = ({ billType: _, ...query }: HistoryQuery) => query

/** How much of a goods the salesman sold to a customer, by bill type. */
export const countSales = (query: HistoryQuery) =>
  ask<Record<string, string | number>>(`${ERP}saleMobile/selectSaleHistoryCount`, sold(query), busy)

export const listSales = (query: HistoryQuery) =>
  ask<{ records?: HistoryLine[] }>(
    `${ERP}saleMobile/selectSaleHistoryPage`,
    { ...sold(query), size: -1, current: 1 },
    busy,
  ).then((data) => data.records ?? [])
