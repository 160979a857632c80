/*
 * Brings orders to the customer's door and signs for them, alone or in batches, then checks stock,
 * debts and crates, in several tests also after the signing is taken back. The path of a single
 * order is the app's own: its detail goes through receivedRows into receiptToSettle or
 * directReceipt, and the result is sent to the sign page. Orders come from loadedOrder or from
 * /demo/control. The server is shared, so figures are compared with those read before; the order
 * objects belong to its book and show their new status after a request.
 */
import { beforeAll, expect, test } from 'vitest'
import { directReceipt, receiptToSettle, receivedRows } from '@/business/orderReceipt/receipt'
import { accountsFound, newSettlement, paymentFields, tabChanged } from '@/domain/settlement/payment'
import { ACCOUNTS, CASH, GENERAL_BRAND } from './company/book.ts'
import { isBestseller } from './company/goods.ts'
import { broughtBills, handInFigures } from './company/handIn.ts'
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

/** An order of a customer without debts, on its way to him. */
async function loadedOrder(itemList: object[]) {
  const { company } = server
  const { customerID } = company.customers.find((each) => !company.book.balanceOf(each.customerID).arrearAmt)!
  // The line is spread last, so a type or price of its own replaces XS and 10.
  const { data: saved } = await boss('mobileSalOrderPromotion/saveOrderPromotion', {
    ...{ customerID, saleWarehouseID: company.warehouses[0]!.warehouseID, billOrderStatus: 'B' },
    itemList: itemList.map((line) => ({ billPromotionType: 'XS', salUnitPrice: 10, ...line })),
  })
  await boss('/demo/control', { loaded: [saved.billNo] })
  return { saved, customerID, order: company.book.billWith(saved.billNo)! }
}

test('a receipt of sold, returned and exchanged goods moves stock, crates and money, and is taken back whole', async () => {
  const { company } = server
  const goods = company.goods.find(({ itemName }) => itemName === '老榕树量贩装啤酒 纯生 330ml')!
  const { warehouseID } = company.warehouses[0]!
  const { itemID } = goods
  const { saved, customerID, order } = await loadedOrder([
    { itemID, salUnitQty: 5 },
    { itemID, salUnitQty: 2, billPromotionType: 'XT' },
    { itemID, salUnitQty: 1, billPromotionType: 'XH' },
  ])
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
  // At 10 each, 5 sold less 2 returned come to 30, and the exchanged one adds nothing. The 5 sold
  // also bring 5 crates at 20, a deposit of 100.
  expect(receipt).toMatchObject({ totalAmt: 30, materialAmtAll: 100, materialPutList: [{ warehouseID }] })
  // On the credit tab the 30 stays owed, which is why the debt rises by 30 after signing.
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
  // If the request moved goods or changed the vehicle before checking the payment, the first
  // vehicle's stock in state could differ afterwards.
  const unpaid = { ...receipt, vehicleID: other.warehouseID }
  expect((await boss('mobileSalOrderPromotion/signOrderPromotion', unpaid)).message).toContain('不符')
  expect(state()).toEqual(before)

  const { code, message } = await sign()
  expect([code, message]).toEqual([0, '操作成功'])
  expect(order.billStatus).toBe('E')
  // 5 boxes leave the vehicle and 2 come back to it; the exchange gives one and takes one, so 3
  // are gone.
  const change = 3 * goods.salUnitConversion
  expect(state()).toEqual([before[0]! - change, before[1]! + 30, before[2]! + 5])
  // The receipt is sent again with 999 crates to take back. The answer is about signing the order,
  // so its status is looked at before the crates.
  const crates = { customerID, materialDetail: [{ materialID: '201', invQty: 999, invPrice: 20 }] }
  const again = { ...receipt, materialRecoveryList: [crates] }
  expect((await boss('mobileSalOrderPromotion/signOrderPromotion', again)).message).toContain('不能签收')

  await boss('mobileSalOrderPromotion/updateBatchRevocationSign', { billNos: [saved.billNo] })
  expect(order.billStatus).toBe('D')
  expect(state()).toEqual(before)

  // So it is when one of its bills is struck.
  await sign()
  // Signing again made a new delivery bill, so its number is read only now. Striking this one bill
  // undoes stock, debt, crates and status together.
  const { billNo } = order.delivery!
  await boss('/Account/vehicleMobile/updateRedStrikVehicleMobile.html', { billNo })
  expect([order.billStatus, ...state()]).toEqual(['D', ...before])
})

test('signed for in the list, crates cost the same deposit as on the page of their order', async () => {
  const { company } = server
  const { itemID } = company.goods.find(({ itemName }) => itemName === '老榕树量贩装啤酒 纯生 330ml')!
  const { saved, customerID, order } = await loadedOrder([{ itemID, salUnitQty: 5 }])
  const listed = await boss('mobileSalOrderPromotion/selectOrderPromotionPage', {
    billOrderStatus: ['D'],
    keyWords: saved.billNo,
  })
  // The list counts the deposit in: 50 for the goods and 100 for 5 crates at 20.
  expect(listed.data.records).toMatchObject([{ totalAmt: 5 * 10 + 5 * 20 }])

  const state = () => [
    handInFigures(broughtBills(company, [], { from: company.today })).handPaySum,
    company.book.balanceOf(customerID).arrearAmt,
    company.materials.held(customerID, '201'),
  ]
  const [money, debt, crates] = state() as [number, number, number]
  const billNos = [saved.billNo]
  // With 1 the 150 is brought as money, with 2 it becomes debt; the crates are the same both
  // times. Revoking at the end of a round restores the figures for the next.
  for (const [isPayAmt, after] of [
    ['1', [money + 150, debt, crates + 5]],
    ['2', [money, debt + 150, crates + 5]],
  ]) {
    await boss('mobileInvOutInHead/mobileBatchSignIn', { billNos, isPayAmt })
    expect([order.billStatus, ...state()]).toEqual(['E', ...after!])
    await boss('mobileSalOrderPromotion/updateBatchRevocationSign', { billNos })
    expect([order.billStatus, ...state()]).toEqual(['D', money, debt, crates])
  }
})

