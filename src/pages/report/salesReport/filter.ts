/*
 * Turns the answers of the sales filter into query fields and sets that filter up for one mode of
 * the report. `useSalesFilter` hands `readSalesFilter` on as the reader. A salesman who is bound
 * to his own sales is passed as fixed.
 */
import { ownSalesman } from '@/business/salesReport/ownBills'
import { getNowFormatDate } from '@/domain/dates'
import { quotedIds, quotedIdsOf } from '@/domain/quotedIds'
import { readFilter, type FilterAnswer } from '@/domain/reportFilter'
import type { PageQuery } from '@/runtime/routeRecord'
import { useReportFilter } from '@/use/reportFilter'

const PLANNED = 'D'

/** Sales under a promotion are found by its id, all others by their type. */
export function readSalesFilter(answer: FilterAnswer) {
  const read = readFilter(answer)
  const types = answer.saleType?.list ?? []
  // A chosen D with plan P1 goes to `planID`, a chosen L to `saleType`.
  const plans = types.flatMap(({ value, planID }) => (value === PLANNED ? String(planID) : []))
  const others = types.flatMap(({ value }) => (value === PLANNED ? [] : value))
  // These come last so that they replace a `saleType` among the general fields.
  const fields = { ...read.fields, saleType: quotedIds(others), planID: quotedIds(plans) }
  return { ...read, fields }
}

export function useSalesFilter(mode: number, { beginDate, endDate }: PageQuery) {
  const today = getNowFormatDate(new Date())
  const salesmanID = ownSalesman(mode)
  // With either date missing, the range is today alone.
  return useReportFilter({
    route: '/pages/report/salesScreen',
    query: { type: mode },
    range: beginDate && endDate ? [beginDate, endDate] : [today, today],
    fixed: salesmanID && {
      fields: { salesmanID: quotedIdsOf(salesmanID) },
      chosen: { salesmanID },
    },
    read: readSalesFilter,
  })
}
