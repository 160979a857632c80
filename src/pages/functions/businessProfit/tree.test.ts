/*
 * Pins down that the profit tree is numbered depth first, and that item 7, which stands under two
 * parents, is switched under both of them.
 */
import { expect, test } from 'vitest'
import { numbered, switched } from './tree'

const fuel = { id: 7, label: '车辆费用', isUp: 'Y', isShow: 'Y' }
const items = [
  { id: 1, label: '毛利', children: [{ id: 2, label: '销售收入', children: [] }] },
  { id: 3, label: '费用', children: [fuel, { id: 4, label: '其他', children: [fuel] }] },
  { id: 5, label: '利润合计' },
]

test('rows are numbered before what they are made of', () => {
  // `numbered` writes `lineNum` ahead of `children`, and JSON keeps that order, so each match
  // comes before those of its descendants.
  const numbers = JSON.stringify(numbered(items)).match(/(?<="lineNum":)\d+/g)
  expect(numbers).toEqual(['1', '2', '3', '4', '5', '6', '7'])
  expect(numbered(items)[2]).toEqual({ id: 5, label: '利润合计', lineNum: 7 })
})

test('an item is switched in all its places, the others stay', () => {
  const [profit, fees] = switched(items, 7, 'N')
  const off = { ...fuel, isShow: 'N' }
  expect(profit).toEqual(items[0])
  expect(fees!.children).toEqual([off, { id: 4, label: '其他', children: [off] }])
})
