/*
 * Pins the wording of a shop's last visit and the request fields that a chosen area turns into.
 */
import { expect, test } from 'vitest'
import { areaFields } from './shopFilters'
import { visitText } from './visitText'

// Day 30, even as a string, is still on time and 31 is late. Without a visit time the 12 days
// count for nothing.
test.each([
  ['2024-05-17', 0, '今天已拜访', false],
  ['2024-05-17', '30', '30天前拜访', false],
  ['2024-05-17', 31, '超过31天未拜访', true],
  ['', 12, undefined, undefined],
])('visited %s, %s days ago: %s', (lastVisitTime, lastVisitDays, text, isLate) => {
  const visit = visitText({ id: '1', customerName: '好邻居', lastVisitTime, lastVisitDays })
  expect([visit?.text, visit?.isLate]).toEqual([text, isLate])
})

test('a part of an area goes under a name of its own', () => {
  const chosen = (rank: number) => areaFields([{ value: '1003', text: '鹭江街道', rank }])
  expect(chosen(1)).toEqual({ domainID: '', smallDomainID: '1003' })
  expect(chosen(0)).toEqual({ domainID: '1003', smallDomainID: '' })
  expect(areaFields([])).toEqual({ domainID: '', smallDomainID: '' })
})
