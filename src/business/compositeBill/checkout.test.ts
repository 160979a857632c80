/*
 * Checks the words that stand against a checkout: an empty bill, or the first line found without a
 * quantity, named by part, line number and goods.
 */
import { expect, test } from 'vitest'
import { PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import { MATERIAL_TABS } from './cart'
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
  [
    'no number of a display material',
    { materialPutItemList: [{ materialID: '1', materialName: '遮阳伞', invQty: 0, lineNum: 1 }] },
    '物料投放中第1行物料"遮阳伞"数量不能为0',
  ],
  ['quantities everywhere', { returnItemList: [line({ midUnitQty: '0.5' })] }, undefined],
])('checkout with %s', (_, cart, problem) => {
  // Only sales, returns and the material tabs are shown here, so an exchange line is reported
  // without the name of its part. Quantities may be strings: '0' counts as none, '0.5' as one.
  expect(checkoutProblem(cart as CompositeCart, [...PARTS.slice(0, 2), ...MATERIAL_TABS])).toBe(problem)
})
