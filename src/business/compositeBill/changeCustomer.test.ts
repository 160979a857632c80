/*
 * Checks what becomes of an open bill when its customer changes, and of a copied bill when it is
 * brought up to date. The server's answers are mocked, while cart, drafts and amounts are worked
 * out by the real code over storage. `takeCustomer` changes at once or refuses; `changeCustomer`
 * is told what to do with the lines: 'keep', 'reprice' or 'empty'. A failed or abandoned request
 * must leave the very same cart object in place, which the tests compare by identity.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { rereadGoods, rereadPlans } from '@/api/saleEntry'
import { listSaleTypes } from '@/api/saleTypes'
import { PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import { asSold, type BillLine, type Goods } from '@/domain/bill/line'
import { planLine, withPlanMaterials, type PlanLine } from '@/domain/bill/plans'
import { isCharged } from '@/domain/lineMaterials'
import { PACKAGING } from '@/domain/materials'
import { readStored, writeStored } from '@/platform/storage'
import { giveUp } from '@/runtime/waiting'
import { changeCustomer, takeCustomer } from '@/components/bill/entry/changeCustomer'
import { refreshCopy } from '@/components/bill/entry/reread'
import { useCompositeCart } from './cart'

// Vitest hoists this above the imports, so the cart module gets these functions too.
// `listBillParts` is not among them, so `askParts` can't be used in these tests.
vi.mock('@/api/saleEntry', () => ({ rereadGoods: vi.fn(), rereadPlans: vi.fn() }))
vi.mock('@/api/saleTypes')

const SALE = PARTS[0]
/**
 * Sells 2 at 10, which makes 20 unless `more` says otherwise. No amount is given, because the bill
 * works it out.
 */
const line = (itemID: string, more: Partial<BillLine> = {}): BillLine => ({
  itemID,
  itemName: '',
  billType: 'XSD',
  isLargess: 'Z',
  salUnitQty: 2,
  salUnitPrice: 10,
  ...more,
})

function open(cart: CompositeCart) {
  // Replaces the whole record, so nothing of an earlier test's bill is left; customer 1 holds
  // unless `cart` names another.
  writeStored('entryInfo', { customerID: '1', ...cart })
  const bill = useCompositeCart(63)
  bill.load()
  return bill
}
/**
 * Looks at sales and owed goods only. Exchanges and display materials don't show, which is why
 * their rows below expect an empty list although the bill keeps them.
 */
const goodsIn = ({ saleItemList = [], orderMeetBackItemList = [] }: CompositeCart) =>
  [...saleItemList, ...orderMeetBackItemList].map(({ itemID }) => itemID)

beforeEach(() => {
  // Has to be there before a bill is opened: without this right `useCompositeCart` strips the
  // materials from the cart when it opens.
  writeStored('power', { isMaterialManage: 'Y' })
  writeStored('outStoreBillInfo', { 2: { customerID: '2', saleItemList: [line('draft')] } })
})

// Sales, exchanges and display materials hold the customer back; owed goods alone, or an empty
// bill, let him change at once. The new customer then gets his own draft, as 2 does, or a bill
// without goods, as 3 does.
test.each([
  ['another customer, sales', { saleItemList: [line('a')] }, '2', false, '1', ['a']],
  ['another customer, exchanges', { exchangeItemList: [line('a')] }, '2', false, '1', []],
  ['another customer, owed goods', { orderMeetBackItemList: [line('a')] }, '2', true, '2', ['draft']],
  ['a customer without a draft, owed goods', { orderMeetBackItemList: [line('a')] }, '3', true, '3', []],
  ['another customer, nothing', {}, '2', true, '2', ['draft']],
  [
    'another customer, display materials',
    { materialPutItemList: [{ materialID: '1' }] },
    '2',
    false,
    '1',
    [],
  ],
  ['the same customer, owed goods', { orderMeetBackItemList: [line('a')] }, '1', true, '1', ['a']],
] as const)('%s: taken at once or not', (_, cart, id, isTaken, customerID, goods) => {
  const bill = open(cart as unknown as CompositeCart)
  expect(takeCustomer(bill, { id, data: '' }, false)).toBe(isTaken)
  expect(bill.cart.value.customerID).toBe(customerID)
  expect(goodsIn(bill.cart.value)).toEqual(goods)
})

