import { expect, test, vi } from 'vitest'
import { BEER } from '@/domain/classic/beer.fixture'
import type { ClassicLine } from '@/domain/classic/line'
import { readStored, writeStored } from '@/platform/storage'
import { followBill, followSettled, removeCart, useCart, useCountedCart } from './cart'

// The page was shown before its cart was drawn.
vi.mock('@/runtime/page', () => ({ onShow() {}, onUnload() {} }))

test.each([
  ['an order', 'orderList', [4, 12]],
  ['goods in place of a fee', 'storeList', [undefined, undefined]],
  ['a purchase', 'purchaseStockList', [undefined, undefined]],
])('what goes to the shop along with the goods of %s follows them', (_, key, expected) => {
  writeStored('power', { isMaterialManage: 'Y' })
  const materialDetail = [{ materialID: '201', itemQty: 1, itemUnitName: 'sal', materialQty: 1 }]
  writeStored(key, { list: [{ ...BEER, salUnitQty: 4, materialDetail }] })
  const { list, replace } = useCountedCart(key)
  const line = () => list.value[0] as ClassicLine
  const crates = [line()]
  replace(0, { ...line(), salUnitQty: 12 })
  crates.push(line())
  expect(crates.map((each) => each.materialDetail![0]!.materialNum)).toEqual(expected)
})

test('a page neither changes nor sends the bill that another window began in the same cart', () => {
  writeStored('orderList', { list: [BEER] })
  const open = [useCart('orderList'), useCountedCart('orderList')]
  const isGone = followBill('orderList')
  const isOther = followSettled('orderList')
  writeStored('orderList', { list: [{ ...BEER, salUnitQty: 7 }] })
  expect([isGone(), isOther()]).toEqual([false, true])
  const others = { list: [{ ...BEER, itemName: '别家的啤酒' }] }
  writeStored('cartBills', { orderList: 'another window' })
  writeStored('orderList', others)
  for (const { change } of open) change([])
  expect([isGone(), readStored('orderList')]).toEqual([true, others])

  // What ends in this window leaves its pages free for the next bill.
  const next = useCart('orderList')
  removeCart('orderList')
  next.change([BEER])
  expect(next.list.value).toEqual([BEER])
})
