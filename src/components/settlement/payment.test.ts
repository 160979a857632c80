/*
 * Drives usePayment through a first account request that fails and a second that succeeds,
 * watching what check answers in between.
 */
import { expect, test, vi } from 'vitest'
import { listAccounts } from '@/api/settlement'
import { newSettlement, tabChanged } from '@/domain/settlement/payment'
import { usePayment } from './payment'

vi.mock('@/api/settlement')

test('money goes only once there are accounts, which a tap asks for again', async () => {
  vi.mocked(listAccounts)
    .mockRejectedValueOnce(new Error('lost'))
    .mockResolvedValue([{ value: '1001', text: '现金' }])
  const brands = { debtAllList: [], debtList: [], advanceList: [] }
  const payment = usePayment(tabChanged({ ...newSettlement(40), brands }, 'cash'), () => true)

  // Creating the payment already used up the rejected request, so this check starts the one that
  // brings the account.
  expect(payment.check('不等')).toBe('正在读取支付方式，请稍候')
  await vi.waitUntil(() => payment.settlement.value.cashList.length)
  expect(payment.check('不等')).toBeUndefined()
  payment.enter('cashAmt', 30)
  expect(payment.check('不等')).toBe('不等')
})
