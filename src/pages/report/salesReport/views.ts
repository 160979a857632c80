import {
  listBillSales,
  listCustomerSales,
  listGoodsSales,
  listSalesmanSales,
  type CustomerSales,
  type GoodsSales,
  type SalesmanSales,
} from '@/api/salesReports'
import type { ReportRow } from '@/components/bill/list/ReportBill.vue'
import type { Paging } from '@/domain/paging'

export type Row = ReportRow | GoodsSales | CustomerSales | SalesmanSales
interface View {
  name: string
  load(query: object, paging: Paging): Promise<Row[]>
}

/** The sales of a period, summed in one way or another. */
export const VIEWS: readonly View[] = [
  { name: '按单据汇总', load: listBillSales },
  { name: '按商品汇总', load: listGoodsSales },
  { name: '按客户汇总', load: listCustomerSales },
  { name: '按业务员汇总', load: listSalesmanSales },
]

/** "1" is the history of sales, "2" the summary of goods, which tells nothing of profits. */
export const HISTORY = 1
export const GOODS_ONLY = 2
