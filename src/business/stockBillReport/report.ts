/*
 * Describes the reports on counts and on transfers as data, and runs either with the same code. A
 * kind brings its loaders, its totals and the functions that turn a row into figures;
 * useStockBillReport passes the loading to useReport and adds the choice between groupings. The
 * chosen view lives in a ref that the loader reads at every request, so a new view shows once the
 * rows are loaded again.
 */
import { shallowRef } from 'vue'
import {
  countLists,
  sumCounts,
  sumTransfers,
  transferLists,
  type CountTotals,
  type MovedGoods,
  type TransferTotals,
  type WarehouseRow,
} from '@/api/stockBillReports'
import type { BillRow } from '@/api/billQuery'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import type { ReportSum } from '@/components/report/ReportSums.vue'
import type { Paging } from '@/domain/paging'
import { openOverlay } from '@/runtime/overlay'
import { useReport } from '@/use/report'

/** A figure in a row of a report. */
export interface StockFigure {
  title: string
  /** How many goods it is about. */
  count?: number
  text?: string
  color: 'red' | 'blue' | 'yellow'
}

export type StockRow = BillRow | MovedGoods | WarehouseRow

/** What differs between a report on counts and one on transfers. */
export interface StockBillReportKind<Totals extends object = any> {
  /**
   * The keys are the list values in VIEWS; a further view needs a loader under its key in both
   * kinds.
   */
  lists: Record<'bills' | 'goods' | 'warehouses', (query: object, paging: Paging) => Promise<StockRow[]>>
  sum(query: object): Promise<Totals>
  /**
   * "of" names the field of the totals that holds the figure, so for COUNTS and TRANSFERS a
   * misspelt field fails to compile.
   */
  sums: readonly (Omit<ReportSum, 'value'> & { of: keyof Totals })[]
  goodsFigures(row: MovedGoods): readonly StockFigure[]
  warehouseFigures(row: WarehouseRow): readonly StockFigure[]
}

export const COUNTS: StockBillReportKind<CountTotals> = {
  lists: countLists,
  sum: sumCounts,
  sums: [
    { label: '盘点单数', of: 'billNum' },
    { label: '商品数', of: 'itemNum' },
    { label: '仓库数', of: 'warehouseCheckNum' },
    { label: '盘亏商品数', of: 'reduceItemNum', color: 'blue' },
    { label: '盘盈商品数', of: 'plusItemNum', color: 'red' },
  ],
  // A missing quantity leaves the bare sign, where the template would otherwise print "undefined".
  goodsFigures: ({ checkPlusQtyFormat, checkReduceQtyFormat }) => [
    { title: '盘盈', text: `+${checkPlusQtyFormat ?? ''}`, color: 'red' },
    { title: '盘亏', text: `-${checkReduceQtyFormat ?? ''}`, color: 'blue' },
  ],
  warehouseFigures: (row) => [
    { title: '盘盈', count: row.plusItemNum, text: row.checkPlusQtyFormat, color: 'red' },
    { title: '盘亏', count: row.reduceItemNum, text: row.moveReduceQtyFormat, color: 'blue' },
    { title: '盘平', count: row.equalsItemNum, text: row.moveEqualsQtyFormat, color: 'yellow' },
  ],
}

export const TRANSFERS: StockBillReportKind<TransferTotals> = {
  lists: transferLists,
  sum: sumTransfers,
  sums: [
    { label: '调拨单数', of: 'billNum' },
    { label: '调拨商品数', of: 'itemNum' },
    { label: '入货仓库数', of: 'inWarehouseNum', color: 'red' },
    { label: '出货仓库数', of: 'outWarehouseNum', color: 'blue' },
  ],
  goodsFigures: (row) => [
    { title: '调入车库', text: row.moveInQtyFormat, color: 'red' },
    { title: '车库回调', text: row.moveOutQtyFormat, color: 'blue' },
  ],
  warehouseFigures: (row) => [
    { title: '入库', count: row.moveInBillNum, text: row.moveInQtyFormat, color: 'red' },
    { title: '出库', count: row.moveOutBillNum, text: row.moveOutQtyFormat, color: 'blue' },
  ],
}

/**
 * The first entry is the view a report opens with. Names must differ, because a choice is found
 * again by its name.
 */
const VIEWS = [
  { name: '按单据汇总', list: 'bills' },
  { name: '按商品汇总', list: 'goods' },
  { name: '按仓库汇总', list: 'warehouses' },
] as const

/** The rows of a report, summed in one way or another, and the figures over them. */
export function useStockBillReport(kind: StockBillReportKind, query: () => object) {
  const view = shallowRef<(typeof VIEWS)[number]>(VIEWS[0])
  // kind.sum is handed over without its object, so an implementation can't rely on "this". It
  // isn't told the view either: the totals are the same for every grouping.
  const report = useReport({
    query,
    load: (asked: object, paging) => kind.lists[view.value.list](asked, paging),
    sum: kind.sum,
  })
  return {
    kind,
    ...report,
    view,
    async chooseView() {
      const choices = VIEWS.map(({ name }) => name)
      const name = await openOverlay<string>(ChoiceSheet, { title: '汇总方式', choices, colors: 'grey' })
      if (!name) return
      // The view has to be set before the reload, since load picks its list from it. A closed
      // sheet has returned above and leaves view and rows alone.
      view.value = VIEWS.find((each) => each.name === name)!
      void report.rows.reload()
    },
  }
}
