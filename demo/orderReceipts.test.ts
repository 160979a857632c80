import { beforeAll, expect, test } from 'vitest'
import { directReceipt, receiptToSettle, receivedRows } from '@/business/orderReceipt/receipt'
import { accountsFound, newSettlement, paymentFields, tabChanged } from '@/domain/settlement/payment'
import { ACCOUNTS, GENERAL_BRAND } from './company/book.ts'
import { moveOn } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

let server: DemoServer
let boss: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  boss = await phoneOf(server, 'boss')
  // Writes two years of bills, which would be on the first test's time.
  void server.company.book
}, 60_000)

test('a receipt of sold, returned and exchanged goods moves stock, crates and money, and is taken back whole', async () => {
  const { company } = server
  const goods = company.goods.find(({ itemName }) => itemName === '老榕树量贩装啤酒 纯生 330ml')!
  const { warehouseID } = company.warehouses[0]!
  const customerID = company.customers.find(
    (each) => !company.book.balanceOf(each.customerID).arrearAmt,
  )!.customerID
  const line = (billPromotionType: string, salUnitQty: number) => ({
    ...{ itemID: goods.itemID, billPromotionType, salUnitQty, salUnitPrice: 10 },
  })
  const { data: saved } = await boss('mobileSalOrderPromotion/saveOrderPromotion', {
    customerID,
    saleWarehouseID: warehouseID,
    billOrderStatus: 'B',
    itemList: [line('XS', 5), line('XT', 2), line('XH', 1)],
  })
  const order = company.book.billWith(saved.billNo)!
  await boss('/demo/control', { loaded: [saved.billNo] })
  const { vehicleID = '' } = company.warehouseBills.of(order)!

  const state = () => [
    company.stock.qtyOf(vehicleID, goods),
    company.book.balanceOf(customerID).arrearAmt,
    company.materials.held(customerID, '201'),
  ]
  const before = state()
  const { data: delivered } = await boss('mobileSalOrderPromotion/selectBillDetail', saved)
  const rows = receivedRows(delivered, true)
  const receipt = receiptToSettle(
    { id: saved, order: delivered, rows, isRejection: false },
    { billDate: company.today },
  )
  const { data: brands } = await boss('publicRecord/selectSalPayBalanceByCustomerIDAPP', receipt)
  expect(receipt).toMatchObject({ totalAmt: 30, materialAmtAll: 100, materialPutList: [{ warehouseID }] })
  const settlement = tabChanged(
    {
      ...accountsFound(newSettlement(receipt.totalAmt), ACCOUNTS),
      brands: { debtAllList: brands, debtList: brands, advanceList: brands },
    },
    'credit',
  )
  const sign = () =>
    boss('mobileSalOrderPromotion/signOrderPromotion', {
      ...receipt,
      ...paymentFields(settlement),
      materialPutList: receipt.materialPutList.map((bill) => ({ ...bill, billStatus: 'B' })),
    })
  // Without its payment it is refused, and the goods stay on their vehicle.
  const other = company.warehouses.find(
    (house) => house.warehouseType === 'C' && house.warehouseID !== vehicleID,
  )!
  const unpaid = { ...receipt, vehicleID: other.warehouseID }
  expect((await boss('mobileSalOrderPromotion/signOrderPromotion', unpaid)).message).toContain('不符')
  expect(state()).toEqual(before)

  const { code, message } = await sign()
  expect([code, message]).toEqual([0, '操作成功'])
  expect(order.billStatus).toBe('E')
  const change = 3 * goods.salUnitConversion
  expect(state()).toEqual([before[0]! - change, before[1]! + 30, before[2]! + 5])
  const crates = { customerID, materialDetail: [{ materialID: '201', invQty: 999, invPrice: 20 }] }
  const again = { ...receipt, materialRecoveryList: [crates] }
  expect((await boss('mobileSalOrderPromotion/signOrderPromotion', again)).message).toContain('不能签收')

  await boss('mobileSalOrderPromotion/updateBatchRevocationSign', { billNos: [saved.billNo] })
  expect(order.billStatus).toBe('D')
  expect(state()).toEqual(before)

  // So it is when one of its bills is struck.
  await sign()
  const { billNo } = order.delivery!
  await boss('/Account/vehicleMobile/updateRedStrikVehicleMobile.html', { billNo })
  expect([order.billStatus, ...state()]).toEqual(['D', ...before])
})

test('orders are signed for, and taken back, together or not at all', async () => {
  const { data: billNos } = await boss('/demo/control', { orders: 3, state: 'D' })
  const { company } = server
  const orders = (billNos as string[]).map((billNo) => company.book.billWith(billNo)!)
  moveOn(company, [orders[2]!], 'F')
  const { message } = await boss('mobileInvOutInHead/mobileBatchSignIn', { billNos, isPayAmt: '1' })
  expect(message).toContain('不能签收')
  const states = () => orders.map(({ billStatus }) => billStatus)
  expect(states()).toEqual(['D', 'D', 'F'])

  const two = billNos.slice(0, 2)
  await boss('mobileInvOutInHead/mobileBatchSignIn', { billNos: two, isPayAmt: '2' })
  const { delivery: bill, customerID } = orders[1]!
  company.book.add({
    ...{ billType: 'SKD', date: company.today, userID: '1002', customerID },
    clearings: [{ bill: bill!, brandID: GENERAL_BRAND, amount: 1 }],
  })
  const back = await boss('mobileSalOrderPromotion/updateBatchRevocationSign', { billNos: two })
  expect(back.message).toContain('请先红冲收款单')
  expect(states()).toEqual(['E', 'E', 'F'])
})

test.each([
  ['DH', 'D', 'HHD'],
  ['HDD', 'B', 'HHD'],
  ['JOD', 'B', 'JRD'],
  ['FOD', 'B', 'FHD'],
])('promised goods of %s are signed for without money', async (billType, state, becomes) => {
  const { data: billNos } = await boss('/demo/control', { orders: 1, state, billType })
  const id = { billNo: billNos[0] as string, billType }
  const { data: waiting } = await boss('mobileSalOrderPromotion/selectOrderPromotionPage', {
    billOrderStatus: ['D'],
    keyWords: id.billNo,
  })
  expect(waiting.records).toMatchObject([id])

  const { data: order } = await boss('mobileSalOrderPromotion/selectBillDetail', id)
  const receipt = directReceipt({ id, order, rows: receivedRows(order), isRejection: false }, '')
  const { code } = await boss('mobileSalOrderPromotion/signOrderPromotion', receipt)
  const { lines, delivery } = server.company.book.billWith(id.billNo)!
  expect(code).toBe(0)
  // What an agreement pays in goods is a fee, as it is without an order.
  const totalAmt = becomes === 'FHD' ? lines[0]!.totalAmt : 0
  expect(delivery).toMatchObject({
    ...{ billType: becomes, totalAmt, postings: [] },
    lines: [{ goods: lines[0]!.goods }],
  })
})
