import { expect, test, vi } from 'vitest'
import { registerTrial } from '@/api/accounts'
import { fetchPower } from '@/api/enterprise'
import { writeSecret } from '@/platform/secrets'
import { readStored, writeStored } from '@/platform/storage'
import { switchTab } from '@/runtime/navigation'
import { tabBar } from '@/runtime/tabBar'
import { signInForTrial } from './session'

vi.mock('@/api/accounts')
vi.mock('@/api/enterprise')
vi.mock('@/platform/secrets')
vi.mock('@/runtime/navigation')

test('a trial login leaves what belongs to the former user, and opens the home without the settings', async () => {
  vi.useFakeTimers()
  const former = {
    entryInfo: { lines: [1] },
    previousUser: { id: 'former' },
    mallInfo: { enterprisecode: 'M1' },
  }
  for (const [key, value] of Object.entries(former)) writeStored(key, value)
  writeStored('power', { isOpenOrderDelivery: 'Y' })
  const user = { id: 'trial', userName: '体验', accountName: '139', enterpriseCode: '', enterpriseName: '' }
  vi.mocked(registerTrial).mockResolvedValue({
    ...user,
    userTypeCode: '004',
    uuid: 'u',
    mallPassword: 'secret',
  })
  vi.mocked(fetchPower).mockRejectedValue(new Error('no network'))
  tabBar.hidden.add(5)

  const login = signInForTrial('13900000000', '123456')
  await vi.advanceTimersByTimeAsync(1499)
  expect(switchTab).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await login

  for (const [key, value] of Object.entries(former)) expect(readStored(key)).toEqual(value)
  expect(writeSecret).not.toHaveBeenCalled()
  expect(readStored('userInfo')).toEqual({ ...user, userTypeCode: '004', uuid: 'u' })
  expect(readStored('power')).toBeUndefined()
  expect([...tabBar.hidden]).toEqual([6])
  expect(switchTab).toHaveBeenCalledExactlyOnceWith('/pages/index/index')
  vi.useRealTimers()
})
