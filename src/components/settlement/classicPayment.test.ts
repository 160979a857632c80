import { expect, test, vi } from 'vitest'
import { usePartPayment } from './classicPayment'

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
  expect(payment.settlement.value.parts).toMatchObject({ prePayAmt: 50, payAmt: 30 })
  expect(payment.check()).toBe('金额有变化，请核对后再提交')
  vi.advanceTimersByTime(1001)
  expect(payment.check()).toBeUndefined()
  vi.useRealTimers()
})
