/*
 * Checks what a salesman has to hand in: whose money a bill is, what the bills come to, and who
 * may take them in or undo that. The tests share one company in memory, which they change directly
 * through its book and settings, and then read it through the phone paths as a client does. The
 * older and the newer hand-in pages are held against each other, since both must tell the same
 * story. Settings and bills last from one test to the next, so a test that depends on who brings
 * the money sets this first.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { advanced, CASH, owed, paid, type Draft } from './company/book.ts'
import { isBestseller } from './company/goods.ts'
import { postBills } from './company/posting.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const server = createDemoServer()
const { company } = server
const [boss, seller, , driver] = company.staff
const today = { beginDate: company.today, endDate: company.today }
const asked = (salesmanID: string) => ({ ...today, salesmanID, salesmanIDList: [salesmanID] })

/**
 * Written by one member of staff and delivered by another, so the setting alone decides under
 * whose name this bill is found.
 */
const sold = company.book.add({
  billType: 'XSD',
  date: company.today,
  userID: seller!.id,
  deliverUserID: driver!.id,
  customerID: company.customers[0]!.customerID,
  totalAmt: 7.77,
  postings: [paid(CASH, 7.77)],
})

it.each([
  ['A', 'wrote', seller!],
  ['B', 'delivered', driver!],
])('with "%s" the money of a sale comes from who %s it, on every page', async (type, _, bringer) => {
  company.settings.checkOutPersonType = type
  const phone = await phoneOf(server, 'boss')
  for (const { id } of [seller!, driver!]) {
    // The size is large so that the bill cannot hide on a later page.
    const { data } = await phone('checkoutMobile/checkoutDetailList', { ...asked(id), size: 99 })
    const row = data.list.find(({ sourceBillNo }: { sourceBillNo: string }) => sourceBillNo === sold.billNo)
    // The one who does not bring the money must not see the bill at all: no row is found, hence
    // undefined.
    expect(row?.payAmt).toBe(id === bringer.id ? 7.77 : undefined)
    const older = (await phone('mobile/selectHandinPayment.html', asked(id))).data.handPayResponse
    expect(older).toMatchObject({ sumHandPay: data.sum.handPaySum, needHandPay: data.sum.needHandPay })
  }
})

// What the page of payments sends along when one of its figures is tapped.
const LISTS = [
  ['saleNum', 'XSD', 'XSD', 'createUserID'],
  ['returnNum', 'XST', 'XST', 'createUserID'],
  ['ordermeetNum', 'DHD', '', 'salesmanID'],
  ['feeNum', 'FYD', 'FYD_A,FYD_B', 'handleID'],
  ['agreementBillNum', 'FYD', 'FHD,FOD', 'deliverUserID'],
] as const
it('each figure of the older hand-in leads to as many bills, what was just sold among them', async () => {
  company.settings.checkOutPersonType = 'A'
  const goods = company.goods.find(isBestseller)!
  const line = { itemID: goods.itemID, isLargess: 'Z', salUnitQty: 1, salUnitPrice: 50 }
  const sale = {
    ...{ billType: 'XSD', warehouseID: company.warehouses[0]!.warehouseID },
    customerID: company.customers[0]!.customerID,
    ...{ payAmt: 50, cashsPayAmt: 50, othersPayAmt: '0', saleItemList: JSON.stringify([line]) },
  }
  const phone = await phoneOf(server, 'boss')
  const figures = async (id: string, beginDate = company.today) =>
    (await phone('mobile/selectHandinPayment.html', { ...asked(id), beginDate })).data
      .capitalIOCollectResponse
  // Read before the sale, as the seller already has bills of today, the one above among them.
  const before = (await figures(seller!.id)).saleNum
  expect(
    await (
      await phoneOf(server, 'sales')
    )('/Account/vehicleMobile/addBillingMobile.html', sale),
  ).toMatchObject({ code: 0 })
  expect((await figures(seller!.id)).saleNum).toBe(before + 1)

  // Sixty days back, so that the rarer types have a chance to occur too.
  const beginDate = dayjs(company.today).subtract(60, 'day').format('YYYY-MM-DD')
  for (const { id } of company.staff) {
    const found = await figures(id, beginDate)
    for (const [figure, billType, parts, filter] of LISTS) {
      // Ids and states go in quotes here, and the field that names the person differs from figure
      // to figure.
      const query = { billType, beginDate, endDate: company.today, billStatus: "'B'", [filter]: `'${id}'` }
      const list = await phone('customervisit/selectHeadOrderCountReport.html', {
        ...query,
        billTypeSelect: parts && parts.split(','),
      })
      // The id and the figure stand on both sides only so that a failure tells which pair it was.
      expect([id, figure, list.data[billType]]).toEqual([id, figure, found[figure]])
    }
  }
})

it('only the owner takes bills in, and nobody else sees what others bring', async () => {
  company.settings.checkOutPersonType = 'A'
  const phone = await phoneOf(server, 'sales')
  const order = { billType: 'C', operateType: 'A', idList: [`JZ-${sold.billNo}`] }
  expect((await phone('checkoutMobile/payAndBillBySalesman', order)).code).not.toBe(0)
  // The refused call must not have marked the bill as handed in.
  expect(sold.moneyTakenBy).toBeUndefined()
  expect((await phone('checkoutMobile/checkoutDetailList', asked(boss!.id))).code).not.toBe(0)
  const { data } = await phone('checkoutMobile/checkoutSumList', today)
  // Without naming anyone the seller gets a list of himself alone.
  expect(data.list.map(({ salesmanID }: { salesmanID: string }) => salesmanID)).toEqual([seller!.id])
})

