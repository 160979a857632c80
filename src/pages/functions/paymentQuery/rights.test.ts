/*
 * Checks that menu rights are asked for again after a failure, and that a refusal is announced
 * only when the rights are known.
 */
import { expect, test, vi } from 'vitest'
import { listMenuRights } from '@/api/menus'
import { toast } from '@/platform/feedback'
import { useMenuRights } from './rights'

vi.mock('@/api/menus')
vi.mock('@/platform/feedback', () => ({ showLoading: () => () => {}, toast: vi.fn() }))

test('a tap waits for the rights, and asks again after a failure before it says no', async () => {
  vi.mocked(listMenuRights)
    .mockRejectedValueOnce(new Error('lost'))
    .mockRejectedValueOnce(new Error('lost'))
    .mockResolvedValue([
      { menuID: '29', isSelected: 'Y' },
      { menuID: 95, isSelected: 'N' },
    ])
  const mayOpen = useMenuRights()
  // Both the request on opening and the one for this tap fail, hence false without a message.
  expect(await mayOpen(29)).toBe(false)
  expect(toast).not.toHaveBeenCalled()
  expect(await mayOpen(29)).toBe(true)
  expect(await mayOpen(95)).toBe(false)
  expect(toast).toHaveBeenCalledWith('无查看权限')
  // The third answer is kept, so the tap on 95 asks nothing.
  expect(listMenuRights).toHaveBeenCalledTimes(3)
})
