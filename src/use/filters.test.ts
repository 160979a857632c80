/*
 * Drives `useFilters` as a page does: a record that describes the filters goes in, the tests
 * change `criteria`, and `fields`, `summary` and `count` are compared. These three are a snapshot
 * taken at creation and again at `apply`, so a choice or a `reset` shows in them only after the
 * next `apply`. The clock is faked because day ranges and their labels count from today.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { rangeLabel, takeRange, takeRows, type Criterion } from '@/domain/filterCriteria'
import { quotedId } from '@/domain/quotedIds'
import { useFilters } from './filters'

// Months count from 0, so today is 3 January 2025, and seven days back crosses into the old year:
// 2024-12-27.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2025, 0, 3, 23, 30) }))
afterEach(() => void vi.useRealTimers())

const range: Criterion = {
  type: 'date-picker',
  placement: 'out',
  submitName: 'beginDate-endDate',
  submitText: '日期',
}
const shops = [
  { value: 7, text: '阿明超市' },
  { value: 8, text: '福源食杂店' },
]

test('what is chosen counts once it applies', () => {
  const filter = useFilters({
    range: { ...range, defaultDay: '7' },
    people: {
      type: 'select',
      placement: 'out',
      commonName: 'customer',
      submitName: 'customerID',
      selectFormat: quotedId,
    },
    more: { placement: 'out' },
    clearStatus: { type: 'radio' },
    billNo: { type: 'input', submitText: '单号', selected: 'XSD1', hide: true },
  })
  const { criteria } = filter
  // `defaultDay` puts in no dates at the start, a hidden filter sends '' in spite of its
  // `selected`, and `more` adds no field.
  expect(filter.fields).toEqual({ beginDate: '', endDate: '', customerID: '', clearStatus: '', billNo: '' })
  expect(filter.summary).toBe('')

  const applied = vi.fn()
  filter.onApply(applied)
  takeRange(criteria.range, ['2024-12-30', '2025-01-02'])
  takeRows(criteria.people, shops)
  Object.assign(criteria.clearStatus, { selected: '', word: '全部' })
  expect(filter.fields.customerID).toBe('')
  filter.apply()
  expect(applied).toHaveBeenCalledOnce()
  expect(filter.fields).toMatchObject({
    beginDate: '2024-12-30',
    endDate: '2025-01-02',
    customerID: "'7','8'",
    billNo: '',
  })
  expect(filter.summary).toBe('日期：2024-12-30 至 2025-01-02；客户：阿明超市,福源食杂店；清欠状态：全部')
  // Only `clearStatus` counts: the range and the customers have `placement: 'out'`, and `billNo`
  // is hidden.
  expect(filter.count).toBe(1)
  expect(rangeLabel(criteria.range, new Date())).toBe('日期')

  // Empties the customers and the status, but fills the range from `defaultDay`.
  filter.reset()
  filter.apply()
  expect(filter.summary).toBe('日期：2024-12-27 至 2025-01-03')
  expect(rangeLabel(criteria.range, new Date())).toBe('近7天')
})

test('"清除" brings back what the page began with', () => {
  const filter = useFilters({
    people: { type: 'select', submitName: 'customerID', submitText: '客户', list: shops.slice(1) },
    invChangeCount: {
      type: 'single-check',
      selected: '',
      checked: [''],
      defaultValue: 'B',
      options: [{ value: '', text: '全部商品' }],
    },
  })
  expect([filter.fields, filter.summary, filter.count]).toEqual([
    { customerID: '8', invChangeCount: '' },
    '客户：福源食杂店；全部商品',
    2,
  ])
  takeRows(filter.criteria.people, [])
  filter.reset()
  filter.apply()
  // The customer comes from the record's `list` again, while the check goes to its `defaultValue`
  // 'B', not to the '' it began with. 'B' is not counted, so 2 becomes 1.
  expect([filter.fields, filter.count]).toEqual([{ customerID: '8', invChangeCount: 'B' }, 1])
})

test('what is usual filters without a word, "全部" is told', () => {
  const options = [
    { value: 'Y', text: '正常', word: '正常' },
    { value: '', text: '全部', word: '全部' },
  ]
  const filter = useFilters({ isEnabled: { type: 'radio', submitText: '客户状态', usual: 'Y', options } })
  expect([filter.fields, filter.summary, filter.count]).toEqual([{ isEnabled: 'Y' }, '', 0])
  // '' departs from the usual 'Y', so it is told and counted although its field is empty.
  Object.assign(filter.criteria.isEnabled, { selected: '', word: '全部' })
  filter.apply()
  expect([filter.fields, filter.summary, filter.count]).toEqual([{ isEnabled: '' }, '客户状态：全部', 1])
  filter.reset()
  filter.apply()
  expect(filter.fields).toEqual({ isEnabled: 'Y' })
})

test('an id that would end the quoted list is refused, and the choice stays', () => {
  const { criteria } = useFilters({ people: { type: 'select', list: shops, selectFormat: quotedId } })
  expect(() => takeRows(criteria.people, [{ value: "1') or ('1", text: '' }])).toThrow()
  // The entry must not be touched before the format has accepted the rows.
  expect(criteria.people).toMatchObject({ selected: "'7','8'", list: shops })
})

test('chosen categories are told by their group', () => {
  const { criteria } = useFilters({ brandList: { type: 'tree-select' } })
  const parents = [{ value: '801', text: '饮料' }]
  takeRows(criteria.brandList, [
    { value: '802', text: '乳品' },
    { value: '80101', text: '果汁', parents },
    { value: '80102', text: '茶饮料', parents },
  ])
  // 80101 and 80102 share the parent 801 and stand in its brackets; the parent's own value is not
  // sent.
  expect(criteria.brandList).toMatchObject({ selected: '802,80101,80102', word: '乳品,饮料(果汁,茶饮料)' })
})
