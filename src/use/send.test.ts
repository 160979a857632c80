/*
 * Drives useSend with a mocked page and fake timers: locked from the tap, closing or leaving after
 * the pause, ready again after a failure.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useLock, usePage } from '@/runtime/page'
import { useSend } from './send'

vi.mock('@/runtime/page')

const close = vi.fn()
beforeEach(() => {
  vi.useFakeTimers()
  close.mockClear()
  vi.mocked(usePage).mockReturnValue({ close } as unknown as ReturnType<typeof usePage>)
  return () => vi.useRealTimers()
})

test('a second tap sends nothing, neither on the way nor while the page closes', async () => {
  const { send } = useSend()
  const call = vi.fn(async () => ({}))
  // The first send leaves 'ready' before its first await, so the second is turned away in the same
  // tick; the third, below, meets 'leaving'.
  await Promise.all([send(call), send(call)])
  await send(call)
  vi.runAllTimers()
  expect(call).toHaveBeenCalledTimes(1)
  expect(close).toHaveBeenCalledExactlyOnceWith(1)
})

test('what was sent stays locked while the code of the next page is on its way', async () => {
  // Never settles, so the state can't get from 'leaving' to 'left' even after the timer has fired.
  const leave = vi.fn(() => new Promise(() => {}))
  const { send, isBusy } = useSend({ pause: 0, leave })
  await send(async () => ({}))
  vi.runAllTimers()
  expect(leave).toHaveBeenCalledOnce()
  expect([isBusy.value, await send(async () => ({}))]).toEqual([true, false])
  expect(close).not.toHaveBeenCalled()
  const [isPageLocked] = vi.mocked(useLock).mock.lastCall!
  expect(isPageLocked()).toBe(true)
})

test('what is done after a good answer can fail: the page still closes, and nothing goes again', async () => {
  const { send } = useSend({ done: () => Promise.reject(new Error('no room')) })
  await send(async () => ({}))
  // The state was already 'leaving' when done failed, and only 'sending' goes back to 'ready'.
  expect(await send(async () => ({}))).toBe(false)
  vi.runAllTimers()
  expect(close).toHaveBeenCalledOnce()
})

test('after a failure the form may go again', async () => {
  const { send } = useSend()
  expect(await send(() => Promise.reject(new Error('refused')))).toBe(false)
  expect(await send(async () => ({}))).toBe(true)
})
