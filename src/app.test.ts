/*
 * Runs the real `launch` and storage against a mocked app life, to check when a return to the app
 * restarts it. One test goes through three returns in turn: with full storage, without a network,
 * and with neither hindrance.
 */
import { expect, test, vi } from 'vitest'
import { launch } from './app'
import { restartApp } from './platform/appLife'
import { flushStorage, writeStored } from './platform/storage'

/**
 * Hoisted because `vi.mock` runs before the imports, and its factory needs this list.
 */
const life = vi.hoisted(() => ({ shown: [] as (() => unknown)[] }))
vi.mock('./platform/appLife', () => ({
  restartApp: vi.fn(),
  onAppHide: () => {},
  onAppShow: (listener: () => unknown) => life.shown.push(listener),
}))

test('after an hour the app starts anew, but not while the device has no room for a bill, nor without a network', async () => {
  launch()
  async function comeBack() {
    // 3,700,000 ms is 100 seconds more than the hour.
    writeStored('hideTime', { time: new Date(Date.now() - 3_700_000).toISOString() })
    for (const listener of life.shown) await listener()
  }
  const isFull = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  writeStored('entryInfo', { customerID: '7' })
  expect(await flushStorage()).toBe(false)
  await comeBack()
  expect(restartApp).not.toHaveBeenCalled()
  isFull.mockRestore()
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  await comeBack()
  expect(restartApp).not.toHaveBeenCalled()
  isOnline.mockRestore()
  await comeBack()
  expect(restartApp).toHaveBeenCalledOnce()
})
