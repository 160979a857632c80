/*
 * Checks goods that are borrowed from a shop and given back, at once or by an order that the shop
 * signs for later. Each test lends through the phone paths, finds its bill as the first row of
 * that customer's list, and then follows what is still owed while goods go back and returns are
 * struck. All tests share one company, so those that lend use a customer each. Where stock
 * matters, it is compared with a reading taken before.
 */
import { expect, test } from 'vitest'
import { salesFigures } from './company/figures.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const LEND = '/erpnew/account/c/wkxgl31jfc/lend/'
const server = createDemoServer()
const [sales, boss] = await Promise.all(['sales', 'boss'].map((name) => phoneOf(server, name)))
const { company } = server
// Two years of bills are written when they are first asked for.
void company.book
const vehicle = company.warehouses.find(({ warehouseType }) => warehouseType === 'C')!
/**
 * Two flavours are needed, so that the lines of one bill can differ while the goods are the same.
 */
const goods = company.goods.find(({ moreCodeList, midUnitName }) => moreCodeList.length > 1 && midUnitName)!
const customer = company.customers[0]!
const [first, second] = goods.moreCodeList
/**
 * Counted in smallest units, so a box changes it by `salUnitConversion`.
 */
const pieces = () => company.stock.qtyOf(vehicle.warehouseID, goods)

const line = (salUnitQty: number, flavorDesc = first!.flavorDesc) => ({
  ...{ itemID: goods.itemID, salUnitQty, flavorDesc },
  ...{ salUnitPrice: goods.salUnitPrice, invUnitPrice: goods.invUnitPrice },
})
const head = { customerID: customer.customerID, warehouseID: vehicle.warehouseID, lendReason: 'URGENT' }
const ask = async (phone: typeof sales, path: string, body: object) => phone!(LEND + path, body)

test('what is borrowed goes back by its line, in any units, and no more than that', async () => {
  const before = pieces()
  await ask(sales, 'addLend', {
    ...head,
    billStatus: 'REVIEW',
    detailList: [line(1), line(3, second!.flavorDesc)],
  })
  const box = goods.salUnitConversion
  // Borrowed goods come from the shop onto the vehicle, so its stock grows by 1 + 3 boxes.
  expect(pieces() - before).toBe(4 * box)

  const list = { type: 'A', customerID: [customer.customerID], page: 1, size: 20 }
  const [row] = (await ask(sales, 'selectLendAndStill', list)).data
  const detail = async () => (await ask(sales, 'selectLendAndStillDetail', { id: row.id })).data
  const { detailList, billNo: lendBillNo } = await detail()
  // Gives back smallest units of the second line only; the first is sent along with no boxes.
  const back = (qty: number, more: object = {}) =>
    ask(sales, 'addStill', {
      ...{ lendBillNo, warehouseID: vehicle.warehouseID, stillType: 'IMMEDIATELY', isPayOff: 'N' },
      detailList: [detailList[0], { ...detailList[1], salUnitQty: 0, invUnitQty: qty }].map((each, at) =>
        at ? each : { ...each, salUnitQty: 0 },
      ),
      ...more,
    })
  // One piece above the 3 boxes of this line is refused, although 4 boxes are owed in all: what is
  // left on one line does not make room on another.
  expect((await back(3 * box + 1)).message).toMatch('超过待还数量')
  expect((await back(3 * box)).code).toBe(0)
  // The second line is settled with pieces alone, though it was lent in boxes.
  expect((await detail()).detailList).toMatchObject([{ notReSalQty: 1 }, { notReQtyStr: '' }])
  expect(pieces() - before).toBe(box)
  // A loan cannot be struck while a return stands against it.
  expect((await ask(boss, 'redLend', { id: row.id })).message).toMatch('已有还货')

  const [struck] = (await ask(sales, 'selectStillHistory', { lendBillNo })).data
  expect((await ask(boss, 'redStill', { id: struck.id })).code).toBe(0)
  expect((await detail()).notReQtyStr).toBe('4大')
  // Striking the return puts its 3 boxes back on the vehicle, and they are owed again.
  expect(pieces() - before).toBe(4 * box)

  await back(box, { stillType: 'ORDER', isPayOff: 'UN_SETTLED' })
  // Only 1 of the 4 boxes goes back, but the loan is closed with the rest unsettled, so nothing
  // counts as owed any more.
  expect(await detail()).toMatchObject({ isPayOff: 'UN_SETTLED', notReQtyStr: '0' })
  expect((await ask(sales, 'isStill', { billNo: lendBillNo })).message).toMatch('已还清')
  const history = (await ask(sales, 'selectStillHistory', { lendBillNo })).data
  // The latest comes first: the order just written, then the return that was struck.
  expect(history).toMatchObject([{ billType: 'JOD', billStatus: 'DRAFT' }, { billStatus: 'RED' }])
  // Type "A" lists the loans that are still open, "B" those that are closed; this one has moved
  // over.
  expect((await ask(sales, 'selectLendAndStill', { ...list, type: 'B' })).data[0].id).toBe(row.id)
})

