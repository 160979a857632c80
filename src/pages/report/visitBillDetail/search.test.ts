/*
 * Runs the bill search against a mocked request and looks at what the server would be asked. Each
 * start comes from `startOf` or `startOfHistory`, so the way from a page's address or payload to
 * the query is tested as a whole. The order of saved tabs is checked at the end.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ask } from '@/common/request'
import { takeRows } from '@/domain/filterCriteria'
import { writeStored } from '@/platform/storage'
import { familyOf } from './families'
import { useBillSearch } from './search'
import { startOf, startOfHistory, type Start } from './start'
import { inOrder } from './tabs'

vi.mock('@/common/request')

beforeEach(() => {
  // The reset also forgets earlier calls; without it `asked` could find a request of the test
  // before.
  vi.mocked(ask).mockReset().mockResolvedValue([])
  writeStored('power', { isOnlyOneselfBill: 'N' })
})

const SUB_TYPES = {
  FYD: [{ value: 'FYD_A', text: '门店费用' }],
  SKD: [{ value: 'SKD_B', text: '收欠款' }],
}
const find = (start: Start) => useBillSearch(start, start.families, SUB_TYPES)
/**
 * A search may also ask for counts and sums, so the path picks out the list, and the last such
 * call is the current one.
 */
const asked = () =>
  vi
    .mocked(ask)
    .mock.calls.filter(([path]) => path.endsWith('OrderReport.html'))
    .at(-1)![1]
const history = (query: Record<string, string>) => startOfHistory(query, '历史单据', true)
const ofShop = { salesmanID: '1', customerID: '7' }

// In the second case FYD_X is no known sub-type and drops out, and "myreport" narrows the states
// to B. In the last one WLTF is no tab without materials, and with no `current` given the first
// tab, CXD, steps in.
test.each<[string, Start, object]>([
  ['a kind', history({ billType: 'XSD' }), { billType: 'XSD', billStatus: "'A','B','C'", page: 1, size: 20 }],
  [
    'a period, somebody, and what is paid',
    history({
      billType: 'FYD',
      billTypeSelect: 'FYD_A,FYD_X',
      beginDate: '2026-01-01',
      endDate: '2026-01-31',
      salesmanID: '5',
      salesmanName: '林小燕',
      tag: 'handle',
      from: 'myreport',
    }),
    {
      beginDate: '2026-01-01',
      endDate: '2026-01-31',
      handleID: "'5'",
      billStatus: "'B'",
      billTypeSelect: ['FYD_A'],
    },
  ],
  [
    'orders on their way to a shop',
    startOf({ ...ofShop, billType: 'XSY', current: 6, billStatus: ['B'] }, false),
    { billType: 'XSY', customerID: "'7'", billStatus: "'B'", beginDate: '', billNo: '' },
  ],
  [
    'a kind that the company has not',
    startOf({ ...ofShop, billType: 'WLTF' }, false),
    { billType: 'CXD', customerID: "'7'" },
  ],
])('%s is asked for', (_, start, expected) => {
  find(start)
  expect(asked()).toMatchObject(expected)
})

test('a visit has all its bills, but no filters', () => {
  // Without a `salesmanID` this is a visit, whose start names no family: XSD and `current` have no
  // effect, and the first tab opens.
  const start = startOf({ billNo: 'DXD1', current: 1, billType: 'XSD' }, true)
  find(start)
  expect(asked()).toEqual({ billType: 'CXD', billNo: 'DXD1', page: 1, size: 20 })
  expect(start.families).not.toContain(familyOf('DBD'))
})

test('another kind has its own filters, states and sub-types, and keeps the rest', () => {
  const search = find(history({ billType: 'FYD', billTypeSelect: 'FYD_A' }))
  const { customer, salesman, promotionType } = search.filters.criteria
  // A fee hides this filter, so its field stays an empty text and isn't split into two lists.
  expect(asked()).toMatchObject({ promotionType: '' })
  takeRows(customer, [{ value: 7, text: '阿明超市' }])
  search.turnTo(familyOf('FX')!)
  expect(salesman).toMatchObject({ hide: false, placement: 'out' })
  expect(asked()).toMatchObject({
    customerID: "'7'",
    billStatus: "'A','B','C','D','E'",
    billTypeSelect: '',
    promotionTypeNew: [],
    promotionType: [],
  })
  // The fourth and fifth options are D and E, one on either side of the split.
  takeRows(promotionType, promotionType.options!.slice(3, 5))
  search.filters.apply()
  expect(asked()).toMatchObject({ promotionTypeNew: ['D'], promotionType: ['E'] })
  search.filters.reset()
  search.filters.apply()
  expect(asked()).toMatchObject({ billStatus: "'A','B','C','D','E'", promotionType: [] })
})

test('who sees his own bills only is asked for nobody', () => {
  writeStored('power', { isOnlyOneselfBill: 'Y', isSettlementCustomer: 'Y' })
  // The sub-types are still found under SKD, though the server is asked for SKJ.
  const search = find(history({ billType: 'SKD', salesmanID: '5', salesmanName: '林小燕', tag: 'salesman' }))
  expect(search.filters.criteria).toMatchObject({ salesman: { hide: true }, billTypeSelect: { hide: false } })
  expect(asked()).toMatchObject({ billType: 'SKJ', salesmanID: '' })
})

// A number stands for all tabs in their usual order. In the last case the repeated name counts
// once and the unknown one is dropped.
test.each([
  ['["x"]', 3],
  ['', 3],
  ['[{"name":"退换类"},{"name":"车销"},{"name":"退换类"},{"name":"旧"}]', ['退换类', '车销']],
])('the tabs stand as saved in %j', (saved, expected) => {
  const families = ['CXD', 'XSD', 'XST'].map((type) => familyOf(type)!)
  const tabs = inOrder(families, saved)
  expect(Array.isArray(expected) ? tabs.map(({ name }) => name) : tabs.length).toEqual(expected)
})
