/*
 * Pins down the date arithmetic of a calendar: listing months, laying out a month's grid, and
 * turning taps or one edited side into an ordered range. The current day is passed in as text, so
 * results don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { monthGrid, monthsAround, pickDay, toRange, withSide } from './calendar'

test('months are counted as months, whatever the day', () => {
  expect(monthsAround('2024-05-31', 6, 0).join(' ')).toBe(
    '2023-11 2023-12 2024-01 2024-02 2024-03 2024-04 2024-05',
  )
  expect(monthsAround('2024-12-31', 0, 2)).toEqual(['2024-12', '2025-01', '2025-02'])
})

test.each([
  ['2024-02', 29, 3],
  ['1900-02', 28, 3],
  ['2024-09', 30, 6],
  ['2024-07', 31, 0],
])('%s has %i days after %i blank cells', (month, days, blanks) => {
  const grid = monthGrid(month)
  expect([grid.days.length, grid.blanks, grid.days.at(-1)]).toEqual([days, blanks, `${month}-${days}`])
  // July 2024 starts on a Monday, so weeks from Sunday add one blank; September starts on a
  // Sunday, and its 6 blanks become 0.
  expect(monthGrid(month, 0).blanks).toBe((blanks + 1) % 7)
})

test.each([
  ['one tap is one day', ['2024-12-30'], '2024-12-30', '2024-12-30'],
  ["a range over the year's end, tapped backwards", ['2025-01-03', '2024-12-30'], '2024-12-30', '2025-01-03'],
  ['a third tap begins anew', ['2024-12-10', '2024-12-05', '2024-12-20'], '2024-12-20', ''],
])('%s', (_, taps, start, end) => {
  // Two picks complete a range, so a third tap leaves the end empty until the next one.
  expect(taps.reduce(pickDay, toRange('', ''))).toMatchObject({ start, end })
})

test.each<[[string, string], 0 | 1, string, [string, string]]>([
  [['2024-05-10', '2024-05-20'], 0, '2024-05-25', ['2024-05-20', '2024-05-25']],
  [['2024-05-10', '2024-05-20'], 1, '2024-05-01', ['2024-05-01', '2024-05-10']],
  [['2024-05-10', '2024-05-20'], 1, '2024-05-10', ['2024-05-10', '2024-05-10']],
  [['', ''], 1, '2024-05-10', ['', '2024-05-10']],
])('%j with %i set to %s', (range, side, day, expected) => {
  expect(withSide(range, side, day)).toEqual(expected)
})
