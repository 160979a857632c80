/*
 * Checks the sales reports in two ways: against the figures the home page is made from, and
 * against bills posted here with known amounts. Both tests ask as the owner for the current month
 * up to today. The server and its book are shared, so the second test compares changes and not
 * totals.
 */
import { beforeAll, expect, test } from 'vitest'
import { salesFigures } from './company/figures.ts'
import { sum } from './company/money.ts'
import { postBills } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

interface Row {
  totalAmt: number
  [field: string]: unknown
}

const MAIN = '401'

let server: DemoServer
let call: Awaited<ReturnType<typeof phoneOf>>
let month: { beginDate: string; endDate: string }
beforeAll(async () => {
  server = createDemoServer()
  call = await phoneOf(server, 'boss')
  const { today } = server.company
  // The first eight characters of the day hold year and month with their hyphens, so adding "01"
  // gives the first of the month.
  month = { beginDate: `${today.slice(0, 8)}01`, endDate: today }
  // Writes two years of bills, which would be on the first test's time.
  void server.company.book
}, 60_000)

/**
 * A filter can replace the month, but not isPage: whole lists are needed, or their sums would miss
 * rows.
 */
const ask = async (name: string, filter: object) =>
  (await call(`salreport/${name}.html`, { ...month, ...filter, isPage: 'N' })).data
const total = async (filter: object = {}) => (await ask('selectBillHeaderSum', filter)).totalAmt
const LISTS = ['BillHeader', 'SaleItem', 'Customer', 'Salesman', 'ItemSalType'] as const
const rowsBy = (list: (typeof LISTS)[number], filter: object = {}): Promise<Row[]> =>
  ask(`select${list}CollectList`, filter)

test('a month adds up to what the owner reads at home, however it is summed', async () => {
  const { book, today } = server.company
  const expected = salesFigures(book, 'Month', today)
  expect(await ask('selectBillHeaderSum', {})).toMatchObject({
    totalAmt: expected.totalSaleMoney,
    totalProfitAmt: expected.grossMargin,
  })
  for (const list of LISTS.slice(0, 4))
    expect(
      sum(await rowsBy(list), ({ totalAmt }) => totalAmt),
      list,
    ).toBe(expected.totalSaleMoney)
})

test('a customer, a salesman and a goods have the sum of their bills: less returns and discounts, without struck ones', async () => {
  const { company } = server
  const [customer] = company.customers
  // Two large units of the first goods leave this warehouse below, one of them in the bill that is
  // struck later; more than three in stock are enough for that.
  const [goods, other] = company.goods.filter(
    (each) => company.stock.qtyOf(MAIN, each) > 3 * each.salUnitConversion,
  )
  const line = (item: typeof goods, totalAmt: number) => ({
    ...{ goods: item!, isLargess: 'Z', salUnitQty: 1, midUnitQty: 0, invUnitQty: 0 },
    totalAmt,
  })
  const head = { date: company.today, userID: '1002', customerID: customer!.customerID }
  const sale = { ...head, billType: 'XSD', outWarehouseID: MAIN } as const
  // The customer and the salesman get 90 - 30 = 60. The goods have half of the sale's 100, so they
  // bear half of the discount of 10: 50 - 5 - 30 = 15.
  const asked: [filter: object, change: number][] = [
    [{ customerID: `'${customer!.customerID}'` }, 60],
    [{ salesmanID: "'1002'" }, 60],
    [{ itemID: `'${goods!.itemID}'` }, 15],
    [{ billType: 'XST' }, -30],
  ]
  const before = await Promise.all(asked.map(([filter]) => total(filter)))

  postBills(company, [{ ...sale, lines: [line(goods, 50), line(other, 50)], discountAmt: 10, totalAmt: 90 }])
  postBills(company, [{ ...head, billType: 'XST', inWarehouseID: '403', lines: [line(goods, 30)] }])
  const [struck] = postBills(company, [{ ...sale, lines: [line(goods, 1000)] }])
  // Had the struck bill still counted, its 1000 would show in the first three filters.
  company.book.setStatus(struck!, 'C')

  for (const [at, [filter, change]] of asked.entries()) {
    const now = await total(filter)
    expect(now - before[at], JSON.stringify(filter)).toBeCloseTo(change)
    expect(sum(await rowsBy('BillHeader', filter), ({ totalAmt }) => totalAmt)).toBe(now)
  }
})
