/*
 * Plays the answers about balances and about the customer's way of paying against what the user
 * does, in different orders. Each test sets its mocks before begin(), which starts a payment of 40
 * unless told otherwise. The tests then wait for the state that an answer leaves behind and look
 * at the open tab, the amounts and what check() says.
 */
import { expect, test, vi } from 'vitest'
import { fetchSettlementUnit, listAccounts, listBrandBalances, type SettlementUnit } from '@/api/settlement'
import { ServerFailure } from '@/common/request'
import type { BillLine } from '@/domain/bill/line'
import { GENERAL_BRAND } from '@/domain/settlement/payment'
import type { SideLoad } from '@/runtime/stack'
import { useCustomerPayment } from './customerPayment'

vi.mock('@/api/settlement')
/**
 * Mock factories run before the imports and ordinary constants, so the list they share has to be
 * hoisted. Payments add to it, and the last entry belongs to the latest one.
 */
const sideLoads = vi.hoisted(() => [] as SideLoad[])
vi.mock('@/runtime/page', () => ({ usePage: () => ({ sideLoads }) }))

const brand = { financialBrandID: GENERAL_BRAND, financialBrandName: '综合', totalAmt: 40 }
function begin(amount = 40) {
  vi.mocked(listAccounts).mockResolvedValue([{ value: '1001', text: '现金' }])
  const payment = useCustomerPayment('7', () => false)
  payment.start({ amount, isReceivable: true, lines: [{ itemID: '1' } as BillLine] })
  return payment
}
const check = (payment: ReturnType<typeof begin>) => payment.check('不等')

test('while nobody has said how the customer pays, no amount becomes his debt', async () => {
  vi.mocked(listBrandBalances).mockResolvedValue([brand])
  vi.mocked(fetchSettlementUnit).mockRejectedValue(new Error('Lost'))
  const payment = begin()
  expect(check(payment)).toBe('正在读取客户余额，请稍候')
  await vi.waitUntil(() => payment.hasFailed.value)
  // With nothing to pay, the missing answer doesn't matter.
  expect(check(begin(0))).toBeUndefined()

  vi.mocked(fetchSettlementUnit).mockResolvedValue({ isMonthCheck: 'N' })
  // This check also starts another reading: nothing else is called before the tab turns to cash.
  expect(check(payment)).toBe('请选择挂账或现款')
  await vi.waitUntil(() => payment.settlement.value.tab === 'cash')
  expect(check(payment)).toBeUndefined()
})

test.each([
  ['chosen by the user meanwhile', () => Promise.resolve<SettlementUnit>({ isMonthCheck: 'N' }), true],
  [
    'that the server refuses to tell',
    () => Promise.reject(new ServerFailure({ code: 1, data: null })),
    false,
  ],
])('a way of paying %s stands', async (_, answer, isChosen) => {
  vi.mocked(listBrandBalances).mockResolvedValue([brand])
  // The answers are made by functions, so the rejected promise doesn't exist until the payment
  // asks for it and can handle it.
  vi.mocked(fetchSettlementUnit).mockImplementation(answer)
  const payment = begin()
  if (isChosen) payment.toTab('credit')
  // A refusal fills the unit as well, so this wait ends in both cases.
  await vi.waitUntil(() => payment.unit.value)
  expect(payment.settlement.value.tab).toBe('credit')
  expect(check(payment)).toBeUndefined()
})

test.each([
  ['is paid at once after all', undefined, 'cash'],
  ['is what the user has said', 'credit', 'credit'],
] as const)('a bill that the server first refused to tell about %s', async (_, chosen, tab) => {
  // In the first round the balances are lost and the unit is refused; the reload gets both. The
  // refusal must not fix the tab for good, but a choice of the user must.
  vi.mocked(listBrandBalances).mockRejectedValueOnce(new Error('Lost')).mockResolvedValue([brand])
  vi.mocked(fetchSettlementUnit)
    .mockRejectedValueOnce(new ServerFailure({ code: 1, data: null }))
    .mockResolvedValue({ isMonthCheck: 'N', settlementCustomerName: '甲' })
  const payment = begin()
  await vi.waitUntil(() => payment.hasFailed.value)
  if (chosen) payment.toTab(chosen)
  await sideLoads.at(-1)!.reload()
  expect(payment.payer.value).toBe('甲')
  expect(payment.settlement.value.tab).toBe(tab)
})

test.each([
  [
    'the server',
    async (payment: ReturnType<typeof begin>) => {
      payment.check('不等')
      await vi.waitUntil(() => payment.unit.value)
    },
  ],
  ['the user', async (payment: ReturnType<typeof begin>) => payment.toTab('credit')],
])('shares of the brands stay when %s says that the open tab is right', async (_, say) => {
  vi.mocked(listBrandBalances).mockResolvedValue([brand, { ...brand, financialBrandID: '2' }])
  vi.mocked(fetchSettlementUnit)
    .mockRejectedValueOnce(new Error('Lost'))
    .mockResolvedValue({ isMonthCheck: 'Y' })
  const payment = begin()
  await vi.waitUntil(() => payment.hasFailed.value)
  const { settlement, change } = payment
  // Two brands with 20 each make up the 40 of the bill. Filling the tab afresh would overwrite
  // this division.
  const debtAllList = settlement.value.brands!.debtAllList.map((row) => ({ ...row, arrearAmt: 20 }))
  change({ ...settlement.value, brands: { ...settlement.value.brands!, debtAllList } })
  await say(payment)
  expect(settlement.value.brands!.debtAllList).toEqual(debtAllList)
})

test('balances that come late keep what was typed', async () => {
  let answer = (_: (typeof brand)[]) => {}
  // The promise runs its function at once, so answer is already the real resolver when the payment
  // begins.
  vi.mocked(listBrandBalances).mockReturnValue(new Promise((resolve) => (answer = resolve)))
  vi.mocked(fetchSettlementUnit).mockResolvedValue({ isMonthCheck: 'N' })
  const payment = begin()
  // Accounts and unit are there while the balances are still open, so the typing below comes
  // before them.
  await vi.waitUntil(() => payment.settlement.value.cashList.length && payment.unit.value)
  payment.enter('cashAmt', 20)
  payment.enter('debtAmt', 20)
  answer([brand])
  await vi.waitUntil(() => payment.settlement.value.brands!.debtList.length)
  // 20 in cash and 20 as debt still cover the 40 after the brands have come.
  expect(payment.settlement.value).toMatchObject({ cashAmt: 20, debtAmt: 20 })
  expect(check(payment)).toBeUndefined()
})
