/*
 * Opens toasts and masks over each other and reads the exported refs to see which one is left.
 */
import { expect, test, vi } from 'vitest'
import { loadingText, showLoading, toast, toastText } from './feedback'

test('a newer toast replaces an older one and stays its whole time', () => {
  vi.useFakeTimers()
  toast('first')
  vi.advanceTimersByTime(1500)
  toast('second')
  // This stops at 3499 ms: the first toast's timer would have fired at 2000, the second's is due
  // at 3500.
  vi.advanceTimersByTime(1999)
  expect(toastText.value).toBe('second')
  vi.advanceTimersByTime(1)
  expect(toastText.value).toBe('')
  vi.useRealTimers()
})

test('the mask stays until the last one who asked for it is done', () => {
  const [first, second] = [showLoading(), showLoading('正在定位')]
  second()
  // Closing twice must not take away the mask that the first one still holds.
  second()
  expect(loadingText.value).toBe('加载中...')
  first()
  expect(loadingText.value).toBeUndefined()
})
