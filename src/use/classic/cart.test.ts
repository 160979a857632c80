/*
 * Runs edits against stored carts and reads back what they leave there. The page is mocked so that
 * a test can close it between two steps. An edit meets the cart as it is stored at that moment,
 * not as a page read it before, and finds lines again by keyValue; the cases of late answers rest
 * on both.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BEER } from '@/domain/classic/beer.fixture'
import { counted, withChanged } from '@/domain/classic/cart'
import type { ClassicLine } from '@/domain/classic/line'
import { writeStored } from '@/platform/storage'
import { changeCart, emptyCart, readCart, useCart, useCountedCart, writeCart } from './cart'

const page = vi.hoisted(() => ({ close() {} }))
vi.mock('@/runtime/page', () => ({
  // The page was shown before its cart was drawn.
  onShow() {},
  // A later registration replaces the former, so page.close() closes the cart that was set up
  // last.
  onUnload: (closed: () => void) => (page.close = closed),
}))
beforeEach(() => writeStored('power', {}))

test.each([
  ['an order', 'orderList', [4, 12]],
  ['goods in place of a fee', 'storeList', [undefined, undefined]],
  ['a purchase', 'purchaseStockList', [undefined, undefined]],
])('what goes to the shop along with the goods of %s follows them', (_, key, expected) => {
  writeStored('power', { isMaterialManage: 'Y' })
  const materialDetail = [{ materialID: '201', itemQty: 1, itemUnitName: 'sal', materialQty: 1 }]
  writeStored(key, { list: [{ ...BEER, salUnitQty: 4, materialDetail }] })
  // Loading already runs an edit that changes nothing, so materialNum is 4 before the quantity is
  // touched: one material for each of 4 units, then for 12.
  const { list, change } = useCountedCart(key)
  const line = () => list.value[0] as ClassicLine
  const crates = [line()]
  change((all) => withChanged(all, { ...line(), salUnitQty: 12 }))
  crates.push(line())
  expect(crates.map((each) => each.materialDetail![0]!.materialNum)).toEqual(expected)
})

const CART = 'orderList'
const WINE: ClassicLine = { ...BEER, itemID: '2', itemName: '红酒' }
const TEA: ClassicLine = { ...BEER, itemID: '3', itemName: '茶' }

test.each<[string, () => void, [string, number][]]>([
  ['that has moved up', () => changeCart(CART, (all) => all.slice(1)), [['红酒', 7]]],
  [
    'beside goods that were added meanwhile',
    () => changeCart(CART, (all) => [TEA, ...all]),
    [
      ['茶', 20],
      ['啤酒', 20],
      ['红酒', 7],
    ],
  ],
  ['that is gone', () => changeCart(CART, (all) => all.slice(0, 1)), [['啤酒', 20]]],
  ['of an emptied cart', () => emptyCart(CART), []],
  [
    'of another customer, whose cart has such a line, too',
    () => writeCart(CART, { list: [BEER, WINE] }),
    [
      ['啤酒', 20],
      ['红酒', 20],
    ],
  ],
])('a late answer about a line %s', (_, meanwhile, expected) => {
  writeCart(CART, { list: [BEER, WINE] })
  const { list, change } = useCountedCart(CART)
  // Loading gave this line its key and stored it. The other customer's lines come without keys and
  // get new, higher ones at the next edit, so the answer matches none of them and their 红酒 keeps
  // its 20.
  const asked = list.value[1]!
  meanwhile()
  change((all) => withChanged(all, { ...asked, availableQty: 7 }))
  expect(readCart(CART).map(({ itemName, availableQty }) => [itemName, availableQty])).toEqual(expected)
})

test('goods that come when their page has closed are not for the bill that lies there now', () => {
  const { change } = useCart(CART)
  page.close()
  writeCart(CART, { list: [WINE] })
  change((all) => [...all, BEER])
  // An edit that got through would also have given this line a keyValue, and the comparison would
  // fail.
  expect(readCart(CART)).toEqual([WINE])
})

test('every line has a key of its own, which is not sent', () => {
  writeCart(CART, { list: [BEER] })
  // Several keys may be drawn within one millisecond; counting on from the last one keeps them
  // apart.
  useCart(CART).change((all) => [WINE, TEA, ...all])
  const entries = readCart(CART)
  expect(new Set(entries.map(({ keyValue }) => keyValue)).size).toBe(3)
  expect(counted(entries).saleList.filter((line) => 'keyValue' in line)).toEqual([])
})
