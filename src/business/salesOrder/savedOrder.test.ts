/*
 * Checks how a saved order gets into the cart, as a copy or as a delivery, and what becomes of
 * something that lies there already. Server calls, questions and navigation are mocked here, while
 * storage and the cart's modules are not. So the tests read the outcome from the stored
 * 'wareHouse' and 'orderList', and from what `emit` passes to the opened page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { checkCopy, fetchBill, listSavedLines, type SavedBill } from '@/api/bills'
import { listOrderLines } from '@/api/salesOrders'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { beginBill } from '@/use/classic/beginBill'
import { offerToResume } from '@/use/resumeOrder'
import { unansweredOrder } from '@/use/unansweredOrder'
import { changeDelivery, copySalesOrder } from './savedOrder'

// Mocked functions give undefined until a test sets an answer, so a question without one counts as
// closed and not as agreed to.
vi.mock('@/api/bills')
vi.mock('@/api/salesOrders')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')

const BEER = { itemID: '1', itemName: '啤酒', salUnitQty: 3, salUnitPrice: 2 }
const WATER = { itemID: '2', itemName: '水', salUnitQty: 1, salUnitPrice: 1 }
/**
 * detailList lacks the water on purpose: two lines in the cart show that they were fetched and not
 * taken from the bill.
 */
const BILL = {
  ...{ billNo: 'D1', billDate: '2026-05-01', customerID: '7', customerName: '好邻居', remark: '下午送' },
  ...{ salesmanID: '1002', salesmanName: '林小燕', vehicleID: '452', vehicleName: '闽D·5838' },
  ...{ currentWarehouseID: '401', currentWarehouseName: '总仓' },
  // Only what is in stock is shown.
  detailList: [BEER],
}
const order = (billType: string) => ({ ...BILL, billType }) as unknown as SavedBill
const cart = () => readStored<{ list: object[] }>('orderList')?.list

const emit = vi.fn()
// The reset also wipes answers, so the common ones are set after it. Stored entries would outlast
// a test and are removed by hand.
beforeEach(() => {
  vi.resetAllMocks()
  removeStored('wareHouse', 'orderList', 'billList')
  writeStored('userInfo', { id: '1002' })
  vi.mocked(navigateTo).mockResolvedValue({ emit, on: vi.fn(), onClose: vi.fn() })
  vi.mocked(listSavedLines).mockResolvedValue([BEER, WATER])
  vi.mocked(listOrderLines).mockResolvedValue([BEER, WATER])
})

// XSY gets its lines from listOrderLines and HDD from listSavedLines. Warehouse 452 is the
// vehicle; a copy would begin in 401.
test.each(['XSY', 'HDD'])('all of an order (%s) is delivered, from its vehicle', async (billType) => {
  await changeDelivery(order(billType))
  expect(cart()).toMatchObject([
    { itemID: '1', isOldBill: true, consignSalUnitQty: 3 },
    { itemID: '2', isOldBill: true, consignSalUnitQty: 1 },
  ])
  const isOrder = { billType, warehouseID: '452', customerID: '7', billNo: 'D1', isDelivery: true }
  expect(readStored('wareHouse')).toMatchObject({ ...isOrder, originSalesmanID: '1002' })
  expect(emit).toHaveBeenCalledWith('defaultParams', {
    ...isOrder,
    ...{ billDate: '2026-05-01', remark: '下午送', type: 2 },
  })
})

