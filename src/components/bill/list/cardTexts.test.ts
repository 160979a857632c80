/*
 * Checks the wording and colours of a bill's list card against fixed examples. A row of a table
 * becomes a bare bill, goes through the text functions, and the result is compared. Nothing is
 * mounted or mocked, so the cases don't depend on each other.
 */
import { expect, test } from 'vitest'
import type { BillRow } from '@/api/billQuery'
import { dateLines, kindsOf, nameOf, orderState, paidText } from './cardTexts'

const bill = (billType: string, more: Partial<BillRow> = {}): BillRow => ({ billNo: '1', billType, ...more })

// A balance of 20 on a debt of 90 is neither 0 nor the whole, so the open rest is added; a missing
// balance falls back to the debt itself and adds nothing.
test.each<[string, BillRow, string]>([
  ['a sale that is paid', bill('XSD', { payAmt: 40, arrearAmt: 0 }), '实收40元'],
  ['a return', bill('XST', { payAmt: '3.5', discountAmt: 1 }), '实付3.5元 折扣1元'],
  ['a debt', bill('XSD', { arrearAmt: 90, arrearBalance: 90 }), '欠款90元'],
  ['a debt that nobody tells more of', bill('XSD', { arrearAmt: 90 }), '欠款90元'],
  ['a debt half paid', bill('XSD', { arrearAmt: 90, arrearBalance: 20 }), '欠款90元(未结20元)'],
  [
    'a debt paid since',
    bill('DHD', { arrearAmt: 90, arrearBalance: 0, prePayAmt: 5 }),
    '欠款90元(已清欠) 预收5元',
  ],
  ['a fee', bill('FYD', { payAmt: 40 }), ''],
])('%s tells how it was paid', (_, row, expected) => expect(paidText(row)).toBe(expected))

test('each kind is named after what it is about', () => {
  const fee = { feeBillTypeName: '陈列费', billTypeName: '费用单' }
  const names = [
    bill('DBD', { outWarehouseName: '总仓', inWarehouseName: '车仓' }),
    bill('PKD', { warehouseName: '总仓', customerName: '' }),
    bill('TZD', { warehouseName: '车仓' }),
    bill('FYD', fee),
    bill('FYD', { ...fee, customerName: '阿明超市' }),
  ].map((row) => [nameOf(row), ...kindsOf(row)].join(' '))
  // The last two show the fee's own name moving: it stands in for a missing customer, and follows
  // the customer as the kind otherwise.
  expect(names).toEqual(['总仓>>车仓', '总仓', '车仓', '陈列费', '阿明超市 陈列费'])
  expect(dateLines(bill('WLHS', { cashNun: 2 }))[0]).toEqual(['制单时间：', '回收数量:2'])
})

// Only FX and DH look at the second status, and only once the first is E.
test.each([
  ['FX', 'C', '', 'A'],
  ['FX', 'F', '', 'D'],
  ['FX', 'E', 'B', 'B'],
  ['DH', 'E', 'C', 'D'],
  ['XSD', 'E', 'C', 'B'],
])('%s in state %s, taken %j, has the colour of %s', (type, billOrderStatus, signOrderStatus, color) => {
  expect(orderState(bill(type, { billOrderStatus, signOrderStatus })).status).toBe(color)
})
