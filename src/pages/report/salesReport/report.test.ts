/*
 * Checks how sales filters are split, how profits are masked and when a user is bound to his own
 * sales. The last of these depends on stored session values, so its cases write them before they
 * ask.
 */
import { expect, test } from 'vitest'
import { ownSalesman } from '@/business/salesReport/ownBills'
import { writeStored } from '@/platform/storage'
import { readSalesFilter } from './filter'
import { salesSums } from './sums'

test('sales under a promotion are asked for by the promotion', () => {
  const list = [
    { value: 'D', text: '买十赠一', planID: 'P1' },
    { value: 'L', text: '赠品' },
    { value: 'D', text: '满减', planID: 'P2' },
  ]
  const saleType = { submitName: 'saleType', submitText: '销售形式', selected: '…', list }
  // Only the query fields are split; `chosen` keeps the whole list, promotions included.
  expect(readSalesFilter({ saleType })).toMatchObject({
    fields: { saleType: "'L'", planID: "'P1','P2'" },
    chosen: { saleType: list },
  })
})

test.each([
  [true, '￥20'],
  [false, '**'],
  // Whether he may is still being asked.
  [undefined, undefined],
])('who may see profits (%s) reads %s', (seesProfit, expected) => {
  const [, sales, profit] = salesSums({ totalAmt: 100, totalProfitAmt: 20 }, seesProfit)
  expect([sales!.value, profit!.value]).toEqual(['￥100', expected])
})

// All three conditions must hold: "004" with "Y" is limited in mode 1, but no longer in mode 0.
test.each([
  ['004', 'Y', 1, true],
  ['004', 'Y', 0, false],
  ['004', 'N', 2, false],
  ['001', 'Y', 2, false],
])('user type %s with the limit %s in mode %i has only his own sales: %s', (type, limit, mode, expected) => {
  writeStored('userInfo', { id: '1002', userName: '林小燕' })
  writeStored('userTypeCode', { userTypeCode: type })
  writeStored('power', { isQueryOwnBillForZH: limit })
  expect(!!ownSalesman(mode)).toBe(expected)
})
