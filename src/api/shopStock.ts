/*
 * Sends, lists, reads and deletes stock reports, with every path built on `REPORTS`. The list
 * gives heads alone; the goods of a report come from `fetchStockReport`, which needs the `id` of a
 * head or of the answer to `sendStockReport`. The same `id` deletes a report.
 */
import { ask, askByGet } from '@/common/request'
import type { ListedGoods } from '@/api/classicGoods'
import type { Quantities, UnitNames } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import { busy, ERP } from './calls'

const REPORTS = `${ERP}storageUpload/`

/** What a shop had in stock on a day, as a salesman counted it. */
export interface StockReportHead {
  id: string
  billNo: string
  createTime: string
  recordUserName: string
}
/** The goods of one flavour and production date. */
export interface ReportDetail extends Quantities, UnitNames, Partial<Omit<ListedGoods, 'itemID'>> {
  /**
   * Spelled `itemId` here, so the `itemID` of `ListedGoods` is left out above and a report line
   * has just one of the two.
   */
  itemId: string
  /** "0001-01-01": none. */
  manufactureDate?: string | null
  flavorId?: string | null
  flavorDesc?: string | null
  remark?: string | null
  unitDesc?: string | null
  unitQtyFormat?: string | null
}
export interface StockReport extends StockReportHead {
  customerName: string
  remark?: string | null
  details: ReportDetail[]
}

/** Whether somebody has reported the stock of a shop today. */
export const hasReportedToday = (customerID: string) =>
  askByGet<boolean | null>(`${REPORTS}${customerID}/hasUploaded`, {}, busy).then((has) => has === true)
export const fetchStockReport = (id: string) => askByGet<StockReport>(REPORTS + id, {}, busy)

type SentDetail = Pick<ReportDetail, 'itemId' | 'manufactureDate' | 'flavorId' | 'remark' | keyof Quantities>
export const sendStockReport = (report: { customerId: string; remark: string; details: SentDetail[] }) =>
  ask<Pick<StockReport, 'id'>>(`${REPORTS}upload`, report, busy)

/**
 * The page number goes out as `current`. Page 1 asks for the loading indicator and later pages
 * don't; an answer without `records` gives an empty list.
 */
export const listStockReports = async (query: { customersIds: string[] }, { page, size }: Paging) => {
  const { records = [] } = await ask<{ records?: StockReportHead[] }>(
    `${REPORTS}page`,
    { ...query, current: page, size },
    { showLoading: page === 1 },
  )
  return records
}
export const deleteStockReport = (id: string) => ask(`${REPORTS}${id}/delete`, {}, busy)
