/*
 * Takes orders from saving to delivery through a driver's and the boss's phone, and checks book,
 * stock and crates on the way. Carts are worked out with the app's own functions: setsOf,
 * settledLine and withItsMaterials shape an entry, counted turns entries into an amount and a
 * saleList, and entriesOf turns a saved order back into entries. The server is shared by the
 * tests, so they compare with figures read beforehand. ordersIn and setStatus put an order
 * straight into the state that a test needs.
 */
import { beforeAll, expect, test } from 'vitest'
import { counted, type CartEntry, type PromotionSet } from '@/domain/classic/cart'
import { settledLine, type ClassicLine } from '@/domain/classic/line'
import { withItsMaterials } from '@/domain/classic/materials'
import { entriesOf } from '@/domain/classic/saved'
import { setsOf } from '@/domain/classic/sets'
import { isBestseller } from './company/goods.ts'
import { materialRules, type Promise as Promised } from './company/materials.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

let server: DemoServer
let driver: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  driver = await phoneOf(server, 'driver')
  // Writes two years of bills, which would be on the first test's time.
  void server.company.book
}, 60_000)

/**
 * Looks the new orders up in the book itself, so their billStatus follows later requests.
 */
const ordersIn = async (state: string, orders: number) => {
  const { data } = await driver('/demo/control', { orders, state, billType: 'XSY' })
  return (data as string[]).map((billNo) => server.company.book.billWith(billNo)!)
}

test('an order is delivered one box short, for cash, and only once', async () => {
  const { book, goods, stock } = server.company
  const item = goods.find(isBestseller)!
  const [order] = await ordersIn('B', 1)
  const { billNo, billType, customerID, outWarehouseID } = order!
  const state = () => [stock.qtyOf(outWarehouseID!, item), book.balanceOf(customerID!).arrearAmt]
  const payAmt = 4 * item.salUnitPrice
  // 5 boxes are ordered and 4 delivered; the price of 4 is what has to be paid.
  const line = { itemID: item.itemID, isLargess: 'Z', isDelivery: true, salUnitQty: 5, consignSalUnitQty: 4 }
  const prices = { salUnitPrice: item.salUnitPrice, consignSalUnitPrice: item.salUnitPrice }
  const deliver = (paid: number) =>
    driver('/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html', {
      ...{ billNo, billType },
      headInfo: JSON.stringify({ cashsPayAmt: paid, othersPayAmt: 0, payAmt: paid, discountAmt: 0 }),
      itemList: JSON.stringify([{ ...line, ...prices }]),
      brandArrearAndPrepayList: '',
    })

  const before = state()
  // One cent too much is refused before anything moves: status, stock and debt are as they were.
  expect((await deliver(payAmt + 0.01)).code).not.toBe(0)
  expect([order!.billStatus, ...state()]).toEqual(['B', ...before])

  const { data, message } = await deliver(payAmt)
  expect([message, data?.billType]).toEqual(['操作成功', 'XSD'])
  // The stock falls by the 4 boxes that were handed over, not by 5, and the debt stays since the
  // cash covers the whole sum.
  const after = [before[0]! - 4 * item.salUnitConversion, before[1]]
  expect([order!.billStatus, ...state()]).toEqual(['C', ...after])
  expect(book.billWith(data.billNo)).toMatchObject({ payAmt, totalAmt: payAmt })

  expect((await deliver(payAmt)).message).toContain('不能发货')
  expect(state()).toEqual(after)
})

test('a tab counts owed goods, but adds up only what is paid', async () => {
  const sums = async () => {
    const asked = { billType: 'XSY', beginDate: server.company.today }
    const { billNum, totalAmt } = (await driver('customervisit/selectHeadOrderReportTotal.html', asked)).data
    return [billNum, totalAmt]
  }
  const [count, total] = await sums()
  const [order] = await ordersIn('A', 1)
  await driver('/demo/control', { orders: 1, state: 'A', billType: 'HDD' })
  // Both orders are counted, but the HDD order adds nothing to the sum. closeTo allows for the
  // tiny error of adding fractions in binary.
  expect(await sums()).toEqual([count + 2, expect.closeTo(total + order!.totalAmt)])
})