/**
 * One line for each fate: plain goods, a gift, goods promised by an earlier bill, goods that the
 * server no longer returns, and a promotion set, whose own `itemID` is empty.
 */
const FULL: CompositeCart = {
  saleItemList: [
    line('a'),
    line('a', { isLargess: 'L', salUnitPrice: 0 }),
    line('promised', { isLargess: 'F', cashBillId: 'WLHS1', salUnitPrice: 0 }),
    line('vanished'),
    { ...line(''), planID: 'p' },
  ],
  returnItemList: [line('a', { billType: 'XST' }), line('a', { billType: 'XST', isLargess: 'F' })],
}

test('new prices for another customer: gifts stay free, special prices are his, goods that are gone go', async () => {
  vi.mocked(rereadGoods).mockResolvedValue([{ itemID: 'a', salUnitPrice: 12 } as Goods])
  const special = { value: 'S', text: '特价', isLargess: 'S', isLargessFormat: '特价', salUnitPrice: 11 }
  vi.mocked(listSaleTypes).mockResolvedValue([special])
  const bill = open({ ...FULL, saleItemList: [...FULL.saleItemList!, line('a', { isLargess: 'S' })] })
  await changeCustomer(bill, { id: '2', data: '' }, 'reprice')
  const { customerID, saleItemList, returnItemList, totalAmtAll } = bill.cart.value
  // 2 at the new 12 make 24, the gift stays at 0, and 2 at the special price of 11 make 22. The
  // promised goods, the vanished ones and the set are gone.
  expect(saleItemList?.map(({ totalAmt }) => totalAmt)).toEqual([24, 0, 22])
  expect(returnItemList?.map(({ totalAmt }) => totalAmt)).toEqual([24])
  // Sales of 46 less returns of 24 leave 22.
  expect([customerID, totalAmtAll]).toEqual(['2', 22])
  expect(listSaleTypes).toHaveBeenCalledExactlyOnceWith('a', '2')
})

test('another customer gets neither the sets nor what the former one was promised', async () => {
  const bill = open(FULL)
  await changeCustomer(bill, { id: '2', data: '' }, 'keep')
  // 'keep' does not drop `vanished`, unlike 'reprice'.
  expect(goodsIn(bill.cart.value)).toEqual(['a', 'a', 'vanished'])
})

test('goods that are given to another customer lie in no other draft, and what stays is still there', async () => {
  // Leaves a draft of customer 1 with all the lines, which must not bring back what is removed or
  // handed over below.
  open(FULL).keepDraft()
  const bill = useCompositeCart(63)
  bill.load()
  // What the user has removed since stays removed.
  bill.removeLine(SALE, bill.cart.value.saleItemList![1]!.keyValue)
  // The list has moved up: index 1 was the gift and is now the promised line.
  bill.removeLine(SALE, bill.cart.value.saleItemList![1]!.keyValue)
  await changeCustomer(bill, { id: '3', data: '' }, 'keep')
  const drafts = readStored<Record<string, CompositeCart>>('outStoreBillInfo')!
  // Only the set stays with customer 1, and it shows as an empty `itemID`.
  expect(goodsIn(drafts['1']!)).toEqual([''])
  expect(goodsIn(drafts['2']!)).toEqual(['draft'])
})

test('without an answer, or when the user goes back before it, the bill stays with its customer', async () => {
  // The first request is answered and the second fails, both within one `reprice`: a half answer
  // must not change the bill.
  vi.mocked(rereadGoods).mockResolvedValueOnce([]).mockRejectedValueOnce(new Error()).mockResolvedValue([])
  const bill = open(FULL)
  const before = bill.cart.value
  const reprice = () => changeCustomer(bill, { id: '2', data: '' }, 'reprice')
  await expect(reprice()).rejects.toThrow()
  expect(bill.cart.value).toBe(before)
  const late = reprice()
  // Called before `late` is awaited, so the answer finds nobody waiting; the change then ends
  // without an error and without effect.
  giveUp()
  await late
  expect(bill.cart.value).toBe(before)
})

