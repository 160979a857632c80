/*
 * Builds one shirt with mallGoods and asks which values stay on offer and which variant a choice
 * comes to, then checks which carts may be ordered.
 */
import { expect, test } from 'vitest'
import { canChoose, mallGoods, variantOf } from './goods'
import { orderProblem, standsAlone } from './cart'

/**
 * The id is the joined values, as in "红,L,短", so an expectation can name a variant. spData gets
 * the JSON shape that chosenValues reads back.
 */
const sku = (stock: number, ...values: string[]) => ({
  ...{ id: values.join(), productId: '1', price: 1, stock },
  spData: JSON.stringify(values.map((value) => ({ value }))),
})
const shirt = mallGoods({
  product: { id: '1', name: '工作服' },
  productAttributeList: [
    { id: 1, name: '颜色', type: 0, inputList: '红,蓝' },
    { id: 2, name: '尺码', type: 0, inputList: 'M,L' },
    { id: 3, name: '袖长', type: 0, inputList: '长,短' },
  ],
  // Red is there in M and in L, short and long, but not every combination.
  skuStockList: [
    sku(5, '红', 'M', '长'),
    sku(5, '红', 'L', '短'),
    sku(0, '红', 'L', '长'),
    sku(5, '蓝', 'L', '长'),
  ],
})

test('a value is offered only with something in stock that fits all other choices', () => {
  const offered = (chosen: Record<number, string>) =>
    shirt.specs.map((spec) => spec.values.filter((value) => canChoose(shirt, chosen, spec, value)).join(''))
  expect(offered({})).toEqual(['红蓝', 'ML', '长短'])
  // 长 falls away because red, L and long is there with stock 0. 蓝 stays although 红 is chosen,
  // since a spec's own choice doesn't count against its other values.
  expect(offered({ 1: '红', 2: 'L' })).toEqual(['红蓝', 'ML', '短'])
  // An empty text counts as not chosen, so only 红 and 长 limit the sizes.
  expect(offered({ 1: '红', 2: '', 3: '长' })).toEqual(['红蓝', 'M', '长短'])
  expect(variantOf(shirt, { 1: '红', 2: 'L', 3: '短' })?.id).toBe('红,L,短')
  // One missing value is enough for no variant, even though only one in stock would fit.
  expect(variantOf(shirt, { 1: '红', 2: 'L', 3: '' })).toBeUndefined()
})

test('goods of an activity are ordered alone, lapsed ones not at all', () => {
  const [usual, activity, invalid] = ['', 'activity', 'invalid'].map((cart_type) => ({
    quantity: 1,
    cart_type,
  }))
  // Two activity lines are as wrong as a mixed pair, while an empty cart passes.
  expect(
    [[], [activity!], [usual!, usual!], [activity!, usual!], [activity!, activity!]].map(standsAlone),
  ).toEqual([true, true, true, false, false])
  expect(orderProblem([usual!, invalid!])).toBe('商品已失效')
  expect(orderProblem([activity!, usual!])).toBe('活动商品只能单独购买')
})
