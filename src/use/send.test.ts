import { beforeEach, expect, test, vi } from 'vitest'
import { navigateBack, pageStack } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { useSend } from './send'

vi.mock('@/runtime/navigation')
vi.mock('@/runtime/page')

const [home, form] = ['home', 'form'] as unknown as ReturnType<typeof usePage>[]
beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(navigateBack).mockClear()
  vi.mocked(usePage).mockReturnValue(form!)
  vi.mocked(pageStack).mockReturnValue([home!, form!])
  return () => vi.useRealTimers()
})

test('a second tap sends nothing, neither on the way nor while the page closes', async () => {
  const { send } = useSend()
  const call = vi.fn(async () => ({}))
  await Promise.all([send(call), send(call)])
  await send(call)
  vi.runAllTimers()
  expect(call).toHaveBeenCalledTimes(1)
  expect(navigateBack).toHaveBeenCalledTimes(1)
})

test('after a failure the form may go again', async () => {
  const { send } = useSend()
  expect(await send(() => Promise.reject(new Error('refused')))).toBe(false)
  expect(await send(async () => ({}))).toBe(true)
})

test('a page that the user has closed himself takes no other with it', async () => {
  const { send } = useSend()
  await send(async () => ({}))
  vi.mocked(pageStack).mockReturnValue([home!])
  vi.runAllTimers()
  expect(navigateBack).not.toHaveBeenCalled()
})
