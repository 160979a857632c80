/*
 * Pins the two ways an amount is written: digits with commas, as nodes or plain text, and capital
 * numerals.
 */
import { expect, test } from 'vitest'
import { moneyFormat, moneyText, numberToChinese } from './money'

// The last case is the noise of a sum: below a millionth it becomes 0 and loses its minus too.
// Decimals are neither rounded nor split by commas.
test.each([
  [0, '', '0'],
  ['', '', '0'],
  [undefined, '', '0'],
  [123, '', '123'],
  [1234.5678, '', '1,234.5678'],
  ['100000', '', '100,000'],
  [-5, '￥', '￥-5'],
  [-1234567.5, '订单金额:￥', '订单金额:￥-1,234,567.5'],
  [-1.4e-14, '￥', '￥0'],
])('the amount %s after "%s" reads %s', (value, prefix, text) => {
  expect(moneyText(value, prefix)).toBe(text)
})

test('digits are nodes of their own, commas are elements with their class', () => {
  expect(moneyFormat(1234, 'red')).toEqual([
    { type: 'text', text: '1' },
    { name: 'span', attrs: { class: 'red' }, children: [{ type: 'text', text: ',' }] },
    { type: 'text', text: '2' },
    { type: 'text', text: '3' },
    { type: 'text', text: '4' },
  ])
})

// 0.05 starts as 零元零角伍分, shrinks to 元零伍分 and then loses its head, leaving 伍分. 100000000 passes
// through 亿万, which has to become 亿. Only a missing amount gives an empty text; an empty one
// counts as zero.
test.each([
  [undefined, ''],
  [0, '零元整'],
  ['', '零元整'],
  ['0.00', '零元整'],
  [0.009, '零元整'],
  [123.45, '壹佰贰拾叁元肆角伍分整'],
  [12.345, '壹拾贰元叁角肆分整'],
  ['100', '壹佰元整'],
  [1.5, '壹元伍角整'],
  [0.5, '伍角整'],
  [0.05, '伍分整'],
  [1010.01, '壹仟零壹拾元零壹分整'],
  [10000.1, '壹万元壹角整'],
  [10001, '壹万零壹元整'],
  [30020, '叁万零贰拾元整'],
  [1001000, '壹佰万壹仟元整'],
  [100000000, '壹亿元整'],
  [1000000000.05, '壹拾亿元零伍分整'],
  [123456789012.34, '壹仟贰佰叁拾肆亿伍仟陆佰柒拾捌万玖仟零壹拾贰元叁角肆分整'],
  [-8.5, '负捌元伍角整'],
])('%s in capitals is %s', (amount, text) => {
  expect(numberToChinese(amount)).toBe(text)
})
