/*
 * Checks how a chosen date range is named and how the filters in force become a query, with today
 * fixed so that the results don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { rangeLabel, takeRange, takeRows } from '@/domain/filterCriteria'
import { orderQuery, useOrderFilters } from './filters'

test.each([
  ['2026-12-01', '2026-12-01', '本月'],
  ['2026-11-24', '2026-12-01', '近7天'],
  ['2026-11-20', '2026-11-21', '范围'],
  ['', '', '请选择'],
])('on the first of a month, "%s" to "%s" is called %s', (begin, end, name) => {
  // Months count from 0, so this is 1 December. On that day a range of today alone is also the
  // month so far, and 本月 has to win.
  const today = new Date(2026, 11, 1)
  const { criteria } = useOrderFilters(today)
  takeRange(criteria.date, [begin, end])
  expect(rangeLabel(criteria.date, today)).toBe(name)
})

test('ids are asked for in lists, and no state where none is chosen', () => {
  const filters = useOrderFilters(new Date(2026, 11, 1))
  const chosen = ['7', '8'].map((value) => ({ value, text: value }))
  takeRows(filters.criteria.salesmanID, chosen)
  filters.apply()
  // The dates are the untouched default: 30 days back from 1 December is 1 November.
  expect(orderQuery(filters)).toEqual({
    ...{ beginDate: '2026-11-01', endDate: '2026-12-01' },
    ...{ customerID: [], createUserId: [], warehouseID: [], salesmanID: ['7', '8'] },
    ...{ billNo: '', remark: '' },
  })
})