test('what a shop signs for of an order has gone back, at no price; the rest is still owed', async () => {
  const lent = { ...head, billStatus: 'REVIEW', customerID: company.customers[1]!.customerID }
  await ask(sales, 'addLend', { ...lent, detailList: [line(3)] })
  const list = { type: 'A', customerID: [lent.customerID], page: 1, size: 20 }
  const [{ id }] = (await ask(sales, 'selectLendAndStill', list)).data
  const detail = async () => (await ask(sales, 'selectLendAndStillDetail', { id })).data
  const { detailList, billNo: lendBillNo } = await detail()
  const still = { lendBillNo, warehouseID: vehicle.warehouseID, stillType: 'ORDER', isPayOff: 'N' }
  await ask(sales, 'addStill', { ...still, detailList })
  // An order holds its goods from the moment it is written, so nothing is left to give back before
  // anyone has signed.
  expect((await detail()).notReQtyStr).toBe('0')

  // The latest bill comes first, which is the order that was just written.
  const [order] = company.book.billsWith(lent.customerID)
  // The state is set in the book directly, so that the order can be signed without the steps in
  // between.
  company.book.setStatus(order!, 'B')
  const margin = () => salesFigures(company.book, 'Day', company.today).grossMargin
  const before = margin()
  await boss!('mobileSalOrderPromotion/signOrderPromotion', {
    ...{ billNo: order!.billNo, billType: 'JOD', deliverUserID: '1004', vehicleID: vehicle.warehouseID },
    itemList: [{ ...line(0), consignSalUnitQty: 1 }],
  })
  // The delivery is a bill of its own, worth nothing, that points back to the loan.
  expect(order!.delivery).toMatchObject({ billType: 'JRD', totalAmt: 0, lendBillNo })
  // With 1 of 3 boxes signed for, 2 are owed again. The day's margin must stay as it was, since
  // giving back is not selling.
  expect([(await detail()).notReQtyStr, margin()]).toEqual(['2大', before])

  // The id of a return is made from the delivery's bill number: 72 in place of its first three
  // characters.
  const back = `72${order!.delivery!.billNo.slice(3)}`
  expect((await ask(boss, 'redStill', { id: back })).code).toBe(0)
  // With the delivery struck, the order is open again and holds all 3 boxes, so nothing is owed
  // beside it.
  expect([(await detail()).notReQtyStr, order!.billStatus]).toEqual(['0', 'B'])
})

test('half a box is owed at what it was lent for', async () => {
  const { customerID } = company.customers[3]!
  // Twice the usual price for a piece, so that an amount worked out from the goods' own prices
  // would not match.
  const lent = { ...line(0.5), invUnitPrice: 2 * goods.invUnitPrice }
  await ask(sales, 'addLend', { ...head, customerID, billStatus: 'REVIEW', detailList: [lent] })
  const list = { type: 'A', customerID: [customerID], page: 1, size: 20 }
  const [{ id }] = (await ask(sales, 'selectLendAndStill', list)).data
  const [row] = (await ask(sales, 'selectLendAndStillDetail', { id })).data.detailList
  // Half a box holds no whole one, hence 0 boxes, yet the full amount is still open.
  expect([row.notReTotalAmt, row.notReSalQty]).toEqual([row.totalAmt, 0])
})

test('two lines of one goods that go back with an order are both given back', async () => {
  const { customerID } = company.customers[2]!
  // Both lines have the same goods, flavour and price, so only their order tells them apart.
  const lent = [line(1), line(3)]
  await ask(sales, 'addLend', { ...head, customerID, billStatus: 'REVIEW', detailList: lent })
  const list = { type: 'A', customerID: [customerID], page: 1, size: 20 }
  const [{ id, billNo: lendBillNo }] = (await ask(sales, 'selectLendAndStill', list)).data
  const detail = async () => (await ask(sales, 'selectLendAndStillDetail', { id })).data
  const still = { lendBillNo, warehouseID: vehicle.warehouseID, stillType: 'ORDER', isPayOff: 'N' }
  await ask(sales, 'addStill', { ...still, detailList: (await detail()).detailList })
  const [order] = company.book.billsWith(customerID)
  company.book.setStatus(order!, 'B')
  const sign = (...quantities: number[]) =>
    boss!('mobileSalOrderPromotion/signOrderPromotion', {
      ...{ billNo: order!.billNo, billType: 'JOD', deliverUserID: '1004', vehicleID: vehicle.warehouseID },
      itemList: quantities.map((consignSalUnitQty) => ({ ...line(0), consignSalUnitQty })),
    })
  // Two boxes are of the second line: the first was for one.
  await sign(0, 2)
  const left = async () =>
    (await detail()).detailList.map(({ notReSalQty }: { notReSalQty: number }) => notReSalQty)
  // Nothing came of the first line, so its 1 is still owed; of the second it is 3 - 2 = 1.
  expect(await left()).toEqual([1, 1])
  await ask(boss, 'redStill', { id: `72${order!.delivery!.billNo.slice(3)}` })
  // Once the delivery is struck, the same order can be signed anew, this time in full.
  await sign(1, 3)
  expect([await left(), (await detail()).message]).toEqual([[0, 0], '已还清'])
})

test('the past has bills in every state, and the goods behind each old order', async () => {
  const rows = await Promise.all(
    ['A', 'B'].map(
      async (type) => (await ask(boss, 'selectLendAndStill', { type, page: 1, size: 500 })).data,
    ),
  )
  // Both lists are taken together, as open and closed loans are never in the same one.
  const states = new Set(rows.flat().map(({ billStatus }) => billStatus))
  expect([...states].sort()).toEqual(['CANCEL', 'DRAFT', 'RED', 'REVIEW'])
  const orders = company.book
    .between('2000-01-01', company.today)
    .filter(({ billType }) => billType === 'JOD')
  // Without any orders the loop below would pass without checking a thing.
  expect(orders.length).toBeGreaterThan(1)
  for (const { lendBillNo, customerID } of orders)
    expect(company.book.billWith(lendBillNo)).toMatchObject({ billType: 'JHD', customerID })
})
