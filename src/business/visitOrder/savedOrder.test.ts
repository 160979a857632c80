/*
 * Puts saved orders back into the entry carts, as edits and as copies, and checks what the carts,
 * the storage and the sent order then hold. An edit or a copy is placed first, then a cart is
 * loaded for the same menu, as the entry page would do. Several tests lay one order over another
 * and end the upper one, to see that the lower one comes back unharmed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { OrderDetail } from '@/api/visitOrders'
import { changeCustomer, takeCustomer } from '@/components/bill/entry/changeCustomer'
import type { BillLine } from '@/domain/bill/line'
import { toast } from '@/platform/feedback'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { useBackOrderCart, useOrderCart, type OrderCart } from './cart'
import { copyOrder, editOrder } from './savedOrder'
import { sentOrder } from './sentOrder'

// A menu of 0 makes copyOrder fall back to the first menu of the order's type, 84 here; undefined
// would end the copy.
vi.mock('@/api/bills', () => ({ fetchCopyMenu: async () => 0 }))
vi.mock('@/runtime/modal', () => ({ confirm: vi.fn() }))
vi.mock('@/platform/feedback', () => ({ toast: vi.fn() }))
vi.mock('@/runtime/navigation', () => ({ navigateTo: vi.fn(), pageStack: () => [] }))

const line = (itemID: string, more: object = {}): BillLine => ({
  itemID,
  itemName: '',
  billType: '',
  invUnitQty: 6,
  invUnitPrice: 1,
  ...more,
})
const group = (billPromotionType: string, ...itemDetail: object[]) => ({ billPromotionType, itemDetail })
/**
 * The exchange stands before the sale on purpose: lines must be sorted by their type and not by
 * their place. The second sale line is a promotion, three sets of plan 9 with their goods in
 * `detail`.
 */
const SAVED = {
  billNo: 'FX1',
  billType: 'FX',
  id: '1',
  customerID: '7',
  itemDetail: [
    group('XH', line('x')),
    group('XS', line('redeemed', { isLargess: 'F' }), {
      planID: '9',
      planTotalAmt: 2,
      groupCount: 3,
      detail: [line('a')],
    }),
  ],
} as unknown as OrderDetail

const begun = { customerID: '7', saleItemList: [line('begun')] }
/**
 * Names a promotion by its plan and other goods by item and gift mark, so one list shows what was
 * kept, dropped or changed: 'redeemed F', '9', 'begun'.
 */
const goodsIn = ({ saleItemList = [], itemList = [] }: OrderCart = {}) =>
  [...saleItemList, ...itemList].map(
    ({ itemID, planID, isLargess }) => planID ?? `${itemID} ${isLargess ?? ''}`.trim(),
  )
/**
 * Menu 84 is no order on a visit, so its open order lies in this record and its drafts, by
 * customer, in the one below.
 */
const stored = () => readStored<OrderCart>('promotionInfo')
const drafts = () => readStored<Record<string, OrderCart>>('outStorePromotionInfo') ?? {}

beforeEach(() => {
  removeStored('promotionInfo', 'outStorePromotionInfo', 'orderMeetBackInfo')
  vi.mocked(confirm).mockReset()
  vi.mocked(toast).mockReset()
})

test.each(['keepDraft', 'finish'] as const)(
  'an edit holds every line, and after %s gives back what was begun',
  async (end) => {
    writeStored('promotionInfo', begun)
    // The draft belongs to customer 7, as the edited order does, so an edit stored like an
    // ordinary draft would overwrite it.
    writeStored('outStorePromotionInfo', { 7: begun })
    await editOrder(SAVED)
    const bill = useOrderCart(84)
    bill.load()
    expect(bill.cart.value.billNo).toBe('FX1')
    expect(goodsIn(bill.cart.value)).toEqual(['redeemed F', '9'])
    // Saved were the goods of three sets.
    const [goods] = bill.cart.value.saleItemList![1]!.itemList as BillLine[]
    // Six pieces for three sets are two a set, which is what `invUnitQtyOld` holds.
    expect(goods).toMatchObject({ invUnitQty: 6, invUnitQtyOld: 2 })
    // Emptied before it ends, so that an empty cart written back over the begun order would show.
    bill.clear()
    bill[end]()
    expect(goodsIn(stored())).toEqual(['begun'])
    expect(goodsIn(drafts()['7'])).toEqual(['begun'])
  },
)

test('an edit goes on after a copy above it, and then the copy lies where it lay', async () => {
  await editOrder(SAVED)
  const edit = useOrderCart(84)
  edit.load()
  await copyOrder({ ...SAVED, customerID: '8' })
  const copy = useOrderCart(84)
  copy.load()
  copy.keepDraft()
  // Loading again must bring the edit back over the copy, though both use the same record.
  edit.load()
  expect(edit.cart.value).toMatchObject({ billNo: 'FX1', customerID: '7' })
  expect(goodsIn(stored())).toEqual(['redeemed F', '9'])
  // With the edit gone, the copy for customer 8 is the open order again.
  edit.finish()
  expect(stored()).toMatchObject({ customerID: '8' })
})

