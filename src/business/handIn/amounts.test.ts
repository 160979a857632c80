/*
 * Checks the sentence on how a bill was settled: zero and absent amounts are left out, negative
 * ones stay, and TZD has its own word for 预收.
 */
import { expect, test } from 'vitest'
import { amountsText } from './amounts'

test.each([
  ['XSD', 100, { payAmt: 60, discountAmt: 0, arrearAmt: 40 }, '总金额100元，实收60元，欠款40元'],
  ['TZD', '-20', { payAmt: '0.00', prePayAmt: -20 }, '总金额-20元，使用预收-20元'],
  ['SKD', undefined, { discountAmt: 5, prePayAmt: 9 }, '总金额0元，折扣5元，预收9元'],
])('%s over %s is told as it was settled', (type, total, amounts, text) => {
  expect(amountsText(total, amounts, type)).toBe(text)
})