test('what was sent without an answer waits for its customer, with its mark', async () => {
  // The older draft has to give way to the bill that was sent, or `older` would come back at the
  // end.
  writeStored('outStoreBillInfo', { 1: { customerID: '1', saleItemList: [line('older')] } })
  const bill = open({ saleItemList: [line('a')] })
  bill.unanswered.value = '￥20'
  await changeCustomer(bill, { id: '3', data: '' }, 'empty')
  takeCustomer(bill, { id: '1', data: '' }, false)
  expect(goodsIn(bill.cart.value)).toEqual(['a'])
  expect(bill.unanswered.value).toBe('￥20')
})

test("a copy has today's materials, and today's price for what was promised, or stays as it was", async () => {
  const promised = line('a', { isLargess: 'F', cashBillId: 'WLHS1', salUnitPrice: 0, priceRatio: 0 })
  const bill = open({ saleItemList: [asSold(promised), line('b')], returnItemList: [line('a')] })
  const before = bill.cart.value
  const crate = { materialID: '1', investRecoverPrice: 20, itemQty: 1, itemUnitName: 'sal', materialQty: 1 }
  const goods = ['a', 'b'].map((itemID) => ({ itemID, salUnitPrice: 75, materialDetail: [crate] }))
  vi.mocked(rereadGoods).mockResolvedValueOnce([]).mockRejectedValueOnce(new Error())
  await expect(refreshCopy(bill)).rejects.toThrow()
  expect(bill.cart.value).toBe(before)

  vi.mocked(rereadGoods).mockResolvedValue(goods as unknown as Goods[])
  await refreshCopy(bill)
  const { saleItemList, materialAmtAll } = bill.cart.value
  // The promised goods now cost 75, so 2 make 150, while `b` keeps its 10 and makes 20. One crate
  // for each of the 4 units sold, at 20, makes 80; the return adds none.
  expect([saleItemList!.map(({ totalAmt }) => totalAmt), materialAmtAll]).toEqual([[150, 20], 80])
  expect(saleItemList![0]).not.toHaveProperty('cashBillId')
})

test('goods tell what lies of them from one day only', async () => {
  const [old, fresh] = ['2026-04-10', '2026-05-01']
  const dated = (productionDate?: string) => line('a', { productionDate, availableQty: 3 })
  const stocks = ({ cart }: ReturnType<typeof open>) =>
    cart.value.saleItemList!.map(({ availableQty }) => availableQty)
  vi.mocked(rereadGoods).mockResolvedValue([
    { itemID: 'a', productionDate: fresh, availableQty: 12 } as unknown as Goods,
  ])
  const bill = open({ saleItemList: [dated(old), dated(fresh)] })
  await changeCustomer(bill, { id: '2', data: '' }, 'reprice')
  // The answer is about the fresh day only. A new customer leaves the older goods their known 3,
  // whereas the copy below forgets that number.
  expect(stocks(bill)).toEqual([3, 12])
  await refreshCopy(bill)
  expect(stocks(bill)).toEqual([undefined, 12])
})

test('a copied promotion brings the materials of all its sets', async () => {
  const rule = {
    ...{ materialID: '1', investRecoverPrice: 20 },
    itemQty: 1,
    itemUnitName: 'sal',
    materialQty: 1,
  }
  // Today's plan, for one set: one unit, which brings one material at 20. The copied bill has 4
  // sets and no materials yet, so 80 is expected.
  const plan = { planID: 'p', planDesc: '', itemList: [line('a', { salUnitQty: 1, materialDetail: [rule] })] }
  vi.mocked(rereadPlans).mockResolvedValue([plan])
  const bill = open({
    saleItemList: [{ ...line(''), ...plan, qty: 4, itemList: [line('a', { salUnitQty: 4 })] }],
  })
  await refreshCopy(bill)
  expect(bill.cart.value).toMatchObject({ materialAmtAll: 80 })

  // Packaging that the user adds is paid for, however many sets there are then.
  const [copied] = bill.cart.value.saleItemList as PlanLine[]
  const [goods] = copied!.itemList
  const added = { materialID: '9', materialAttribute: PACKAGING, materialNum: 1 } as const
  const itemList = [{ ...goods!, materialDetail: [...goods!.materialDetail!, added] }]
  // Going from 4 sets to 5 works the materials out anew, and the packaging added by hand must come
  // through it as charged.
  const [changed] = withPlanMaterials(planLine({ ...copied!, itemList }, 5)).itemList
  expect(changed!.materialDetail!.map(isCharged)).toEqual([true, true])
})
