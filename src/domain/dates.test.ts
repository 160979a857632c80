/*
 * Checks the date helpers against fixed days, which are passed in as "now" so that no result
 * depends on the clock. `at` sets each of them to 23:05:30 local time, and the ranges are compared
 * as pairs of begin and end.
 */
import { expect, test } from 'vitest'
import {
  getAddDate,
  getDatePickerMonth,
  getDatePickerWeekNew,
  getFirstDayOfMonth,
  getNowFormatDate,
  nextMonth,
  periodRange,
  prevDate,
  shortcutRange,
  type DateShortcut,
} from './dates'

/** Late in the evening, where a date in world time would be another day. */
const at = (day: string) => new Date(`${day}T23:05:30`)

// The "hh" of the pattern must count to 24, or 23 would come out as 11.
test('dates and times are written with leading zeros, hours up to 23', () => {
  expect(getNowFormatDate(at('2024-01-05'))).toBe('2024-01-05')
  expect(getNowFormatDate(at('2024-01-05'), 'yyyy-MM-dd hh:mm:ss')).toBe('2024-01-05 23:05:30')
})

test.each([
  [0, '2024-05-15', '2024-05-15'],
  [-1, '2024-03-01', '2024-02-29'],
  [-1, '2023-03-01', '2023-02-28'],
  [-1, '2024-01-01', '2023-12-31'],
  [-30, '2024-05-15', '2024-04-15'],
])('%i days from %s is %s', (days, today, date) => {
  expect(getAddDate(days, at(today))).toBe(date)
})

// 31 March less one month is cut to 29 February before the first and last day are taken, so it
// doesn't slip back into March.
test.each([
  [0, '2024-03-15', '2024-03-01', '2024-03-31'],
  [-1, '2024-03-31', '2024-02-01', '2024-02-29'],
  [-1, '2024-01-10', '2023-12-01', '2023-12-31'],
])('month %i of %s runs from %s to %s', (offset, today, begin, end) => {
  expect([false, true].map((isEnd) => getDatePickerMonth(offset, isEnd, at(today)))).toEqual([begin, end])
})

// A Sunday counts as day 7: from 19 May, Monday is 1 - 7 = -6 days away, the 13th. One week before
// Wednesday the 15th it is 1 - 3 - 7 = -9, the 6th.
test.each([
  [0, '2024-05-15', '2024-05-13', '2024-05-19'],
  [0, '2024-05-19', '2024-05-13', '2024-05-19'],
  [0, '2024-05-13', '2024-05-13', '2024-05-19'],
  [1, '2024-05-15', '2024-05-06', '2024-05-12'],
])('%i weeks before %s is the week from %s to %s', (back, today, begin, end) => {
  expect([false, true].map((isEnd) => getDatePickerWeekNew(back, isEnd, at(today)))).toEqual([begin, end])
})

test('the last day of a month, from any of its days; the day given stays as it is', () => {
  const day = at('2024-02-10')
  const first = getFirstDayOfMonth(day)
  expect(first).toEqual(at('2024-02-01'))
  expect(prevDate(nextMonth(first))).toEqual(at('2024-02-29'))
  expect(day).toEqual(at('2024-02-10'))
})

test.each([
  ['2024-02-17', '2024-02-17', '2024-02-17'],
  ['2024-02', '2024-02-01', '2024-02-29'],
  ['2024', '2024-01-01', '2024-12-31'],
])('the period %s runs from %s to %s', (period, begin, end) => {
  expect(periodRange(period)).toEqual([begin, end])
})

// 近7天 goes back seven days and includes today, so it spans eight dates. 本周 runs on to its Sunday,
// while 本月 stops today.
test.each<[DateShortcut, string, string]>([
  ['昨天', '2024-05-14', '2024-05-14'],
  ['近7天', '2024-05-08', '2024-05-15'],
  ['本周', '2024-05-13', '2024-05-19'],
  ['本月', '2024-05-01', '2024-05-15'],
  ['上月', '2024-04-01', '2024-04-30'],
  ['上上月', '2024-03-01', '2024-03-31'],
])('%s is %s to %s', (label, begin, end) => {
  expect(shortcutRange(label, at('2024-05-15'))).toEqual([begin, end])
})
