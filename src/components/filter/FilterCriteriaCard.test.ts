/*
 * Mounts the filter bar, and once the period tabs beside it, on detached elements and compares
 * what they show with the state that `useFilters` holds. Each test provides an `OpenPage` under
 * `pageKey` and hands the component a ready filter. Changes then come from clicks, from rows taken
 * in code or from a fake clock.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import type { DateRange } from '@/domain/dates'
import { chosenRows, takeRows } from '@/domain/filterCriteria'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import { useFilters } from '@/use/filters'
import { period } from './criteria'
import FilterCriteriaCard from './FilterCriteriaCard.vue'
import PeriodTabs from './PeriodTabs.vue'

test('"清除" in the panel applies at once', async () => {
  const root = document.createElement('div')
  const page = new OpenPage({ route: 'pages/report/cashFlow' }, {}, FilterCriteriaCard, makeChannel().page)
  page.element = root
  // The record's key is `state`, but the value goes out under `prop`, as `clearStatus`.
  const filter = useFilters({
    more: { placement: 'out' },
    state: { prop: 'clearStatus', type: 'radio', selected: 'A', word: '未清欠' },
  })
  createApp(FilterCriteriaCard, { filter }).provide(pageKey, page).mount(root)
  expect([filter.summary, filter.fields]).toEqual(['清欠状态：未清欠', { clearStatus: 'A' }])

  const requests: object[] = []
  filter.onApply(() => requests.push(filter.fields))
  for (const text of ['更多筛选', '清除']) {
    // Looked up anew in each round: the first click may bring buttons that weren't there before.
    const buttons = [...root.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.includes(text))!.click()
    // A timer runs after the pending promise callbacks, so Vue has rendered by then.
    await new Promise((resolve) => setTimeout(resolve))
  }
  // Comparing the whole list also shows that the two clicks applied the filter just once.
  expect(requests).toEqual([{ clearStatus: '' }])
})

test('the bar names the status that is in force, and its label for all of them', async () => {
  const root = document.createElement('div')
  const page = new OpenPage({ route: 'pages/define/userList' }, {}, FilterCriteriaCard, makeChannel().page)
  page.element = root
  const options = [
    { value: '', text: '全部' },
    { value: 'Y', text: '正常' },
  ]
  const filter = useFilters({
    isEnabled: { type: 'radio', submitText: '状态', placement: 'out', selected: 'Y', options },
  })
  createApp(FilterCriteriaCard, { filter }).provide(pageKey, page).mount(root)
  const shown = () => [root.textContent, !!root.querySelector('.active')]
  expect(shown()).toEqual(['正常', true])
  expect(chosenRows(filter.criteria.isEnabled)).toEqual([options[1]])
  // The row with the empty value stands for no restriction, so the bar falls back from 正常 to
  // `submitText` and loses its active mark.
  takeRows(filter.criteria.isEnabled, [options[0]!])
  await nextTick()
  expect(shown()).toEqual(['状态', false])
})

test('after midnight the day that was today is yesterday, and "今天" asks for the new one', async () => {
  // Months count from 0, so this is 23:59 on 20 May; the clock must be faked before `period()`
  // reads today from it.
  vi.useFakeTimers({ now: new Date(2026, 4, 20, 23, 59) })
  const page = new OpenPage({ route: 'pages/finance/paymentSettlement' }, {}, PeriodTabs, makeChannel().page)
  const range = ref<DateRange>(['2026-05-20', '2026-05-20'])
  const filter = useFilters({ date: period() })
  const Lists = () => [
    h(FilterCriteriaCard, { filter }),
    h(PeriodTabs, { modelValue: range.value, 'onUpdate:modelValue': (next) => (range.value = next) }),
  ]
  const root = document.createElement('div')
  const app = createApp(Lists).provide(pageKey, page)
  app.mount(root)
  const named = () =>
    [...root.querySelectorAll('.active, [aria-pressed=true]')].map((each) => each.textContent)
  expect(named()).toEqual(['今天', '今天'])
  // Two minutes take the clock to 00:01 on 21 May, while the range stays at the 20th.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(named()).toEqual(['昨天', '昨天'])
  root.querySelector<HTMLElement>('[aria-pressed]')!.click()
  expect(range.value).toEqual(['2026-05-21', '2026-05-21'])
  app.unmount()
  vi.useRealTimers()
})
