/*
 * Mounts the sheet with chosen brands and confirms it early, to check that no choice gets lost.
 * The popup is mocked so that no animation has to end first.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { listUnitBrands } from '@/api/collections'
import BrandSheet from './BrandSheet.vue'

vi.mock('@/api/collections')
type Popup = { show: boolean; onClosed(): void }
vi.mock('@/components/AppPopup.vue', () => ({
  default({ show, onClosed }: Popup, { slots }: { slots: { default(): unknown } }) {
    // Reports the closing during the very render in which `show` has become false.
    if (!show) onClosed()
    return slots.default()
  },
}))

test('a brand stays chosen when the sheet is confirmed before its page has come', async () => {
  const brand = (id: number) => ({ financialBrandID: `${id}`, financialBrandName: `品牌${id}` })
  // The page holds the brands 0 to 19: brand 3 is on it, brand 25 isn't.
  const firstPage = Array.from({ length: 20 }, (_, at) => brand(at))
  vi.mocked(listUnitBrands).mockResolvedValue(firstPage)
  const onAnswer = vi.fn()
  const root = document.createElement('div')
  const chosen = [brand(25), brand(3)]
  createApp(BrandSheet, { unitID: '1', chosen, balance: 'arrearAmt', onAnswer }).mount(root)
  await new Promise((resolve) => setTimeout(resolve))
  const confirm = [...root.querySelectorAll('button')].find(({ textContent }) => textContent === '确定')!
  confirm.click()
  // The order differs from `chosen`: brand 3 now stands before brand 25.
  await vi.waitFor(() => expect(onAnswer).toHaveBeenCalledWith([brand(3), brand(25)]))
})
