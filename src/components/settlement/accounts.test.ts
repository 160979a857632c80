/*
 * Follows useAccounts from an empty first answer through the retry that check() starts, then
 * through a split whose renewal finds nothing.
 */
import { expect, test, vi } from 'vitest'
import { listOwnAccounts } from '@/api/settlement'
import { useAccounts } from './accounts'
import { splitAmount } from './splitAmount'

vi.mock('@/api/settlement')
vi.mock('./splitAmount')

test('money waits for its accounts, and an empty answer is asked for again', async () => {
  const cash = { value: '1001', text: '现金' }
  vi.mocked(listOwnAccounts).mockResolvedValueOnce([]).mockResolvedValueOnce([cash])
  const accounts = useAccounts()
  expect(accounts.check()).toMatch('正在读取支付方式')
  await vi.waitFor(() => expect(accounts.isFailed.value).toBe(true))
  expect(accounts.check()).toMatch('正在重新读取')
  await vi.waitFor(() => expect(accounts.check()).toBeUndefined())
  expect(accounts.rows.value).toMatchObject([cash])

  // "还原默认" in the split asks for them, too.
  vi.mocked(listOwnAccounts).mockResolvedValueOnce([])
  // Stands in for the user's dialog: it renews, then gives 0 to every row. The empty answer makes
  // renew fall back on the rows already offered, so cash remains.
  vi.mocked(splitAmount).mockImplementationOnce(async ({ renew }) => (await renew!()).map(() => 0))
  await accounts.split()
  expect(accounts.rows.value).toMatchObject([cash])
})
