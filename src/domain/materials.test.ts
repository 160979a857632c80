/*
 * Checks how the quantity and price of a material line turn into goods, money and totals, using
 * one box with two exchange rules.
 */
import { expect, test } from 'vitest'
import { counted, materialSums, type MaterialLine } from './materials'

const cola = {
  itemID: '7',
  itemName: '可乐',
  unitName: '瓶',
  salUnitName: '箱',
  invUnitName: '瓶',
  salConversion: 24,
}
/**
 * The thresholds are written as 10 and "20.00" because they have to be compared as numbers. An
 * object lists the key 10 first, so the higher rule is found only by sorting.
 */
const BOX: MaterialLine = {
  ...{ materialID: '1', materialName: '空箱', materialAttribute: 'MaterialAttribute_A' },
  ...{ investRecoverPrice: 3, invPrice: 3, invQty: 0 },
  itemList: {
    10: [{ ...cola, materialQty: 10, itemQty: 1 }],
    '20.00': [{ ...cola, materialQty: 10, itemQty: 2 }],
  },
}

// 25 reaches the rule from 20: floor(25 / 10) × 2 = 4. 10 reaches the lower one: 1 × 1 = 1. 9
// reaches none.
test.each([
  [25, '可乐×4瓶'],
  [10, '可乐×1瓶'],
  [9, ''],
])('%i boxes are worth "%s"', (invQty, text) => {
  const line = counted(BOX, { invQty }, true)
  expect([line.convertContent, line.recoveryNum, line.convertContentMoney]).toEqual([
    text,
    invQty,
    3 * invQty,
  ])
})

test('what was agreed on stays with another price, and where there are no rules', () => {
  const agreed = { ...counted(BOX, { invQty: 25 }, true), convertContent: '可乐×9瓶' }
  // No quantity is passed here, so the goods aren't worked out again; only the money follows, 25 ×
  // 2 = 50.
  expect(counted(agreed, { invPrice: 2 }, true)).toMatchObject({
    convertContent: '可乐×9瓶',
    convertContentMoney: 50,
  })
  expect(counted({ ...agreed, itemList: null }, { invQty: 5 }, true).convertContent).toBe('可乐×9瓶')
})

test('a placement is the sum of its lines', () => {
  // 3 × 1.005 + 2 × 3 is 9.015, and the half cent has to go up, though the product in doubles lies
  // just below 3.015.
  const lines = [counted(BOX, { invQty: 3, invPrice: 1.005 }, false), counted(BOX, { invQty: 2 }, false)]
  expect(materialSums(lines, false)).toEqual({ totalAmt: 9.02, invQty: 5 })
})