test('goods that a driver added stand in the order with what was delivered, but in no copy of it', async () => {
  const [item, other] = server.company.goods.filter(isBestseller)
  const [order] = await ordersIn('B', 1)
  const { billNo, billType } = order!
  const line = { isLargess: 'Z', isDelivery: true, salUnitPrice: 10 }
  const { data: opened } = await driver('billdetail/selectBillDetail.html', { billNo, billType })
  // The driver is told the stock of this place.
  const lying = () => server.company.stock.qtyOf(opened.vehicleID, other!)
  const before = lying()
  // The 5 ordered boxes are delivered for 50, and 2 boxes of goods that the order doesn't have are
  // added for 20.
  const { message } = await driver('/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html', {
    ...{ billNo, billType },
    headInfo: JSON.stringify({ cashsPayAmt: 70, payAmt: 70 }),
    itemList: JSON.stringify([
      { ...line, itemID: item!.itemID, consignSalUnitQty: 5 },
      { ...line, itemID: other!.itemID, consignSalUnitQty: 2 },
    ]),
  })
  expect(message).toBe('操作成功')
  expect(lying()).toBe(before - 2 * other!.salUnitConversion)
  const { data } = await driver('billdetail/selectBillDetail.html', { billNo, billType })
  // The added line has 0 ordered and 0 in amt; what was delivered of it stands in the consign
  // fields alone.
  expect(data).toMatchObject({
    consignAmt: 70,
    detailList: [
      { salUnitQty: 5, consignTotalAmt: 50 },
      { itemID: other!.itemID, salUnitQty: 0, amt: 0, consignSalUnitQty: 2, consignTotalAmt: 20 },
    ],
  })
  // A copy starts from what was ordered, so the added line has to be left out.
  const copy = await driver('billdetail/selectSalOrderDetail.html', { billNo, billType })
  expect(copy.data.detailList).toHaveLength(1)
})

test('three sets of a promotion are ordered, and two are delivered at their price', async () => {
  const { book, customers, warehouses } = server.company
  const office = await phoneOf(server, 'boss')
  const head = { customerID: customers[0]!.customerID, warehouseID: warehouses[0]!.warehouseID }
  const plans = await office('mobile/enterSearch/selectPromotionPlanListNew.html', head)
  const ordered = counted([setsOf(plans.data[0], 3)])
  const { data: saved } = await office('/Account/salOrderMobile/addSalOrderForMobile.html', {
    ...head,
    billType: 'A',
    totalAmt: ordered.amt,
    itemList: JSON.stringify(ordered.saleList),
  })
  const order = book.billWith(saved.billNo)!
  book.setStatus(order, 'B')

  const { data } = await office('billdetail/selectSalOrderDetail.html', saved)
  // The saved lines are gathered into the set that they came from, so changing the count from 3 to
  // 2 changes them together.
  const [sets] = entriesOf(data.detailList, { isDelivery: true })
  const { amt, saleList } = counted([setsOf(sets as PromotionSet, 2)])
  const { message } = await office('/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html', {
    ...saved,
    headInfo: JSON.stringify({ cashsPayAmt: amt, payAmt: amt }),
    itemList: JSON.stringify(saleList),
  })
  // The amount has to follow the number of sets: two of three cost two thirds of what was ordered.
  expect([message, amt]).toEqual(['操作成功', (ordered.amt / 3) * 2])
  // Comparing with a list as long as the order's lines also makes sure that none was dropped or
  // added.
  expect(order.delivery!.lines.map(({ plan }) => plan?.sets)).toEqual(order.lines.map(() => 2))
})

