import { beforeEach, expect, test, vi } from 'vitest'
import { NotSent } from '@/common/request'
import { confirm } from '@/runtime/modal'
import { useSubmit } from './submit'

vi.mock('@/runtime/modal')
vi.mock('@/runtime/page', () => ({ onBackPress: vi.fn() }))
const uploadAll = vi.hoisted(() => vi.fn())
vi.mock('./upload', () => ({ useUploads: () => ({ uploadAll }) }))

const page = { check: vi.fn(), describe: () => '幸福里 ￥12', send: vi.fn(), saved: vi.fn(), leave: vi.fn() }

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(confirm).mockResolvedValue(true)
  page.send.mockResolvedValue({ code: 0, data: { ZHD: '1' } })
})

test('a bill is sent once, however often the button is tapped', async () => {
  const { submit, state } = useSubmit(page)
  await Promise.all([submit(), submit()])
  await submit()
  expect(page.send).toHaveBeenCalledTimes(1)
  expect(page.saved).toHaveBeenCalledBefore(page.leave)
  expect(state.value).toBe('saved')
})

test.each([
  ['a refusal', () => page.send.mockResolvedValue({ code: 'B1', data: null }), 'editing'],
  ['no network', () => page.send.mockRejectedValue(new NotSent()), 'editing'],
  ['a lost answer', () => page.send.mockRejectedValue(new Error('timeout')), 'lost'],
])('after %s the bill stays and can be sent again', async (_, fail, expected) => {
  fail()
  const { submit, state } = useSubmit(page)
  await submit()
  expect(state.value).toBe(expected)
  expect(page.saved).not.toHaveBeenCalled()

  page.send.mockResolvedValue({ code: 0, data: {} })
  vi.mocked(confirm).mockClear()
  await submit()
  const [{ text }] = vi.mocked(confirm).mock.calls[0]!
  expect(text.includes('幸福里 ￥12')).toBe(expected === 'lost')
  expect(state.value).toBe('saved')
})

test('a failed upload sends nothing, and the next attempt sends what is chosen then', async () => {
  const { submit, state, photos } = useSubmit(page)
  photos.value = [{}, {}] as typeof photos.value
  uploadAll.mockRejectedValueOnce(new Error())
  await submit()
  expect([state.value, page.send.mock.calls.length]).toEqual(['editing', 0])

  photos.value = photos.value.slice(1)
  uploadAll.mockImplementation(async (files: object[]) => files.map(() => 'url'))
  await submit()
  expect(page.send).toHaveBeenCalledWith(['url'])
})
