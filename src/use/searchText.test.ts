/*
 * Types into a field under fake timers and compares all that reached search, with and without live
 * searching.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useSearchText } from './searchText'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  [true, ['水', '']],
  [false, ['']],
])('with isLive %s an emptied field shows everything again', async (isLive, searched) => {
  const search = vi.fn()
  const { text, now } = effectScope().run(() => useSearchText(search, '啤酒', { isLive }))!
  for (const typed of ['水', '']) {
    text.value = typed
    await nextTick()
    vi.advanceTimersByTime(500)
  }
  // With isLive off '水' starts no timer, while '' differs from the first text, '啤酒', and goes at
  // once.
  expect(search.mock.calls.flat()).toEqual(searched)
  // The "×" empties it, and says so itself.
  text.value = '茶'
  // Notes '茶' as searched before the watcher runs, so the change isn't searched twice.
  now()
  await nextTick()
  now('')
  await nextTick()
  expect(search.mock.calls.flat()).toEqual([...searched, '茶', ''])
})
