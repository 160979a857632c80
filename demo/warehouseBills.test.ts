/*
 * Follows goods through orders, warehouse bills, loading, signing and transfers, and compares the
 * stock and the state of the bills after the steps. The calls are made by the phones of the boss
 * and the keeper, the results are mostly read from the company itself. One server serves the tests
 * in turn, so bills and stock of an earlier test are still there in a later one. For the sets of a
 * promotion, the app's own functions build what is sent, so both sides are tried together.
 */
import { beforeAll, expect, test } from 'vitest'
import { OUTBOUND } from '@/business/warehouseBill/kinds'
import { sentRows, waitingRows } from '@/business/warehouseBill/rows'
import { movedPlan, type MovedPlan } from '@/domain/bill/movedLine'
import { isBestseller } from './company/goods.ts'
import { postBills } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

let server: DemoServer
let keeper: Awaited<ReturnType<typeof phoneOf>>
let boss: typeof keeper
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  ;[boss, keeper] = [await phoneOf(server, 'boss'), await phoneOf(server, 'keeper')]
  void server.company.book
}, 60_000)

const STOCK = 'mobileInvOutInHead/'
const ORDERS = 'mobileSalOrderPromotion/'

test('goods follow an order from the shelf onto the vehicle, to the customer and back, and each step can be undone', async () => {
  const { company } = server
  const goods = company.goods.find(isBestseller)!
  const [house, branch] = [company.warehouses[0]!, company.warehouses[1]!]
  const driver = company.staff.find(({ userTypeCode }) => userTypeCode === '003')!
  // A vehicle is a warehouse too, tied to its driver by `salesmanID`, so goods on it count as
  // stock of their own.
  const vehicle = company.warehouses.find(({ salesmanID }) => salesmanID === driver.id)!
  const places = [house, vehicle, branch].map(({ warehouseID }) => warehouseID)
  const boxes = () => places.map((id) => company.stock.qtyOf(id, goods) / goods.salUnitConversion)
  const before = boxes()
  // The change since the start in boxes, in the order house, vehicle, branch: [-4, 4, 0] means
  // that four boxes went from the house onto the vehicle. Rounding removes the noise of dividing
  // by the box size.
  const moved = () => boxes().map((qty, at) => Math.round((qty - before[at]!) * 100) / 100)

  const { data: saved } = await boss(`${ORDERS}saveOrderPromotion`, {
    customerID: company.customers[0]!.customerID,
    saleWarehouseID: house.warehouseID,
    billOrderStatus: 'B',
    itemList: [{ itemID: goods.itemID, billPromotionType: 'XS', salUnitQty: 5, salUnitPrice: 10 }],
  })
  const order = company.book.billWith(saved.billNo)!
  const { billNo } = company.warehouseBills.of(order)!
  const { data: bill } = await keeper(`${STOCK}selectBillDetail`, { billNo, billType: 'CK' })
  // Five boxes were ordered but only four leave, so the steps after this one must go by the issued
  // quantity and not by the order.
  const detailList = [
    { ...bill.detail[0], outWarehouseSalNumber: 4, outWarehouseMidNumber: 0, outWarehouseInvNumber: 0 },
  ]
  const issue = () => keeper(`${STOCK}mobileSingleOutWarehouse`, { billNo, detailList })
  expect(await issue()).toMatchObject({ code: 0 })
  expect([moved(), order.billStatus]).toEqual([[-4, 0, 0], 'C'])
  expect((await issue()).message).toContain('已出库，不能出库')

  const run = { vehicleID: vehicle.warehouseID, deliverUserID: driver.id, exitWarehouseType: 1 }
  const load = (warehouseID: string) =>
    keeper(`${STOCK}mobileBatchOutWarehouse`, { ...run, billNos: [billNo], warehouseID })
  // The bill belongs to the house. Loading it from the branch has to fail without moving anything,
  // which the check after the proper loading confirms.
  expect((await load(branch.warehouseID)).message).toContain('不属于所选出货仓库')
  expect(await load(house.warehouseID)).toMatchObject({ code: 0 })
  expect([moved(), order.billStatus]).toEqual([[-4, 4, 0], 'D'])
  expect((await load(house.warehouseID)).message).toContain('不能装车')

  // Steps are taken back in reverse order: first the loading, which returns the boxes to the state
  // of issued but on no vehicle, then the issue, which puts them back on the shelf.
  const undo = (path: string) => boss(ORDERS + path, { billNos: [saved.billNo] })
  await undo('revocationLoad')
  expect(moved()).toEqual([-4, 0, 0])
  await undo('updateBatchRevocationOutWarehouse')
  expect(moved()).toEqual([0, 0, 0])
  await issue()
  await load(house.warehouseID)

  // He pays for what came, and refuses it when it comes again.
  await boss(`${STOCK}mobileBatchSignIn`, { billNos: [saved.billNo], isPayAmt: '1' })
  // Four boxes at 10 make 40. The fifth was ordered but never came, so it is not paid for.
  expect([moved(), order.delivery!.payAmt]).toEqual([[-4, 0, 0], 40])
  await undo('updateBatchRevocationSign')
  expect(moved()).toEqual([-4, 4, 0])
  await boss(`${ORDERS}mobileBatchRefuseSignIn`, { billNos: [saved.billNo] })
  // A refusal alone moves nothing: the boxes stay on the vehicle, and an inbound bill `RK` is
  // written. Only when the keeper books that bill do they reach a warehouse, here the branch and
  // not the house that they came from.
  const back = company.warehouseBills.of(order, 'RK')!
  expect(moved()).toEqual([-4, 4, 0])
  await keeper(`${STOCK}mobileBatchInWarehouse`, {
    billNos: [back.billNo],
    warehouseID: branch.warehouseID,
  })
  expect(moved()).toEqual([-4, 0, 4])
  // Once the returned goods are booked in, the refusal can no longer be undone, and the failed try
  // leaves state and stock as they were.
  expect((await undo('updateBatchRevocationSign')).message).toContain('已入库')
  expect([order.billStatus, moved()]).toEqual(['E', [-4, 0, 4]])
})

