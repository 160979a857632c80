/*
 * Checks how an unfinished composite bill lives in storage, where `entryInfo` holds the bill in
 * work and `outStoreBillInfo` the drafts by customer. A test opens a bill, works on it, closes or
 * finishes it, and then reads storage or opens the bill again. Two bills open at once stand for a
 * page and another one above it; they meet in the same record, so the order of loading, changing
 * and closing decides whose lines are found there.
 */
import { beforeEach, expect, test } from 'vitest'
import { PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import { placeBill } from '@/components/bill/entry/customerBill'
import { toastText } from '@/platform/feedback'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { giveUp } from '@/runtime/waiting'
import { compositeKeys, leaveOut, useCompositeCart, type CompositeBill } from './cart'

const SALE = PARTS[0]
const line = (itemID: string): BillLine => ({ itemID, itemName: '', billType: 'XSD', invUnitQty: 1 })
const goodsIn = (cart?: CompositeCart) => cart?.saleItemList?.map(({ itemID }) => itemID)

function open() {
  // 63 is not `VISIT`, so `compositeKeys` names `entryInfo` and `outStoreBillInfo`; with 83 the
  // bill would look past the records written below.
  const bill = useCompositeCart(63)
  bill.load()
  return bill
}

beforeEach(() => {
  removeStored('entryInfo')
  // Customer 7 starts with a draft, so that a kept one (`old`), a replaced one (`new`) and a
  // removed one (undefined) can be told apart.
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
      // `line()` sets no `keyValue`, so the key is read from the cart once `add` has put the line
      // there.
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
  // Comes after closing, like a late answer, and must not cost the record its lines.
  bill.change({ saleWarehouseID: '1' })
  expect(goodsIn(open().cart.value)).toEqual(['new'])
})

test('what is answered to a page above a closed bill does not empty it', () => {
  const bill = open()
  add(bill)
  const settlement = useCompositeCart(63)
  settlement.unanswered.value = '￥12'
  bill.keepDraft()
  // The mark was there when the bill was closed; taking it away now no longer reaches the record,
  // which still says '￥12'.
  settlement.unanswered.value = undefined
  expect(readStored<CompositeCart>('entryInfo')).toMatchObject({
    saleItemList: [{ itemID: 'new' }],
    unanswered: '￥12',
  })
})

test.each<[string, (bill: CompositeBill) => void, boolean]>([
  ['is saved', (bill) => bill.finish(), false],
  ['is emptied', (bill) => bill.clear(), false],
  ['gives way to a copy', () => copyAbove('7', 'keepDraft'), false],
  ['is opened again by a link', () => placeBill(compositeKeys(63), { customerID: '7' }), true],
  ['is merely closed', (bill) => bill.keepDraft(), true],
])('goods that were picked when the app was killed wait no longer once their bill %s', (_, end, isKept) => {
  // An empty object will do, as only its presence is looked at.
  writeStored('pickedGoods', {})
  const bill = open()
  add(bill)
  end(bill)
  expect(!!readStored('pickedGoods')).toBe(isKept)
})

/** A page above: a copied bill is opened there, worked on and closed or saved. */
function copyAbove(customerID: string, end: 'keepDraft' | 'finish') {
  // The copy takes the place of the lower page's bill in the one record, which that page finds
  // changed when it loads again.
  placeBill(compositeKeys(63), { customerID, isStale: true, saleItemList: [line('copied')] })
  open()[end]()
}
test.each<[string, () => void, string[]]>([
  ["another customer's copy is closed", () => copyAbove('8', 'keepDraft'), ['new']],
  ["another customer's copy is saved", () => copyAbove('8', 'finish'), ['new']],
  ['a copy for the same customer is closed', () => copyAbove('7', 'keepDraft'), ['copied']],
  ['a copy for the same customer is saved', () => copyAbove('7', 'finish'), []],
  ['the bill itself is saved in another page', () => open().finish(), []],
  ['nothing is written', () => {}, ['new']],
])('a page goes on with its own customer after %s', (_, work, expected) => {
  const bill = open()
  bill.change({ customerID: '7', vehicleNo: 'DXD1' })
  add(bill)
  work()
  bill.load()
  expect(bill.cart.value).toMatchObject({ customerID: '7', vehicleNo: 'DXD1' })
  // Cart and record have to agree: after a copy for customer 8 the record holds the bill of
  // customer 7 again.
  expect([goodsIn(bill.cart.value), goodsIn(readStored('entryInfo'))]).toEqual([expected, expected])
})

test('what is answered to a page under another one goes into no bill', () => {
  const bill = open()
  bill.change({ customerID: '7' })
  placeBill(compositeKeys(63), { customerID: '8', saleItemList: [line('copied')] })
  // The record is the copy's by now, so neither this write nor the one after the upper page has
  // opened may reach it.
  add(bill)
  const above = open()
  add(bill)
  expect(goodsIn(above.cart.value)).toEqual(['copied'])
  expect(goodsIn(readStored('entryInfo'))).toEqual(['copied'])
})

test('a bill goes once its lines have their warehouses, or the user is told which one is missing', async () => {
  const bill = open()
  add(bill)
  expect(await bill.isComplete()).toBe(false)
  expect(toastText.value).toBe('请选择“销售”的出货仓库')

  let answer = () => {}
  const answered = new Promise<void>((resolve) => (answer = resolve))
  void bill.expect(answered.then(() => bill.change({ saleWarehouseID: '1' })))
  const impatient = bill.isComplete()
  // Ends the wait while the answer is still outstanding; otherwise `impatient` would go on waiting
  // for `answered`.
  giveUp()
  expect(await impatient).toBe(false)
  const patient = bill.isComplete()
  answer()
  expect(await patient).toBe(true)
})

test('a draft loses what the menu has no tab for any more, and the user is told', () => {
  const bill = open()
  bill.change({ saleItemList: [line('sold')], returnItemList: [line('returned')] })
  // Refuses returns alone, so the sales stay and the toast names one part.
  leaveOut(bill, ({ billType }) => billType !== 'XST')
  expect(bill.cart.value).toMatchObject({ saleItemList: [{ itemID: 'sold' }], returnItemList: [] })
  expect(toastText.value).toBe('退货未开通，相关商品已移除')
})
