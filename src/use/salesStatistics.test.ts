/*
 * Checks that maySeeSales stores nothing when the menu request fails, then asks again and keeps
 * the answer, a no included.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { listMenuRights } from '@/api/menus'
import { removeStored } from '@/platform/storage'
import { maySeeSales } from './salesStatistics'

vi.mock('@/api/menus')
beforeEach(() => removeStored('isSaleReport'))

test.each(['Y', 'N'] as const)(
  'a visit that began before the menus were seen asks once: %s',
  async (isSelected) => {
    const right = { menuID: '95', menuURL: '/pages/report/salesReport', parentMenuID: '4', isSelected }
    // One good answer is queued, so the second tap must read storage, where a stored false counts
    // as known.
    vi.mocked(listMenuRights).mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce([right])
    await expect(maySeeSales()).rejects.toThrow()
    for (let taps = 0; taps < 2; taps++) expect(await maySeeSales()).toBe(isSelected === 'Y')
  },
)