test('a copy is a new order without promotions; it replaces a begun one only when the user agrees', async () => {
  writeStored('outStorePromotionInfo', { 7: begun })
  // After its reset confirm answers undefined, so this first copy is refused and nothing is
  // stored.
  await copyOrder(SAVED)
  expect(stored()).toBeUndefined()
  vi.mocked(confirm).mockResolvedValue(true)
  await copyOrder(SAVED)
  // Plan 9 is left out, and the promised line becomes an ordinary one: 'F' turns into 'Z'.
  expect(goodsIn(stored())).toEqual(['redeemed Z'])
  expect(stored()).not.toHaveProperty('billNo')
})

// The first order has just the exchange group and so no promotion: its '5' is kept as the number
// 5, without a toast. The second holds plan 9, which sets the amount to 0 and tells the user once.
test.each([
  ['keeps what was left off it', [SAVED.itemDetail![0]!], 5],
  ['gives up what was left off with the promotions', SAVED.itemDetail!, 0],
])('the copy of an order %s', async (_, itemDetail, discountAmt) => {
  await copyOrder({ ...SAVED, discountAmt: '5', itemDetail })
  expect(stored()).toMatchObject({ discountAmt })
  expect(toast).toHaveBeenCalledTimes(discountAmt ? 0 : 1)
})

test.each(['keep', 'empty', 'no lines'] as const)(
  "what one customer was let off, and how he pays, isn't for another one (%s)",
  async (how) => {
    // An edit is needed here, because a copy doesn't take over the way of payment.
    await editOrder({ ...SAVED, discountAmt: '5', paymentTypeDesc: '现结' })
    const bill = useOrderCart(84)
    bill.load()
    if (how === 'no lines') bill.setLines({ list: 'exchangeItemList' }, [])
    const next = { id: '8', data: '好邻居' }
    // When takeCustomer doesn't settle the change itself, changeCustomer carries it out in the way
    // that was chosen.
    if (!takeCustomer(bill, next, false)) await changeCustomer(bill, next, how as 'keep')
    expect(bill.cart.value).toMatchObject({ customerID: '8', discountAmt: 0, paymentTypeDesc: undefined })
    expect(toast).toHaveBeenCalledWith('原优惠金额已取消')
  },
)

test('an owed order that is edited lies over the one that was begun for its customer', async () => {
  // Owed orders have no record for the open one, just drafts by customer, which is why `load` is
  // told whose order to open.
  writeStored('orderMeetBackInfo', { 7: { customerID: 7, itemList: [line('begun')] } })
  // The type 'DH' is needed on the order, to choose its place, and on the group, as lines of other
  // types find no list there.
  const saved = { ...SAVED, billNo: 'DH1', billType: 'DH', itemDetail: [group('DH', line('owed'))] }
  await editOrder(saved as unknown as OrderDetail)
  const bill = useBackOrderCart(98)
  bill.load('7')
  expect(goodsIn(bill.cart.value)).toEqual(['owed'])
  // Ends the edit, so that the same `load` finds the begun order again, which has no number.
  bill.keepDraft()
  bill.load('7')
  expect(bill.cart.value.billNo).toBeUndefined()
  expect(goodsIn(bill.cart.value)).toEqual(['begun'])
})

// The columns are the menu, the number of a saved order and the visit expected after loading. The
// visit stays if the order has a number or the menu is 99; otherwise it is taken off.
test.each([
  ['from the work-bench begins a visit no more', 98, undefined, undefined],
  ['goes on during its visit', 99, undefined, 'V1'],
  ['that is saved stays with its visit', 98, 'DH1', 'V1'],
])('an owed order %s', (_, menuID, billNo, shopSalesBillNo) => {
  // As a killed app has left it.
  const left = { customerID: 7, shopSalesBillNo: 'V1', billNo, itemList: [line('owed')] }
  writeStored('orderMeetBackInfo', { 7: left })
  const bill = useBackOrderCart(menuID)
  bill.load('7')
  expect(bill.cart.value.shopSalesBillNo).toBe(shopSalesBillNo)
})

test('an order is sent with the goods of its promotions, and nothing that is only for the phone', async () => {
  await editOrder(SAVED)
  const bill = useOrderCart(84)
  bill.load()
  bill.unanswered.value = '￥6'
  const sent = sentOrder(bill.cart.value)
  expect(sent).toMatchObject({ billNo: 'FX1', promotionType: 'AC', totalAmtAll: 6 })
  // The 12 sold are 6 redeemed and the 6 in the promotion; with 6 exchanged that makes 18 in all.
  expect(sent).toMatchObject({ invSale: 12, invExchange: 6, billInvQty: 18 })
  // Exactly three rows: the promotion gives way to its goods, which carry its plan and number of
  // sets, and the sale now comes before the exchange.
  expect(sent.itemList).toMatchObject([
    { itemID: 'redeemed', lineNum: 1 },
    { itemID: 'a', planID: '9', groupCount: 3, invUnitQty: 6, billPromotionType: 'XS' },
    { itemID: 'x', billPromotionType: 'XH' },
  ])
  for (const field of ['former', 'unanswered', 'saleItemList', 'warehouseID'])
    expect(sent).not.toHaveProperty(field)
})

test('the warehouse of an owed order may be chosen before its customer', () => {
  const bill = useBackOrderCart(98)
  bill.load()
  bill.change({ warehouseID: '3' })
  // The page is shown again after each chooser.
  bill.load()
  // No customer is known at either `load`, so the second one must find the cart as it was and not
  // begin a blank one.
  expect(bill.cart.value.warehouseID).toBe('3')
})
