import { beforeAll, expect, test } from 'vitest'
import { counted, type PromotionSet } from '@/domain/classic/cart'
import { entriesOf } from '@/domain/classic/saved'
import { setsOf } from '@/domain/classic/sets'
import { isBestseller } from './company/goods.ts'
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
  expect((await deliver(payAmt + 0.01)).code).not.toBe(0)
  expect([order!.billStatus, ...state()]).toEqual(['B', ...before])

  const { data, message } = await deliver(payAmt)
  expect([message, data?.billType]).toEqual(['操作成功', 'XSD'])
  const after = [before[0]! - 4 * item.salUnitConversion, before[1]]
  expect([order!.billStatus, ...state()]).toEqual(['C', ...after])
  expect(book.billWith(data.billNo)).toMatchObject({ payAmt, totalAmt: payAmt })

  expect((await deliver(payAmt)).message).toContain('不能发货')
  expect(state()).toEqual(after)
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
  const [sets] = entriesOf(data.detailList, { isDelivery: true })
  const { amt, saleList } = counted([setsOf(sets as PromotionSet, 2)])
  const { message } = await office('/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html', {
    ...saved,
    headInfo: JSON.stringify({ cashsPayAmt: amt, payAmt: amt }),
    itemList: JSON.stringify(saleList),
  })
  expect([message, amt]).toEqual(['操作成功', (ordered.amt / 3) * 2])
  expect(order.delivery!.lines.map(({ plan }) => plan?.sets)).toEqual(order.lines.map(() => 2))
})

test('several orders are taken together or not at all', async () => {
  const orders = [...(await ordersIn('A', 2)), ...(await ordersIn('B', 1))]
  const take = (taken: typeof orders, warehouseID?: string) =>
    driver('/Account/salOrderForMobile/updateDeliveryOrderForMobile.html', {
      warehouseID,
      billNo: taken.map(({ billNo }) => billNo).join(),
    })
  expect((await take(orders)).message).toContain('不能接单')
  expect(orders.map(({ billStatus }) => billStatus)).toEqual(['A', 'A', 'B'])
  expect((await take(orders.slice(0, 2), orders[0]!.outWarehouseID)).message).toContain('自己的车辆')
  expect(orders.map(({ billStatus }) => billStatus)).toEqual(['A', 'A', 'B'])
  expect((await take(orders.slice(0, 2))).code).toBe(0)
  expect(orders.map(({ billStatus }) => billStatus)).toEqual(['B', 'B', 'B'])
})
