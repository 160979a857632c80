/*
 * Mounts the rows of a report and of a debt in elements outside the page and reads the text they
 * draw. Taps and typing are real DOM events, while openBill is mocked, so a tap is recorded and
 * opens nothing.
 */
import { createApp, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import type { Figure } from '@/domain/bill/units'
import { openBill } from '@/use/openBill'
import DebtBill from './DebtBill.vue'
import ReportBill from './ReportBill.vue'

vi.mock('@/use/openBill')

const draw = (render: () => unknown) => {
  const root = document.createElement('div')
  createApp({ render }).mount(root)
  return root
}
/**
 * The dot in a pattern such as /红冲.*王店长/ doesn't match a line break, so white space is flattened
 * first.
 */
const text = (root: HTMLElement) => root.textContent.replace(/\s+/g, ' ')

test('a purchase names its buyer and keeps its cost to itself', () => {
  // The number CGD1 contains neither 90 nor 80, so the check below can only trip over the amounts.
  const bill = { billNo: 'CGD1', billType: 'CGD', billStatus: 'C', totalAmt: 90, payAmt: 80 }
  const people = { salesmanName: '林小燕', recordedUserName: '王店长' }
  const row = draw(() => h(ReportBill, { bill: { ...bill, ...people }, kind: 'purchase', hidesCost: true }))
  expect(text(row)).toMatch(/红冲.*王店长/)
  expect(text(row)).not.toMatch(/林小燕|90|80/)
})

// The same letter differs by type: C strikes a sale but not a fee, which needs D, and an order
// isn't struck by C.
test.each([
  ['FYD', 'C', false],
  ['FYD', 'D', true],
  ['XSY', 'C', false],
  ['XSD', 'C', true],
])('%s in status %s is struck: %s', (billType, billStatus, isStruck) => {
  const row = draw(() => h(ReportBill, { bill: { billNo: '1', billType, billStatus } }))
  expect(text(row).includes('红冲')).toBe(isStruck)
})

test('a payment of the day names its accounts, and opens its bill with the rights of old bills', () => {
  const bill = { billNo: 'SKD1', billType: 'SKD', payType: 'A', payAmt: 588, collectionInfo: '微信￥588' }
  const row = draw(() => h(ReportBill, { bill, menuID: '29', from: 'daily' }))
  expect(text(row)).toMatch(/微信￥588/)
  expect(text(row)).not.toMatch(/实收/)
  row.querySelector('button')!.click()
  // Only 'history' counts as the list of old bills, so 'daily' arrives as preName with isHistory
  // false.
  expect(openBill).toHaveBeenCalledWith(
    bill,
    expect.objectContaining({ menuID: '29', preName: 'daily', isHistory: false }),
  )
})

// Further decimals are cut off, not rounded: 5.129 gives 5.12, and -5.129 goes towards zero to
// -5.12, where rounding down would give -5.13. A negative amount needs a keyboard with a minus
// sign, hence inputmode text.
test.each([
  { unCheckAmt: 30, typed: '5.129', settled: 5.12, inputmode: 'decimal' },
  { unCheckAmt: -30, typed: '-5.129', settled: -5.12, inputmode: 'text' },
])('of $unCheckAmt to settle, $typed is $settled', ({ unCheckAmt, typed, settled, inputmode }) => {
  const amount = ref<Figure>(10)
  // The amount is read inside the render function, so what the field emits is drawn again.
  const row = draw(() =>
    h(DebtBill, {
      bill: { soureBillNo: 'XSD1', unCheckAmt },
      number: 1,
      amount: amount.value,
      'onUpdate:amount': (typed: Figure) => (amount.value = typed),
    }),
  )
  const field = row.querySelector('input')!
  field.value = typed
  field.dispatchEvent(new Event('input'))
  expect([amount.value, field.inputMode]).toEqual([settled, inputmode])
})
