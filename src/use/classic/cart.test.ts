import { expect, test, vi } from 'vitest'
import { BEER } from '@/domain/classic/beer.fixture'
import type { ClassicLine } from '@/domain/classic/line'
import { writeStored } from '@/platform/storage'
import { useCountedCart } from './cart'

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
