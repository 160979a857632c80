/*
 * Checks that a new password replaces the remembered one only when that belongs to the signed-in
 * user, who is read from real storage while the secrets are mocked.
 */
import { expect, test, vi } from 'vitest'
import { readSecret, writeSecret } from '@/platform/secrets'
import { writeStored } from '@/platform/storage'
import { rememberNewPassword } from './remembered'

vi.mock('@/platform/secrets')

const REMEMBERED = { userName: 'boss', password: 'old', isLogin: true }

test.each([
  ['his own is replaced', REMEMBERED, { ...REMEMBERED, password: 'new' }],
  [
    'his own in capitals, too',
    { ...REMEMBERED, userName: 'Boss' },
    { ...REMEMBERED, userName: 'Boss', password: 'new' },
  ],
  [
    'that of his phone number, too',
    { ...REMEMBERED, userName: '139' },
    { ...REMEMBERED, userName: '139', password: 'new' },
  ],
  ["another user's stays", { ...REMEMBERED, userName: 'sales' }, undefined],
  ['none is begun after a login by code', { isLogin: false }, undefined],
])('of the remembered passwords, %s', async (_, remembered, written) => {
  writeStored('userInfo', { userName: '陈建国', accountName: 'boss', phone: '139' })
  // Without this, lastCall could still hold what an earlier case wrote.
  vi.mocked(writeSecret).mockReset()
  vi.mocked(readSecret).mockResolvedValue(remembered)
  await rememberNewPassword('new')
  // If nothing was written, lastCall is undefined, which is what undefined in the table stands
  // for.
  expect(vi.mocked(writeSecret).mock.lastCall?.[1]).toEqual(written)
})
