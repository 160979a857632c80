/*
 * Checks how `getQueryStr` rewrites a report's line of filters.
 */
import { expect, test } from 'vitest'
import { getQueryStr } from './filterSummary'

const may = { beginDate: '2024-05-01', endDate: '2024-05-15' }

// Dates are replaced only where 至 or 到 joins them, so 今天 stays.
test.each([
  ['无', '日期：2024-05-01至2024-05-15； '],
  ['日期：2024-04-01 到 2024-04-30； 客户：张 三； ', '日期：2024-05-01至2024-05-15； 客户：张三； '],
  ['仓库：主仓； 日期：今天； ', '仓库：主仓； 日期：今天； '],
  ['', ''],
])('"%s" becomes "%s"', (summary, text) => {
  expect(getQueryStr(summary, may)).toBe(text)
})
