/*
 * Pins down two rules of the entry page: which message, if any, keeps a bill from checkout, and
 * how edited billing settings are merged into the loaded ones.
 */
import { expect, test } from 'vitest'
import { PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import { changedSettings, settingRows } from './billingSettings'
import { checkoutProblem } from './checkout'

const line = (fields: object) => ({ itemID: '1', itemName: '水', billType: 'XSD', lineNum: 2, ...fields })

test.each<[string, object, string | undefined]>([
  ['no line', {}, '请添加商品'],
  ['a line without quantity', { saleItemList: [line({})] }, '销售中第2行商品"水"数量不能为0'],
  [
    'no set of a promotion',
    { saleItemList: [line({ planID: '9', planDesc: '买十赠一', qty: 0 })] },
    '销售中第2行促销商品"买十赠一"数量不能为0',
  ],
  [
    'a kind of line that has no tab',
    { saleItemList: [line({ invUnitQty: 1 })], exchangeItemList: [line({ invUnitQty: '0' })] },
    '第2行商品"水"数量不能为0',
  ],
  ['quantities everywhere', { returnItemList: [line({ midUnitQty: '0.5' })] }, undefined],
])('checkout with %s', (_, cart, problem) => {
  // Only the first two parts are passed as tabs. The zero line of the exchange list is still
  // found, but its message has no part name in front.
  expect(checkoutProblem(cart as CompositeCart, PARTS.slice(0, 2))).toBe(problem)
})

test('settings go back as the server knows them, and only a named choice carries a record', () => {
  const rows = settingRows(false)
  const select = { value: '7', text: '总仓' }
  Object.assign(rows[0]!, { radio: '2', select })
  Object.assign(rows[1]!, { radio: '1', select })
  const loaded = [
    { code: 'defaultSalWarehouse', value: '0', id: 5 },
    { code: 'defaultCustomer', remark: '3' },
    { code: 'unknown' },
  ]
  // Both rows hold a chosen record, yet only value 1 sends it; the loaded remark 3 is cleared. A
  // code without a row is left out.
  expect(changedSettings(loaded, rows)).toEqual([
    { code: 'defaultSalWarehouse', id: 5, value: '1', remark: '7', remarkName: '总仓' },
    { code: 'defaultCustomer', value: '2', remark: '', remarkName: '' },
  ])
})
