/*
 * Moves beer and wine between two shops and reads back what storage holds. Every test starts in an
 * open visit to shop 7 with beer in its sale cart, which is then also kept under 'inStoreCarInfo'.
 * Leaving, copying and selling empty or refill the working carts from those kept entries.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { endDrafts } from '@/store/drafts'
import { chooseShop, readVisit, takeVisitBack, visitBegun, visitEnded } from '@/store/visit'
import { writeCart } from '@/use/classic/cart'
import { closeCopy, finishSale, placeCopy, takeCarts, useUnansweredSale } from './carts'

vi.mock('@/runtime/modal')

const HERE = { id: '7', customerName: '好邻居' }
const THERE = { id: '8', customerName: '惠民批发部' }
const BEER = [{ itemID: '1', itemName: '啤酒' }]
const WINE = [{ itemID: '2', itemName: '红酒' }]

/**
 * Reads storage itself, so a cart without a record gives undefined, while one that was opened
 * empty gives [].
 */
const carts = () => ['sale', 'reject'].map((cart) => readStored<{ list: unknown }>(cart)?.list)

function visit(shop: typeof HERE) {
  chooseShop(shop)
  visitBegun({ vehicleNo: `DXD${shop.id}`, userID: '1002' }, shop.id)
  // Comes last, because the kept entry takes its customer from the visit that has just begun.
  takeCarts(shop)
}

beforeEach(() => {
  removeStored('sale', 'reject', 'exchange', 'still', 'inStoreCarInfo', 'order')
  visit(HERE)
  writeCart('sale', { list: BEER })
})

test("a shop's carts are there again after another shop was visited", () => {
  useUnansweredSale().value = '好邻居 ￥40'
  visitEnded()
  visit(THERE)
  expect([carts(), useUnansweredSale().value]).toEqual([[[], []], undefined])
  writeCart('reject', { list: WINE })
  visitEnded()
  visit(HERE)
  expect(carts()).toEqual([BEER, []])
})

test.each([
  ['signing out', visitEnded],
  ['a logout', endDrafts],
  ['another shop', () => visit(THERE)],
])('what was sent without an answer is there again after %s, and so is the doubt', (_, leave) => {
  useUnansweredSale().value = '好邻居 ￥40'
  leave()
  visit(HERE)
  expect([carts(), useUnansweredSale().value]).toEqual([[BEER, []], '好邻居 ￥40'])
})

test('what was sold is gone, and only that', () => {
  visit(THERE)
  finishSale('8')
  // Shop 7 lost its open mark when shop 8 took the carts, but its entry stays, and the next visit
  // refills from it.
  expect(Object.keys(readStored<object>('inStoreCarInfo')!)).toEqual(['7'])
  visit(HERE)
  expect(carts()).toEqual([BEER, []])
})

const COPY = { customerID: '8', customerName: '惠民批发部', warehouseID: '451', warehouseName: '车仓' }

test.each([
  ['is closed', closeCopy],
  ['was sold', () => (finishSale('8'), closeCopy())],
  ['ended with a killed app', () => (takeVisitBack(), takeCarts(HERE))],
])('the visit goes on with its carts after a copy %s', async (_, end) => {
  const before = readVisit()
  // Nobody is asked here, as nothing is kept for shop 8 yet.
  await placeCopy(COPY, [WINE])
  expect([carts(), readVisit()]).toEqual([[WINE, []], COPY])
  end()
  expect([carts(), readVisit()]).toEqual([[BEER, []], before])
})

test('a copy that was left waits for its shop, and gives way to another one only with consent', async () => {
  // Nothing has been sold at the shop of the visit, which has no carts of its own.
  removeStored('inStoreCarInfo')
  await placeCopy(COPY, [WINE])
  closeCopy()
  expect(carts()).toEqual([undefined, undefined])
  // The mocked confirm answers undefined, which counts as a refusal, so the wine stays.
  expect(await placeCopy(COPY, [BEER])).toBe(false)
  expect(confirm).toHaveBeenCalledOnce()
  visit(THERE)
  expect(carts()).toEqual([WINE, []])
})
