/*
 * Pins down when `getLocationToGaode` shows its indicator, calls back and speaks up, with the
 * position lookup and the settings offer mocked. Feedback is real and is read through
 * `loadingText` and `toastText`. Calls are cleared before each test, but the module's memory of a
 * told refusal lives on through the whole run.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { loadingText, toastText } from '@/platform/feedback'
import { locate } from '@/platform/location'
import { getLocationToGaode } from './location'
import { offerSettings } from './permission'

vi.mock('@/platform/location')
vi.mock('./permission')
vi.useFakeTimers()

const use = vi.fn()
const onFailure = vi.fn()
beforeEach(() => vi.clearAllMocks())

test('the indicator stays until the point has been used', async () => {
  // The conversion to GCJ-02 runs for real. This point lies outside China, where it changes
  // nothing, so the same numbers come out.
  vi.mocked(locate).mockResolvedValue({ lng: 139, lat: 35 })
  let finish = () => {}
  use.mockReturnValue(new Promise<void>((resolve) => (finish = resolve)))
  const located = getLocationToGaode(use, onFailure)
  await vi.waitFor(() => expect(use).toHaveBeenCalledWith({ lng: 139, lat: 35 }))
  expect(loadingText.value).toBe('定位中...')
  finish()
  expect(await located).toEqual({ lng: 139, lat: 35 })
  expect(loadingText.value).toBeUndefined()
  expect(onFailure).not.toHaveBeenCalled()
})

test.each([
  ['a refusal offers the settings and calls nobody', 'NotAllowedError', 1, 0, ''],
  ['any other failure lets the page go on', 'TimeoutError', 0, 1, '获取定位失败，请打开GPS定位服务'],
])('%s', async (_, name, offers, failures, text) => {
  vi.mocked(locate).mockRejectedValue(new DOMException('', name))
  expect(await getLocationToGaode(use, onFailure)).toBeUndefined()
  expect(loadingText.value).toBeUndefined()
  expect(use).not.toHaveBeenCalled()
  expect(offerSettings).toHaveBeenCalledTimes(offers)
  expect(onFailure).toHaveBeenCalledTimes(failures)
  // The toast is set 1000 ms after the failure, so under fake timers the clock has to be moved.
  vi.advanceTimersByTime(1000)
  expect(toastText.value).toBe(text)
})

test('a page that looks by itself says nothing of a refusal that the user knows of', async () => {
  vi.mocked(locate).mockRejectedValue(new DOMException('', 'NotAllowedError'))
  // An asked lookup makes the offer and remembers the refusal; only then does the unasked one keep
  // quiet.
  await getLocationToGaode()
  await getLocationToGaode(use, onFailure, { isUnasked: true })
  expect(offerSettings).toHaveBeenCalledTimes(1)
})