test('several orders are taken together or not at all', async () => {
  const orders = [...(await ordersIn('A', 2)), ...(await ordersIn('B', 1))]
  // The page takes several numbers as one text with commas between; warehouseID stays undefined
  // where no vehicle is chosen.
  const take = (taken: typeof orders, warehouseID?: string) =>
    driver('/Account/salOrderForMobile/updateDeliveryOrderForMobile.html', {
      warehouseID,
      billNo: taken.map(({ billNo }) => billNo).join(),
    })
  // The third order is already in state B and can't be accepted, so the two in A must stay there
  // too.
  expect((await take(orders)).message).toContain('不能接单')
  expect(orders.map(({ billStatus }) => billStatus)).toEqual(['A', 'A', 'B'])
  // The warehouse that the goods come from is not this driver's vehicle, so the request is refused
  // even though both orders could be accepted.
  expect((await take(orders.slice(0, 2), orders[0]!.outWarehouseID)).message).toContain('自己的车辆')
  expect(orders.map(({ billStatus }) => billStatus)).toEqual(['A', 'A', 'B'])
  expect((await take(orders.slice(0, 2))).code).toBe(0)
  expect(orders.map(({ billStatus }) => billStatus)).toEqual(['B', 'B', 'B'])
})

test('crates are promised as they were set by hand, and go with what is handed over', async () => {
  const { customers, goods, materials, warehouses, book } = server.company
  const office = await phoneOf(server, 'boss')
  const { customerID } = customers[0]!
  const beer = goods.find(({ smallTypeName }) => smallTypeName === '啤酒')!
  const [crate] = materialRules(beer)
  // 4 boxes with just 1 crate: a number set by hand, which has to survive saving and reading back.
  const line = { ...beer, salUnitQty: 4, isLargess: 'Z', materialDetail: [{ ...crate, materialNum: 1 }] }
  const head = { billType: 'A', customerID, warehouseID: warehouses[0]!.warehouseID }
  const { data: saved, message } = await office('/Account/salOrderMobile/addSalOrderForMobile.html', {
    ...{ ...head, totalAmt: 4 * beer.salUnitPrice },
    itemList: JSON.stringify([line]),
  })
  expect(message).toBe('操作成功')
  const { data } = await office('billdetail/selectSalOrderDetail.html', saved)
  const cratesOf = (entry: CartEntry) => (entry as ClassicLine).materialDetail![0]!.materialNum
  const [whole] = entriesOf(data.detailList, { isDelivery: true }).map((entry) => withItsMaterials(entry))
  // The entry as it was is passed along with the changed one. Once 3 boxes are handed over, the
  // number set by hand no longer holds and the crates follow the boxes: 1 becomes 3.
  const three = withItsMaterials(settledLine({ ...(whole as ClassicLine), consignSalUnitQty: 3 }), whole)
  expect([whole!, three].map(cratesOf)).toEqual([1, 3])

  const held = materials.held(customerID, crate!.materialID)
  book.setStatus(book.billWith(saved.billNo)!, 'B')
  const { amt, saleList } = counted([three])
  await office('/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html', {
    ...saved,
    headInfo: JSON.stringify({ cashsPayAmt: amt, payAmt: amt }),
    itemList: JSON.stringify(saleList),
  })
  // The customer gets the 3 crates of what was handed over, not the 1 of the order.
  expect(materials.held(customerID, crate!.materialID)).toBe(held + 3)
})

test('no more promised goods are ordered than are left', async () => {
  const { customers, materials, warehouses, book } = server.company
  const office = await phoneOf(server, 'boss')
  const { customerID } = customers.find((each) => materials.promisedTo(each.customerID).length)!
  // qty is in the smallest unit, which is why the orders below are given as invUnitQty.
  const [{ goods, billNo: cashBillId, qty }] = materials.promisedTo(customerID) as [Promised]
  const order = (invUnitQty: number) =>
    office('/Account/salOrderMobile/addSalOrderForMobile.html', {
      ...{ billType: 'A', customerID, warehouseID: warehouses[0]!.warehouseID, totalAmt: 0 },
      itemList: JSON.stringify([{ itemID: goods.itemID, isLargess: 'F', cashBillId, invUnitQty }]),
    })
  expect((await order(qty + 1)).message).toContain('兑付数量大于剩余数量')
  // The refused order holds nothing back, so the full quantity can still be ordered.
  const { data } = await order(qty)
  // In status A nothing has been delivered yet, but the order already uses up the promise.
  expect(book.billWith(data.billNo)!.billStatus).toBe('A')
  // Another order would find nothing at the door.
  expect((await order(1)).message).toContain('兑付数量大于剩余数量')
})
