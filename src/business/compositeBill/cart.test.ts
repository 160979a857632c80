import { beforeEach, expect, test } from 'vitest'
import { PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { useCompositeCart, type CompositeBill } from './cart'

const SALE = PARTS[0]
const line = (itemID: string): BillLine => ({ itemID, itemName: '', billType: 'XSD', invUnitQty: 1 })
const goodsIn = (cart?: CompositeCart) => cart?.saleItemList?.map(({ itemID }) => itemID)

function open() {
  const bill = useCompositeCart(63)
  bill.load()
  return bill
}

beforeEach(() => {
  removeStored('entryInfo')
  writeStored('outStoreBillInfo', { 7: { customerID: '7', saleItemList: [line('old')] } })
})

const add = (bill: CompositeBill) => bill.setLines(SALE, [line('new')])
test.each<[string, (bill: CompositeBill) => void, string[] | undefined]>([
  ['gives way to a bill with lines', add, ['new']],
  ['outlives a bill without lines', () => {}, ['old']],
  ['goes when the user clears the bill', (bill) => bill.clear(), undefined],
  [
    'goes with the last line that the user removes',
    (bill) => {
      add(bill)
      bill.removeLine(SALE, bill.cart.value.saleItemList![0]!.keyValue)
    },
    undefined,
  ],
])("a customer's draft %s", (_, work, expected) => {
  const bill = open()
  bill.change({ customerID: '7' })
  work(bill)
  bill.keepDraft()
  expect(goodsIn(readStored<Record<string, CompositeCart>>('outStoreBillInfo')?.['7'])).toEqual(expected)
})

test('a closed bill goes on at the next opening, whatever was answered in between', () => {
  const bill = open()
  add(bill)
  bill.keepDraft()
  bill.change({ saleWarehouseID: '1' })
  expect(goodsIn(open().cart.value)).toEqual(['new'])
})

test('what is answered to a page above a closed bill does not empty it', () => {
  const bill = open()
  add(bill)
  const settlement = useCompositeCart(63)
  settlement.unanswered.value = '￥12'
  bill.keepDraft()
  settlement.unanswered.value = undefined
  expect(readStored<CompositeCart>('entryInfo')).toMatchObject({
    saleItemList: [{ itemID: 'new' }],
    unanswered: '￥12',
  })
})
