import { createApp } from 'vue'
import { expect, test } from 'vitest'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import FilterCriteriaCard from './FilterCriteriaCard.vue'

test('a page is told the summary, the request and the criteria before each start and submit', async () => {
  const events: [string, unknown][] = []
  const names = ['update:query', 'update:params', 'update:data', 'init', 'submit', 'reset']
  const root = document.createElement('div')
  const page = new OpenPage({ route: 'pages/report/cashFlow' }, {}, FilterCriteriaCard, makeChannel().page)
  page.element = root
  const data = {
    more: { placement: 'out' },
    state: { prop: 'clearStatus', type: 'radio', selected: 'A', word: '未清欠' },
  }
  const listeners = names.map((name) => [
    `on${name[0]!.toUpperCase()}${name.slice(1)}`,
    (value: unknown) => events.push([name, value]),
  ])
  createApp(FilterCriteriaCard, { data, params: { size: 20 }, ...Object.fromEntries(listeners) })
    .provide(pageKey, page)
    .mount(root)

  expect(events).toEqual([
    ['update:query', '清欠状态：未清欠'],
    ['update:params', { size: 20, clearStatus: 'A' }],
    ['update:data', expect.objectContaining({ state: expect.objectContaining({ selected: 'A' }) })],
    ['init', expect.objectContaining({ clearStatus: expect.anything() })],
  ])
  events.length = 0
  const tap = async (text: string) => {
    const buttons = [...root.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.includes(text))!.click()
    await new Promise((resolve) => setTimeout(resolve))
  }
  await tap('更多筛选')
  await tap('清除')
  expect(events.map(([name]) => name)).toEqual(['reset', ...names.slice(0, 3), 'submit'])
  expect(events[2]).toEqual(['update:params', { size: 20, clearStatus: '' }])
})
