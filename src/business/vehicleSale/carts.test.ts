import { beforeEach, expect, test } from 'vitest'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { chooseShop, visitBegun, visitEnded } from '@/store/visit'
import { finishSale, keepCarts, takeCarts, useUnansweredSale } from './carts'

const HERE = { id: '7', customerName: '好邻居' }
const THERE = { id: '8', customerName: '惠民批发部' }
const BEER = [{ itemID: '1', itemName: '啤酒' }]
const WINE = [{ itemID: '2', itemName: '红酒' }]

const carts = () => ['sale', 'reject'].map((cart) => readStored<{ list: unknown }>(cart)?.list)

function visit(shop: typeof HERE) {
  chooseShop(shop)
  visitBegun({ vehicleNo: `DXD${shop.id}`, userID: '1002' } as Parameters<typeof visitBegun>[0])
  takeCarts(shop)
}

beforeEach(() => {
  removeStored('sale', 'reject', 'exchange', 'still', 'inStoreCarInfo', 'order')
  visit(HERE)
  writeStored('sale', { list: BEER })
})

test("a shop's carts are there again after another shop was visited", () => {
  keepCarts()
  visitEnded()
  visit(THERE)
  expect(carts()).toEqual([[], []])
  writeStored('reject', { list: WINE })
  keepCarts()
  visitEnded()
  visit(HERE)
  expect(carts()).toEqual([BEER, []])
})

test('carts that a killed app left go back to their own shop', () => {
  useUnansweredSale().value = '好邻居 ￥40'
  visit(THERE)
  expect([carts(), useUnansweredSale().value]).toEqual([[[], []], undefined])
  visit(HERE)
  expect([carts(), useUnansweredSale().value]).toEqual([[BEER, []], '好邻居 ￥40'])
})

test('what was sold is gone, and only that', () => {
  visit(THERE)
  finishSale('8')
  keepCarts()
  expect(Object.keys(readStored<object>('inStoreCarInfo')!)).toEqual(['7'])
  visit(HERE)
  expect(carts()).toEqual([BEER, []])
})