test('of two flavours and two dates each is signed for, and comes back, by itself', async () => {
  const { company } = server
  const goods = company.goods.find((each) => each.moreCodeList.length > 1 && each.isEnabled === 'Y')!
  const [first, second] = goods.moreCodeList.map(({ flavorDesc }) => flavorDesc)
  // The last two lines share goods and flavour and differ by date, so flavour alone can't tell the
  // rows apart.
  const ordered = [
    { flavorDesc: first, salUnitQty: 2 },
    { flavorDesc: second, salUnitQty: 3, productionDate: '2026-01-01' },
    { flavorDesc: second, salUnitQty: 4, productionDate: '2026-02-01' },
  ]
  // Lifts the stock to 20 boxes for the 9 that are ordered below.
  company.stock.raiseTo(company.warehouses[0]!, goods, 20 * goods.salUnitConversion)
  const { saved, order } = await loadedOrder(ordered.map((line) => ({ itemID: goods.itemID, ...line })))
  const detail = async () => (await boss('mobileSalOrderPromotion/selectBillDetail', saved)).data
  // Nothing is taken of the first two lines and 3 of the third, which makes 30 in cash at the
  // default price of 10.
  const rows = receivedRows(await detail()).map((row, at) => ({ ...row, salUnitQty: [0, 0, 3][at]! }))
  const receipt = receiptToSettle(
    { id: saved, order: await detail(), rows: rows as never, isRejection: false },
    { billDate: company.today },
  )
  const { message } = await boss('mobileSalOrderPromotion/signOrderPromotion', {
    ...receipt,
    arrearAndPrepayDetail: { cashDetailList: [{ accountID: CASH, payAmt: 30 }] },
  })
  expect(message).toBe('操作成功')
  const [{ itemDetail }] = (await detail()).itemDetail
  expect(itemDetail.map((row: { signTotalAmt: number }) => row.signTotalAmt)).toEqual([0, 0, 30])
  const back = company.warehouseBills.of(order, 'RK')!.lines
  // What comes back is ordered less signed, line by line: 2 - 0, 3 - 0 and 4 - 3.
  expect(back.map(({ salUnitQty }) => salUnitQty)).toEqual([2, 3, 1])
  expect(back).toMatchObject(ordered.map(({ salUnitQty: _, ...line }) => line))
})

test('nothing comes back where more of one line than was ordered makes up for the other', async () => {
  const { company } = server
  const { itemID } = company.goods.find(isBestseller)!
  // Both lines are of the same goods, but at different prices: 5 boxes at 9 and 3 at 7.
  const ordered = [5, 3].map((salUnitQty) => ({ itemID, salUnitQty, salUnitPrice: 4 + salUnitQty }))
  const { saved, order } = await loadedOrder(ordered)
  const detail = (await boss('mobileSalOrderPromotion/selectBillDetail', saved)).data
  // 8 of the first line and none of the second are as many boxes as were ordered, 5 + 3. The
  // return is counted over both lines together, so no RK bill arises although the second line is 3
  // short.
  const rows = receivedRows(detail).map((row, at) => ({ ...row, salUnitQty: [8, 0][at]! }))
  const receipt = receiptToSettle(
    { id: saved, order: detail, rows: rows as never, isRejection: false },
    { billDate: company.today },
  )
  const { message } = await boss('mobileSalOrderPromotion/signOrderPromotion', {
    ...receipt,
    arrearAndPrepayDetail: { cashDetailList: [{ accountID: CASH, payAmt: 8 * 9 }] },
  })
  expect(message).toBe('操作成功')
  expect(company.warehouseBills.of(order, 'RK')).toBeUndefined()
})

test('orders are signed for, and taken back, together or not at all', async () => {
  const { data: billNos } = await boss('/demo/control', { orders: 3, state: 'D' })
  const { company } = server
  const orders = (billNos as string[]).map((billNo) => company.book.billWith(billNo)!)
  // One order that can't be signed for has to hold back the two before it, which by themselves
  // could be.
  moveOn(company, [orders[2]!], 'F')
  const { message } = await boss('mobileInvOutInHead/mobileBatchSignIn', { billNos, isPayAmt: '1' })
  expect(message).toContain('不能签收')
  const states = () => orders.map(({ billStatus }) => billStatus)
  expect(states()).toEqual(['D', 'D', 'F'])

  const two = billNos.slice(0, 2)
  // Signed for on credit, which leaves a debt that the SKD bill below can clear in part.
  await boss('mobileInvOutInHead/mobileBatchSignIn', { billNos: two, isPayAmt: '2' })
  const { delivery: bill, customerID } = orders[1]!
  // A payment of 1 against the second order is enough to stop the revoking of both; the message
  // asks for that bill to be struck first.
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
  // Three of the four types wait in state B, yet the list has to find them under D, the status
  // asked for here.
  const { data: waiting } = await boss('mobileSalOrderPromotion/selectOrderPromotionPage', {
    billOrderStatus: ['D'],
    keyWords: id.billNo,
  })
  expect(waiting.records).toMatchObject([id])

  const { data: order } = await boss('mobileSalOrderPromotion/selectBillDetail', id)
  // directReceipt is given no settlement, so the delivery must end up without postings.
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
