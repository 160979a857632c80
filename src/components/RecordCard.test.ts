import { createApp, h } from 'vue'
import { expect, test, vi } from 'vitest'
import { makeChannel } from '@/runtime/channel'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { pageKey } from '@/runtime/page'
import { OpenPage, stack } from '@/runtime/stack'
import { useLoaded } from '@/use/loaded'
import RecordCard from './RecordCard.vue'

vi.mock('@/runtime/modal')
vi.mock('@/runtime/overlay')

test('who opens the form at once after an operation comes back to the record as it is now, and can go on', async () => {
  vi.useFakeTimers()
  vi.mocked(openOverlay).mockResolvedValue('作废')
  vi.mocked(confirm).mockImplementation(async ({ run }) => void (await run!()) as undefined)
  const open = (route: string) => new OpenPage({ route }, {}, RecordCard, makeChannel().page)
  const page = open('card')
  stack.push(open('list'), page)

  let state = '正常'
  const record = useLoaded<string | undefined>(async () => state, undefined)
  const run = vi.fn(async () => void (state = '作废'))
  const operations = [{ word: '作废', title: '提示', ask: '你确定要作废该账号么？', run }]
  const root = document.createElement('div')
  createApp(() => h(RecordCard<string>, { record, operations, rows: [['状态', record.value]] }))
    .provide(pageKey, page)
    .mount(root)
  await vi.advanceTimersByTimeAsync(0)
  const operate = async () => {
    const button = [...root.querySelectorAll('button')].find((each) => each.textContent?.includes('操作'))!
    button.click()
    await vi.advanceTimersByTimeAsync(0)
  }

  await operate()
  expect(root.textContent).toContain('状态作废')
  stack.push(open('form'))
  await vi.advanceTimersByTimeAsync(1500)
  stack.pop()
  await operate()
  expect(run).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1500)
  expect(stack.map(({ route }) => route)).toEqual(['list'])
  vi.useRealTimers()
})
