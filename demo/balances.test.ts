/*
 * Checks that figures which the demo server gives in different reports agree with each other. The
 * tests share one server, the boss's phone and the month up to today, all set up once in
 * beforeAll. Each test reads a total through ask and compares it with the rows, bills or moves
 * that make it up. Just one test writes, and it strikes its purchase again, so that the others
 * find the same books in whatever order they run.
 */
import { beforeAll, expect, test } from 'vitest'
import { GENERAL_BRAND } from './company/book.ts'
import { sum } from './company/money.ts'
import { postBills, strike } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

let server: DemoServer
let call: Awaited<ReturnType<typeof phoneOf>>
let month: { beginDate: string; endDate: string }
beforeAll(async () => {
  server = createDemoServer()
  call = await phoneOf(server, 'boss')
  const { today } = server.company
  // Keeps the year and month with their dash and adds the first day: 2026-03-17 is cut to 2026-03-
  // and becomes 2026-03-01. The period therefore ends today, not at the end of the month.
  month = { beginDate: `${today.slice(0, 8)}01`, endDate: today }
  // Writes two years of bills, which would be on the first test's time.
  void server.company.book
}, 60_000)

/**
 * Adds the ending of the path and unwraps data, so a test that needs another path or the code of
 * the answer has to use call itself.
 */
const ask = async (path: string, body: object = {}) => (await call(`${path}.html`, body)).data
const ALL = { isPage: 'N' }

test('what was added less what was reduced is the balance of each customer, bill by bill', async () => {
  const rows = await ask('salreport/selectCustomerAccountDetailList', {
    ...ALL,
    ...{ arrearAndPrepayStatus: 1, sortField: 'arrearTotalAmt', sortBy: 'DESC' },
  })
  const sums = await ask('salreport/selectCustomerAccountSum', { ...ALL, arrearAndPrepayStatus: 2 })
  expect(sums).toMatchObject({
    arrearCount: rows.length,
    arrearTotalAmt: sum(rows, (row: any) => row.arrearTotalAmt),
  })
  expect(rows.length).toBeGreaterThan(5)
  // The rows were asked for by falling debt, so these five are the customers who owe the most. A
  // zero balance would prove little.
  for (const { customerID, arrearTotalAmt, prePayTotalAmt } of rows.slice(0, 5)) {
    const statement = await ask('salreport/selectCustomerDetailSum', { customerID })
    expect(statement).toMatchObject({ arrearBalanceAmt: arrearTotalAmt, prePayBalanceAmt: prePayTotalAmt })
    const bills = await ask('salreport/selectCustomerArrearAmtDetailList', { ...ALL, customerID })
    expect(sum(bills, (bill: any) => bill.arrearStrikAmt)).toBe(arrearTotalAmt)
    const months = await ask('salreport/selectCustomerDetailMonthSum', { ...ALL, customerID })
    // Differences of fractions are added up here, which can leave a tiny remainder, hence the
    // comparison by closeness.
    expect(sum(months, (each: any) => each.addArrearAmt - each.checkArrearAmt)).toBeCloseTo(arrearTotalAmt)
  }
})

test("the owner's figures of a month are those of the reports that they open", async () => {
  const period = { periodType: 'Month', queryDate: month.beginDate.slice(0, 7) }
  const { currentPeriodNetAmt } = await ask('business/selectCapital', period)
  const cash = await ask('voucherreport/selectVoucherSum', { ...month, dcFlag: 'C' })
  expect(cash.cashInSumAmt - cash.cashOutSumAmt).toBeCloseTo(currentPeriodNetAmt)
  const out = await ask('voucherreport/selectVoucherList', { ...month, ...ALL, dcFlag: 'C' })
  expect(sum(out, (row: any) => row.cashSumAmt)).toBe(cash.cashOutSumAmt)

  const { cost } = (await call('HomeStatistics/queryHomeStatistics', period)).data
  const types = await ask('feereport/selectFeeSum', month)
  expect(sum(types, (type: any) => type.totalAmt)).toBe(cost)
  // The number of bills that the sum claims for a type must be the number of rows behind it.
  for (const { typeID, billNum } of types)
    expect(await ask('feereport/selectFeeList', { ...month, ...ALL, typeID })).toHaveLength(billNum)
})

test('a purchase on credit raises what was bought and what is owed, until it is struck', async () => {
  const { company } = server
  const figures = async () => [
    (await ask('purreport/selectPurBillHeaderSum', month)).totalAmt,
    (await ask('purreport/selectSupplierAccountSum')).arrearTotalAmt,
  ]
  const before = await figures()
  const [bill] = postBills(company, [
    {
      billType: 'CGD',
      date: company.today,
      userID: company.staff[0]!.id,
      supplierID: company.suppliers[0]!.supplierID,
      inWarehouseID: company.warehouses[0]!.warehouseID,
      totalAmt: 250,
      postings: [{ field: 'arrearAmt', id: GENERAL_BRAND, amount: 250 }],
      lines: [
        {
          goods: company.goods[0]!,
          isLargess: 'Z',
          salUnitQty: 1,
          midUnitQty: 0,
          invUnitQty: 0,
          totalAmt: 250,
        },
      ],
    },
  ])
  // Compares in whole cents: a rise of 250 gives 25000 in both reports, whatever remainder the
  // subtraction leaves.
  expect((await figures()).map((now, at) => Math.round((now - before[at]) * 100))).toEqual([25000, 25000])
  strike(company, [bill!])
  expect(await figures()).toEqual(before)
})

test('a part of a category narrows down only its own', async () => {
  const { categories, goods } = server.company
  const [narrowed, whole] = categories
  // Both categories are asked for, but a part is named of the first one alone. The second must
  // still come back whole.
  const asked = {
    ...month,
    brandID: `'${narrowed!.value}','${whole!.value}'`,
    itemTypeID: `'${narrowed!.children[0]!.value}'`,
  }
  const sold = await ask('salreport/selectSaleItemCollectList', { ...asked, ...ALL })
  const kinds = new Set(
    sold.map(({ itemID }: any) => {
      // Goods of the narrowed category go by their small type, the others by their category. A
      // second small type in the set would mean that the narrowing let too much through, and a
      // missing category that it reached too far.
      const { typeName, smallTypeName } = goods.find((each) => each.itemID === itemID)!
      return typeName === narrowed!.text ? smallTypeName : typeName
    }),
  )
  expect([...kinds].sort()).toEqual([narrowed!.children[0]!.text, whole!.text].sort())
})

test('what was ordered at meetings less what was handed over is still to come, on every page', async () => {
  const owed = 'mobileFreight/selectOrderGoodsSpareGoodsSItem'
  const { records } = (await call(owed, { current: 1, size: 60 })).data
  for (const row of records) {
    const moves = (await call(`${owed}Detail`, { ...row, current: 1, size: 99 })).data.records
    // The name stands on both sides just to show in a failure which goods are wrong.
    expect([row.itemName, sum(moves, (move: any) => move.sumDHDAmt)]).toEqual([row.itemName, row.onhandAmt])
  }
  const [{ customerID }] = records
  const meets = (await call('salOrderBackHead/meetListAPP', { customerID })).data
  // Takes the customer's rows from the 60 records read above, so the sums can agree only while all
  // of them fit in there.
  const own = records.filter((row: any) => row.customerID === customerID)
  expect(sum(meets, (meet: any) => meet.onhandAmt)).toBe(sum(own, (row: any) => row.onhandAmt))
})
