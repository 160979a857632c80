/*
 * Mounts the area page with a mocked tree, hands it an earlier choice over the channel and checks
 * what the confirm button answers.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { listAreaTree } from '@/api/customers'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import DomainDetail from './page.vue'

vi.mock('@/api/customers')

const street = { value: '1001', text: '中华街道' }
const tree = [
  { value: '10', text: '思明区', subList: [street] },
  { value: '11', text: '湖里区', subList: [] },
]

// The first row holds the id as the number 10 while the tree has the text '10', so ids must match
// across types. In the second, 99 is in no tree and the answer has no street, though 1001 still
// exists.
test.each([
  ['stays with its street', 10, ['思明区', '中华街道']],
  ['that is gone takes its street with it', '99', ['思明区']],
])('the area held before %s', async (_, value, texts) => {
  vi.mocked(listAreaTree).mockResolvedValue(tree)
  const answer = vi.fn()
  const { opener, page: channel } = makeChannel({ domainInfo: answer })
  const page = new OpenPage({ route: 'pages/common/domainDetail' }, {}, DomainDetail, channel)
  const root = document.createElement('div')
  createApp(DomainDetail).provide(pageKey, page).mount(root)
  opener.emit('selectedDomain', { list: [{ value, text: '从前的片区' }, street] })
  // This name occurs only in the tree, so its appearance shows that the tree has arrived.
  await vi.waitFor(() => expect(root.textContent).toContain('湖里区'))

  const confirm = [...root.querySelectorAll('button')].find((button) => button.textContent === '确定')
  confirm!.click()
  expect(answer.mock.calls[0]![0].data.map(({ text }: { text: string }) => text)).toEqual(texts)
})