// Two refusals come first, one by the user and one by checkCopy, and both must leave the water in
// the cart and open nothing.
test('a copy begins in the warehouse of its user, unless it is refused or something unfinished is kept', async () => {
  writeStored('orderList', { list: [WATER] })
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await copySalesOrder(order('XTY'))
  vi.mocked(checkCopy).mockRejectedValueOnce(new Error())
  await expect(copySalesOrder(order('XTY'))).rejects.toThrow()
  expect([cart(), emit.mock.calls]).toEqual([[WATER], []])

  vi.mocked(confirm).mockResolvedValueOnce(true)
  await copySalesOrder(order('XTY'))
  expect(cart()).toMatchObject([{ billType: 'XTY' }, { billType: 'XTY' }])
  expect(emit).toHaveBeenCalledWith('defaultParams', {
    ...{ billType: 'XTY', warehouseID: '401', customerID: '7', remark: '下午送', type: 2 },
  })

  // Its lines don't slip into a new order for the same.
  const same = { warehouseID: '401', customerID: '7', billType: 'XTY', userID: '1002' }
  vi.mocked(confirm).mockResolvedValueOnce(false)
  expect([await offerToResume(() => true), await beginBill(same), cart()?.length]).toEqual([false, false, 2])
})

// The first delivery opens the cart once, and the noted 2 differs from the 3 ordered. Closing the
// question changes nothing, going on opens the cart again with its one line, and declining fetches
// both lines anew.
test('what a driver noted for an order and never sent can be taken up again', async () => {
  await changeDelivery(order('XSY'))
  writeStored('orderList', { list: [{ ...BEER, consignSalUnitQty: 2 }] })
  for (const [answer, lines, opened] of [
    [undefined, 1, 1],
    [true, 1, 2],
    [false, 2, 3],
  ] as const) {
    vi.mocked(confirm).mockResolvedValueOnce(answer)
    await changeDelivery(order('XSY'))
    expect([cart()?.length, emit.mock.calls.length]).toEqual([lines, opened])
  }
  // Call 1 is the resumed opening: built from the stored head, it must equal the first one.
  expect(emit.mock.calls[1]).toEqual(emit.mock.calls[0])
})

// D2 replaces the untouched D1 without a question. After that a changed quantity or a crate alone
// is enough to be asked about, and a refusal keeps D2 with the note.
test('what a driver noted gives way to another order only with his consent; a look at one is no note', async () => {
  const next = (billNo: string) => changeDelivery({ ...order('XSY'), billNo })
  await next('D1')
  await next('D2')
  expect(confirm).not.toHaveBeenCalled()
  const crates = { materialID: '201', itemQty: 1, materialNumRel: 3 }
  const [beer, water] = cart()!
  for (const noted of [{ consignSalUnitQty: 2 }, { materialDetail: [{ ...crates, materialNum: 1 }] }]) {
    writeStored('orderList', { list: [{ ...beer, ...noted }, water] })
    vi.mocked(confirm).mockResolvedValueOnce(false)
    await next('D3')
    expect(vi.mocked(confirm).mock.lastCall![0].text).toBe('好邻居有未提交的单据，继续将清空购物车。')
    // The empty object matches any line; it only makes sure that the second one is still there.
    expect([readStored('wareHouse'), cart()]).toMatchObject([{ billNo: 'D2' }, [noted, {}]])
  }
})

// With status B the delivery is still open: D2 brings up a question, which has no answer here, and
// D1 stays. With D the old delivery is ended first, so D2 begins and the count of questions stays
// at 1.
test('a delivery without an answer is asked about until its order tells that the customer has the goods', async () => {
  await changeDelivery(order('XSY'))
  writeStored('orderList', { list: [{ ...BEER, consignSalUnitQty: 2 }] })
  unansweredOrder('D1').value = '好邻居 ￥4'
  for (const [billStatus, begun, questions] of [
    ['B', 'D1', 1],
    ['D', 'D2', 1],
  ] as const) {
    vi.mocked(fetchBill).mockResolvedValueOnce({ billStatus })
    await changeDelivery({ ...order('XSY'), billNo: 'D2' })
    expect(readStored('wareHouse')).toMatchObject({ billNo: begun })
    expect(confirm).toHaveBeenCalledTimes(questions)
  }
  expect(unansweredOrder('D1').value).toBeUndefined()
})