test('sets of a promotion leave whole, or not at all', async () => {
  const { company } = server
  const { planID, items } = company.plans[0]!
  const issue = async (isAll: boolean) => {
    // Orders two sets, so the quantities of each item are doubled: three boxes in a set become six
    // in the line.
    const { data: saved } = await boss(`${ORDERS}saveOrderPromotion`, {
      customerID: company.customers[0]!.customerID,
      saleWarehouseID: company.warehouses[0]!.warehouseID,
      billOrderStatus: 'B',
      itemList: items.map(({ goods, prices, isLargess, salUnitQty, invUnitQty }) => ({
        ...{ itemID: goods.itemID, ...prices, isLargess, billPromotionType: 'XS', planID, groupCount: 2 },
        ...{ salUnitQty: 2 * salUnitQty, invUnitQty: 2 * invUnitQty },
      })),
    })
    const outbound = company.warehouseBills.of(company.book.billWith(saved.billNo)!)!
    const { billNo } = outbound
    const { data: bill } = await keeper(`${STOCK}selectBillDetail`, { billNo, billType: 'CK' })
    const [plan] = waitingRows(bill)
    // `isAll` decides whether the plan's row moves with its sets or with none. The quantities of
    // the single items follow from the sets.
    const detailList = sentRows([movedPlan(plan as MovedPlan, OUTBOUND.move, isAll)], false)
    expect(await keeper(`${STOCK}mobileSingleOutWarehouse`, { billNo, detailList })).toMatchObject({
      code: 0,
    })
    return outbound.moved.map((line) => [line.plan!.sets, line.salUnitQty, line.invUnitQty])
  }
  expect(await issue(true)).toEqual(items.map((item) => [2, 2 * item.salUnitQty, 2 * item.invUnitQty]))
  // Sending no set is accepted as well, with code 0, and then each line of the plan stands at
  // zero.
  expect(await issue(false)).toEqual(items.map(() => [0, 0, 0]))
})

test('the past month has bills of every source, and what waits is there', async () => {
  const list = async (path: string, query: object) =>
    (await keeper(STOCK + path, { size: -1, ...query })).data.records as Record<string, string>[]
  const old = await list('selectInvOutList', { billStatus: ['B', 'C'], dateType: 'D' })
  expect(new Set(old.map(({ sourceBillType }) => sourceBillType))).toEqual(
    new Set(['FX', 'DH', 'HDD', 'JOD', 'FOD']),
  )
  expect((await list('selectInvInList', { billStatus: ['B'] })).length).toBeGreaterThan(0)
  const waiting = await list('selectInvOutList', { billStatus: ['A'] })
  const { message } = await keeper(`${STOCK}mobileBatchOutWarehouse`, {
    exitWarehouseType: 2,
    billNos: waiting.map(({ billNo }) => billNo),
  })
  // The length is checked along with the message, since a batch without bills would prove nothing
  // about the ones that wait.
  expect([waiting.length > 0, message]).toEqual([true, '操作成功'])
})

