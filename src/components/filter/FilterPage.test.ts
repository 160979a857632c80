/*
 * Plays the opener of `FilterPage`: it mounts the page with a channel, sends choices, presses 确定
 * and checks the data that comes back. `answerOf` does this round for each test, with a new page
 * every time. The `event` name decides the shape of the answer: `itemScreen` gets a `submitName`
 * and ids, `saleScreen` the words for a summary.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import { asRecords } from './filterFields'
import FilterPage, { type FilterField } from './FilterPage.vue'

const choices = [
  { value: 'A', text: '盘亏' },
  { value: 'B', text: '盘盈' },
]
const shop = { value: '7', text: '福源食杂店' }
/**
 * The choosers answer undefined because no test opens one; chosen records come in through `given`.
 */
const fields: FilterField[] = [
  { name: 'range', label: '日期', kind: 'range' },
  { name: 'customerID', label: '客户名称', choose: async () => undefined },
  { name: 'billType', label: '单据类型', word: '单据状态', kind: { several: choices }, usual: () => ['B'] },
  { name: 'label', label: '标签', kind: { sheet: choices, isMultiple: true } },
  { name: 'state', label: '状态', kind: choices },
  { name: 'warehouseID', label: '仓库', choose: async () => undefined, answer: asRecords },
]

/** What the page answers to the choices of its opener. */
function answerOf(event: 'saleScreen' | 'itemScreen', given: object, order?: string[]) {
  const answer = vi.fn()
  const { opener, page: channel } = makeChannel({ [event]: answer })
  const page = new OpenPage({ route: 'pages/report/salesScreen' }, {}, FilterPage, channel)
  const root = document.createElement('div')
  createApp(FilterPage, { fields, event, order }).provide(pageKey, page).mount(root)
  opener.emit('defaultParams', given)
  ;[...root.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === '确定')!.click()
  // Without an answer there is no first call, and the test stops here with an error.
  return answer.mock.calls[0]![0].data
}

test('a report gets what was chosen, with the words for its summary', () => {
  // The empty `billType` gives way to its `usual`, so `['B']` is expected back.
  const given = { beginDate: '2026-01-01', endDate: '2026-01-31', customerID: [shop], billType: '' }
  expect(answerOf('saleScreen', given)).toMatchObject({
    range: { submitText: '日期', selected: ['2026-01-01', '2026-01-31'] },
    customerID: { submitText: '客户名称', selected: '福源食杂店', list: [shop] },
    billType: { submitText: '单据状态', selected: ['B'], list: choices },
  })
})

test('a file of records gets ids and values, and nothing for its first opening', () => {
  // The names follow the order of the ids given, B before A, not that of `choices`; the open start
  // of the range stays empty.
  expect(answerOf('itemScreen', { label: ['B', 'A'], state: 'B', range: ['', '2026-01-31'] })).toMatchObject({
    range: { submitName: 'range', selected: ['', '2026-01-31'] },
    label: { submitName: 'label', selected: '盘盈,盘亏', list: choices, check: ['B', 'A'] },
    state: { submitName: 'state', selected: 'B' },
  })
  // With nothing given, a single choice falls to its first one, A, and a multiple one stays empty.
  expect(answerOf('itemScreen', {})).toMatchObject({ label: { check: [] }, state: { selected: 'A' } })
})

test('the order of the answer leaves no field out', () => {
  const answer = answerOf('saleScreen', {}, ['state', 'billType'])
  // Keys keep the order of insertion: the two named fields first, the rest as in `fields`.
  expect(Object.keys(answer)).toEqual(['state', 'billType', 'range', 'customerID', 'label', 'warehouseID'])
})

test('a page that answers with records takes its answer back', () => {
  const { warehouseID, state } = answerOf('saleScreen', { warehouseID: [shop], state: 'B' })
  expect(warehouseID.selected).toEqual([shop])
  // Former answers go back under `formData`, plain choices beside it.
  const given = { formData: { warehouseID, state }, range: ['2026-01-01', ''] }
  expect(answerOf('saleScreen', given)).toMatchObject({
    ...{ warehouseID, state },
    range: { selected: ['2026-01-01', ''] },
  })
})
