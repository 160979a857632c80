/*
 * Checks that a receipt stays balanced whichever of its amounts is typed: discount, rate, received
 * money or a tail left off. Totals below 0 stand for returns, where the parts must be below 0 as
 * well.
 */
import { expect, test } from 'vitest'
import type { Tail } from './amounts'
import { discountTyped, newReceipt, rateTyped, receivedTyped, tailLeftOff } from './receipt'

test.each<
  [string, ReturnType<typeof discountTyped>, [discount: number, rate: unknown, received: number], string?]
>([
  ['a discount', discountTyped(newReceipt(200), 5), [5, 2.5, 195]],
  ['too much', discountTyped(newReceipt(200), 250), [200, 100, 0], '优惠金额不能大于总金额'],
  ['on returns', discountTyped(newReceipt(-200), -5), [-5, 2.5, -195]],
  ['the wrong way on returns', discountTyped(newReceipt(-200), 5), [0, 0, -200], '优惠金额不能大于总金额'],
  ['a rate', rateTyped(newReceipt(80), 12.5), [10, 12.5, 70]],
  ['a rate above 100', rateTyped(newReceipt(80), 150), [80, 100, 0], '优惠金额不能大于总金额'],
  ['nothing to pay', discountTyped(newReceipt(0), 0), [0, 0, 0]],
  ['what is received', receivedTyped(newReceipt(200), 150), [50, 25, 150]],
  ['more than the total', receivedTyped(newReceipt(200), 201), [0, '', 200], '合计不能大于总金额'],
  ['money for returns', receivedTyped(newReceipt(-200), 10), [0, '', -200], '合计不能大于总金额'],
])('%s', (_, { receipt, problem }, amounts, expected) => {
  expect([receipt.discount, receipt.rate, receipt.received]).toEqual(amounts)
  expect(problem).toBe(expected)
  // This holds for refused input too: a discount of 250 on 200 is cut to 200 with nothing
  // received, and a refused receipt of 201 falls back to the whole 200.
  expect(receipt.discount + receipt.received).toBe(receipt.total)
})

// The rate comes from the rounded discount and has no sign: 0.45 of 123.45 is 0.36 percent, also
// on returns.
test.each<[number, Tail, number, number, number]>([
  [123.45, '抹分', 0.05, 0.04, 123.4],
  [123.45, '抹元', 3.45, 2.79, 120],
  [5.5, '抹元', 5.5, 100, 0],
  [-123.45, '抹角', -0.45, 0.36, -123],
  [100, '抹分', 0, 0, 100],
])('%d without its tail (%s)', (total, tail, discount, rate, received) => {
  const { receipt } = tailLeftOff(newReceipt(total), tail)
  expect([receipt.discount, receipt.rate, receipt.received]).toEqual([discount, rate, received])
})