test('an order of the past can be taken back, and signed for again', async () => {
  const { book, warehouseBills } = server.company
  // Looks for a signed order whose delivery left no debt and used no prepayment, so that only the
  // payment stands behind it.
  const { order } = warehouseBills.bills.find(
    ({ order: { billType, billStatus, delivery } }) =>
      billType === 'FX' && billStatus === 'E' && delivery && !delivery.arrearAmt && !delivery.prePayAmt,
  )!
  const billNos = [order.billNo]
  const { billNo } = order.delivery!
  await boss('checkoutMobile/payAndBillBySalesman', { billType: 'B', operateType: 'B', idList: [billNo] })
  await boss(`${ORDERS}updateBatchRevocationSign`, { billNos })
  // Taking the signature back returns the order to `D`, the state of a loaded one, from which it
  // can be signed for again.
  expect(book.billWith(order.billNo)!.billStatus).toBe('D')
  expect(await boss(`${STOCK}mobileBatchSignIn`, { billNos, isPayAmt: '1' })).toMatchObject({ code: 0 })
})

test('a transfer is warned of once it is booked, and is found by who wrote it for somebody else', async () => {
  const { company } = server
  const goods = company.goods.find(isBestseller)!
  const [out, into] = company.warehouses.filter(({ warehouseType }) => warehouseType === 'A')
  const houses = { outWarehouseID: out!.warehouseID, inWarehouseID: into!.warehouseID }
  const { data } = await keeper('/Account/invWarehouseMobile/addInvMoveForMobile.html', {
    ...{ ...houses, salesmanID: '1002' },
    itemList: JSON.stringify([{ itemID: goods.itemID, salUnitQty: 1, salUnitPrice1: 50 }]),
  })
  const warning = async () => (await keeper('mobileInvMoveHead/isRepetitionWarehouse', houses)).data
  // The transfer is written but not booked yet, so it must not be in the warning. It appears only
  // after the boss has booked it.
  expect(await warning()).not.toContain(data.billNo)
  await boss('/Account/invWarehouseMobile/updateRecord.html', { ...data, ...houses })
  expect(await warning()).toContain(data.billNo)

  const asked = { billType: 'DBD', beginDate: company.today, billNoNew: data.billNo }
  company.settings.isOnlyOneselfBill = 'Y'
  const found = await keeper('customervisit/selectHeadOrderReport.html', asked)
  // Set back before the check, so that a failing expectation does not leave the setting on for the
  // next test.
  company.settings.isOnlyOneselfBill = 'N'
  expect(found.data).toHaveLength(1)
})

test('what a company hides is told neither by lists nor by refusals, nor on paper', async () => {
  const { company } = server
  const [house] = company.warehouses
  const goods = company.goods.find((each) => company.stock.lotsOf(house!.warehouseID, each).length > 1)!
  const line = { goods, isLargess: 'Z', salUnitQty: 1, midUnitQty: 0, invUnitQty: 0, totalAmt: 50 }
  const post = (salUnitQty: number) =>
    postBills(company, [
      {
        ...{ billType: 'DBD', date: company.today, userID: '1002', lines: [{ ...line, salUnitQty }] },
        ...{ outWarehouseID: house!.warehouseID, inWarehouseID: company.warehouses[1]!.warehouseID },
      },
    ])
  const hidden = { isEnableProductDate: 'N', isAllowShowVehicleInv: 'N', isShowMoveTotalAmt: 'N' }
  // A copy, because the settings object itself is changed on the next line and has to be restored
  // at the end.
  const shown = { ...company.settings }
  Object.assign(company.settings, hidden)
  const qty = company.stock.qtyOf(house!.warehouseID, goods)
  // With production dates switched off, the several lots appear as one with an empty date and the
  // whole quantity.
  expect(company.stock.lotsOf(house!.warehouseID, goods)).toEqual([{ productionDate: '', qty }])
  // The pattern is anchored at both ends: the refusal names the goods and must add nothing, such
  // as the quantity that is left.
  expect(() => post(99_999)).toThrow(new RegExp(`^库存不足：${goods.itemName}$`))
  const { billNo } = post(1)[0]!
  const paper = await boss('print/selectInvMovePrintHeadObj.html', { billNo })
  expect(paper.data.totalAmt).toBe('**')
  Object.assign(company.settings, shown)
})
