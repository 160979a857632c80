/*
 * Runs the storage functions against a fake localStorage and fake timers, so that writes can be
 * counted and delayed ones come when a test says so. What is still unsaved, and whether the user
 * was told of a full device, lives in the storage module and passes from test to test. The
 * pagehide listener that the second test needs is registered by loadStorage in the first, so their
 * order counts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toastText } from './feedback'
import { flushAgain, flushStorage, loadStorage, readStored, removeStored, writeStored } from './storage'

const write = vi.fn<(key: string, text: string) => void>()
/** The browser's storage: the records are its own properties. */
let device: Record<string, string>

beforeEach(() => {
  vi.useFakeTimers()
  write.mockReset().mockImplementation((key, text) => (device[key] = text))
  // The methods sit on the prototype, so spreading the device gives the records alone.
  device = Object.create({
    getItem: (key: string) => device[key] ?? null,
    setItem: write,
    removeItem: (key: string) => delete device[key],
  })
  vi.stubGlobal('localStorage', device)
})
afterEach(() => void vi.useRealTimers())

test('records are read at the start, and each reader has his own copy', async () => {
  Object.assign(device, { draft: '{"lines":[1]}', foreign: 'not ours' })
  await loadStorage()
  readStored<{ lines: number[] }>('draft')!.lines.push(2)
  expect(readStored('draft')).toEqual({ lines: [1] })
  expect(readStored('foreign')).toBeUndefined()
})

test('many changes are one write a moment later, or at once when the page goes', async () => {
  for (const qty of [1, 2, 3]) writeStored('bill', { qty })
  expect(write).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(100)
  expect(write.mock.calls).toEqual([['bill', '{"qty":3}']])

  device.fromOtherTab = '1'
  removeStored('bill', 'fromOtherTab')
  writeStored('other', 'x')
  // The saving is done before flushStorage first waits, so the device can be checked right after
  // the event.
  window.dispatchEvent(new Event('pagehide'))
  expect({ ...device }).toEqual({ other: '"x"' })
})

test('a full device is told once, and when the app comes back; the record stays and is written when there is room', async () => {
  write.mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  writeStored('big', [1])
  await flushStorage()
  expect(toastText.value).toContain('手机存储已满')
  // Emptied so that a second message would show; none comes until flushAgain resets what was told.
  toastText.value = ''
  writeStored('more', [2])
  await flushStorage()
  expect(toastText.value).toBe('')
  expect(readStored('big')).toEqual([1])
  expect(await flushAgain()).toBe(false)
  expect(toastText.value).toContain('手机存储已满')

  write.mockImplementation((key, text) => (device[key] = text))
  expect(await flushAgain()).toBe(true)
  expect({ ...device }).toEqual({ big: '[1]', more: '[2]' })
})
