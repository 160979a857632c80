/*
 * Makes the labelled figures over the sales report from its totals and the right to see profits.
 */
import type { SalesTotals } from '@/api/salesReports'
import type { ReportSum } from '@/components/report/ReportSums.vue'

/** The figures over the report. Nobody sees profits before it is known whether he may. */
export function salesSums(totals: SalesTotals | undefined, seesProfit: boolean | undefined): ReportSum[] {
  const { itemNum, totalAmt, totalProfitAmt, saleProfitRate } = totals ?? {}
  // Undefined until the totals are there, so a shown 0 belongs to a loaded report.
  const sum = (label: string, value: string | number) => ({ label, value: totals && value })
  // A refused right reads "**" even before the totals arrive.
  const profit = (label: string, value: string | number) =>
    seesProfit ? sum(label, value) : { label, value: seesProfit === false ? '**' : undefined }
  return [
    sum('单品数量', itemNum || 0),
    sum('销售额', `￥${totalAmt || 0}`),
    { ...profit('毛利', `￥${totalProfitAmt || 0}`), color: 'red' },
    { ...profit('毛利率', saleProfitRate || 0), color: 'blue' },
  ]
}