it('what bills come to is what they were settled with, and only a changed price is marked', async () => {
  const goods = company.goods.find(isBestseller)!
  const { salUnitPrice, midUnitPrice, invUnitPrice } = goods
  const line = { goods, isLargess: 'Z', salUnitQty: 1, midUnitQty: 0, invUnitQty: 0, totalAmt: 100 }
  // Only the price of the box varies; 1 on top of the goods' own price makes it a changed one.
  const at = (price: number) => [{ ...line, prices: { salUnitPrice: price, midUnitPrice, invUnitPrice } }]
  const drafts: (Partial<Draft> & Pick<Draft, 'billType'>)[] = [
    {
      billType: 'SKD',
      payType: 'A',
      totalAmt: 500,
      discountAmt: 20,
      postings: [paid(CASH, 480), advanced(500)],
    },
    {
      ...{ billType: 'XSD', totalAmt: 95, discountAmt: 5, lines: at(salUnitPrice) },
      postings: [paid(CASH, 45), owed(30), advanced(-20)],
    },
    {
      ...{ billType: 'XST', totalAmt: 40, discountAmt: 2, lines: at(salUnitPrice + 1) },
      postings: [paid(CASH, -30), advanced(10)],
    },
    { billType: 'JRD', totalAmt: 0, lines: at(salUnitPrice + 1) },
    { billType: 'FYD', payType: 'B', totalAmt: 60, lines: at(salUnitPrice) },
    { billType: 'FHD', payType: 'B', totalAmt: 70, lines: at(salUnitPrice) },
    { billType: 'FHD', payType: 'A', totalAmt: 90, postings: [paid(CASH, -90)] },
  ]
  const { customerID } = company.customers[0]!
  // The sums below are exact, so they hold only while this person has no other bills today.
  const userID = company.staff.at(-1)!.id
  const head = { date: company.today, userID, customerID, hasLeft: true }
  const houses = { outWarehouseID: '401', inWarehouseID: '401' }
  for (const draft of drafts) postBills(company, [{ ...head, ...houses, ...draft }])
  // What goods cost from now on is no matter of these bills.
  goods.salUnitPrice += 5
  const phone = await phoneOf(server, 'boss')
  const { sum, list } = (await phone('checkoutMobile/checkoutDetailList', asked(userID))).data
  const { billTotalAmt, payAmt, discountAmt, arrearAmt, prePayAmt } = sum
  // Paid is 480 + 45 - 30 - 90 = 405, and discounts are 20 + 5 - 2 = 23. The advance is what was
  // used up, 20 by the sale less 10 given back by the return; the 500 of the receipt is not in it.
  // Together 405 + 23 + 30 + 10 = 468.
  expect([billTotalAmt, payAmt, discountAmt, arrearAmt, prePayAmt]).toEqual([468, 405, 23, 30, 10])
  // 100 - 42 - 0 + 410 is the total.
  expect(sum).toMatchObject({ saleTotalAmt: 100, returnTotalAmt: 42, feeTotalAmt: 0 })
  // The four are the receipt, the JRD and both FHD bills. Only two of them count with money, 500 -
  // 90 = 410; the one paid in goods adds nothing.
  expect(sum).toMatchObject({ otherCount: 4, otherTotalAmt: 410 })
  const changed = list.filter((row: { isChangePrice: string }) => row.isChangePrice === 'Y')
  // The JRD has a changed price as well but is not marked. The sale is not marked either, though
  // its goods cost 5 more by now.
  expect(changed).toMatchObject([{ totalAmt: 40 }])

  // The older page shows a return with its sign, where the newer one gives the bare 40.
  const older = await phone('mobile/selectHandPayByDays.html', { ...asked(userID), billType: 'XST' })
  expect(older.data.billList).toMatchObject([{ totalAmt: -40, collectionInfo: '现金￥-30' }])
})

it('a bill whose money the office has taken is struck once it has given it back', async () => {
  const { id: userID } = seller!
  const { customerID } = company.customers[0]!
  const head = { billType: 'XSD', date: company.today, userID, customerID } as const
  const bill = company.book.add({ ...head, totalAmt: 9, postings: [paid(CASH, 9)] })
  const phone = await phoneOf(server, 'boss')
  const { billNo } = bill
  // "A" hands the bill in and "B" takes that back.
  const hand = (operateType: string) =>
    phone('checkoutMobile/payAndBillBySalesman', { billType: 'B', operateType, idList: [`JZ-${billNo}`] })
  const strike = async () =>
    (await phone('/Account/vehicleMobile/updateRedStrikVehicleMobile.html', { billNo })).message
  await hand('A')
  // The strike runs before the state is read, as the elements are evaluated in order; so "B" is
  // the state after the refused attempt.
  expect([await strike(), bill.billStatus]).toEqual([expect.stringContaining('请先撤销交款'), 'B'])
  await hand('B')
  expect([await strike(), bill.billStatus]).toEqual(['操作成功', 'C'])
})
