/*
 * Drives the payment of the older bills through loading, typing and the check before submitting.
 * The API and session modules are mocked, so each test decides which answers arrive, are lost or
 * are refused. The first test goes through the customer's terms, the second hands its terms in
 * directly.
 */
import { expect, test, vi } from 'vitest'
import { fetchPayMethod } from '@/api/salesOrders'
import { fetchPayBalance } from '@/api/settlement'
import { ServerFailure } from '@/common/request'
import { getPower } from '@/store/session'
import { useClassicPayment, usePartPayment } from './classicPayment'

vi.mock('@/api/salesOrders')
vi.mock('@/api/settlement')
vi.mock('@/store/session')

test('a settlement begins as the customer usually pays; only a refusal means cash', async () => {
  const balance = { customerArrearAmt: 0, customerPrePayAmt: 0, balanceDetailList: [] }
  vi.mocked(fetchPayBalance).mockResolvedValue(balance)
  vi.mocked(getPower).mockResolvedValue({ code: 0, data: { enterpriseVersion: 102 } })
  const begin = async () => {
    // One line is enough to make the server be asked for the payment method; without goods it
    // isn't asked.
    const payment = useClassicPayment({ customerID: '7', saleList: [{}] })
    payment.begin(80)
    await vi.waitUntil(() => !payment.rights.isLoading)
    return payment
  }
  // The lost answer fails the whole load, so check() reads again and gets D, which puts all 80 on
  // the debt.
  vi.mocked(fetchPayMethod).mockRejectedValueOnce(new Error('Lost')).mockResolvedValueOnce('D')
  const payment = await begin()
  expect(payment.check()).toBe('余额读取失败，正在重新读取')
  await vi.waitUntil(() => payment.isReady.value)
  expect(payment.settlement.value.parts).toMatchObject({ arrearAmt: 80, payAmt: 0 })

  vi.mocked(fetchPayMethod).mockRejectedValueOnce(new ServerFailure({ code: 1, data: null }))
  expect((await begin()).settlement.value.parts).toMatchObject({ arrearAmt: 0, payAmt: 80 })
})

test('an amount that was taken otherwise than it was typed is seen before it goes', async () => {
  vi.useFakeTimers()
  const balance = { customerArrearAmt: 0, customerPrePayAmt: 50, balanceDetailList: [] }
  const payment = usePartPayment(async () => ({ balance, rights: {} }))
  payment.begin(80)
  await vi.waitUntil(() => payment.isReady.value)

  payment.enterPart('prePayAmt', 40)
  expect(payment.check()).toBeUndefined()
  // The advance ends before, and the rest is paid with money.
  payment.enterPart('prePayAmt', 60)
  // The advance holds 50, so 60 becomes 50 and 80 - 50 = 30 is left for money.
  expect(payment.settlement.value.parts).toMatchObject({ prePayAmt: 50, payAmt: 30 })
  expect(payment.check()).toBe('金额有变化，请核对后再提交')
  // The wait must exceed 1000 ms; at exactly 1000 the message would still be returned.
  vi.advanceTimersByTime(1001)
  expect(payment.check()).toBeUndefined()
  vi.useRealTimers()
})
