import { createApp, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { chosenRows, takeRows } from '@/domain/filterCriteria'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import { useFilters } from '@/use/filters'
import FilterCriteriaCard from './FilterCriteriaCard.vue'

test('"清除" in the panel applies at once', async () => {
  const root = document.createElement('div')
  const page = new OpenPage({ route: 'pages/report/cashFlow' }, {}, FilterCriteriaCard, makeChannel().page)
  page.element = root
  const filter = useFilters({
    more: { placement: 'out' },
    state: { prop: 'clearStatus', type: 'radio', selected: 'A', word: '未清欠' },
  })
  createApp(FilterCriteriaCard, { filter }).provide(pageKey, page).mount(root)
  expect([filter.summary, filter.fields]).toEqual(['清欠状态：未清欠', { clearStatus: 'A' }])

  const requests: object[] = []
  filter.onApply(() => requests.push(filter.fields))
  for (const text of ['更多筛选', '清除']) {
    const buttons = [...root.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.includes(text))!.click()
    await new Promise((resolve) => setTimeout(resolve))
  }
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
  takeRows(filter.criteria.isEnabled, [options[0]!])
  await nextTick()
  expect(shown()).toEqual(['状态', false])
})
