/*
 * Checks advances, payments of debts and the profit report, by requests sent as the boss and by a
 * look into the server's book. One server serves these tests, so its book keeps what earlier ones
 * wrote; balances are therefore compared with a figure read beforehand, and the debts belong to
 * another customer.
 */
import { beforeAll, expect, test } from 'vitest'
import { BANK, CASH, GENERAL_BRAND, owed, type Book } from './company/book.ts'
import { strike } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const B = '/erpnew/account/c/wkxgl31jfc/'
const SHOP = '300001'

let server: DemoServer
let book: Book
let boss: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer()
  boss = await phoneOf(server, 'boss')
  // Two years of bills are written here, which takes its time.
  book = server.company.book
}, 60_000)

const brandID = () => server.company.financialBrands[1]!.value
/**
 * An advance whose sums agree: the accounts give 80 + 400 = 480, and with the discount of 20 that
 * makes the 500 of the brands, 300 and 180 + 20. Fields in `more` replace whole fields, so a test
 * can break one sum at a time.
 */
const advance = (more: object = {}) =>
  boss(`${B}settlementCustomer/payPreAmtMobile.html`, {
    settlementCustomerId: SHOP,
    detail: [
      { financialBrandID: GENERAL_BRAND, payAmt: '300', discountAmt: '0' },
      { financialBrandID: brandID(), payAmt: '180', discountAmt: '20' },
    ],
    payList: [
      { accountID: CASH, payAmt: 80 },
      { accountID: BANK, payAmt: 400 },
    ],
    payAmt: 480,
    discountAmt: 20,
    handleID: '1002',
    ...more,
  })

test('an advance is kept by brand with its discount, printed, and struck only while it is there', async () => {
  const before = book.brandBalanceOf(SHOP, brandID()).prePayAmt
  const { data: billNo } = await advance()
  // The discount counts like money: 180 paid and 20 discount raise the balance by 200.
  expect(book.brandBalanceOf(SHOP, brandID()).prePayAmt).toBe(before + 200)

  const { data: printed } = await boss(`${B}print/selectPayPreObj.html`, { billNo })
  expect(printed[0]).toMatchObject({ totalAmt: '500.00', payAmt: '480.00', discountAmt: '20.00' })
  // The head comes first and the brands follow in the order of `detail`, so index 2 is the second
  // brand.
  expect(printed[2]).toMatchObject({ payAmt: '180.00', discountAmt: '20.00', totalAmt: '200.00' })

  // This sale uses one more than was there before the advance. Of before + 200 it leaves 199, less
  // than the 200 that striking would take back.
  const used = book.add({
    ...{ billType: 'XSD', date: server.company.today, userID: '1002', customerID: SHOP },
    postings: [{ field: 'prePayAmt', id: brandID(), amount: -1 - before }],
  })
  const undo = () => strike(server.company, [book.billWith(billNo)!])
  expect(undo).toThrow('已使用')
  // With status C the sale no longer counts in the balance, so the 200 are there again and can be
  // struck.
  book.setStatus(used, 'C')
  undo()
  expect(book.brandBalanceOf(SHOP, brandID()).prePayAmt).toBe(before)
})

// The second case has 500 in the accounts against 480 paid; in the third 500 paid and 20 discount
// make 520, while the brands come to 500.
test.each([
  ['of nothing', { detail: [], payAmt: 0, discountAmt: 0 }],
  ['whose accounts hold another sum', { payList: [{ accountID: CASH, payAmt: 500 }] }],
  ['whose brands come to another sum', { payAmt: 500 }],
])('an advance %s is refused', async (_, wrong) => {
  expect((await advance(wrong)).code).not.toBe(0)
})

test('a sum pays the oldest debts of a brand, and no more than there are', async () => {
  const [customerID, id] = ['300002', brandID()]
  const sell = (date: string, amount: number) =>
    book.add({
      billType: 'XSD',
      date,
      userID: '1002',
      customerID,
      totalAmt: amount,
      postings: [owed(amount, id)],
    })
  const bills = [sell('2026-01-02', 100), sell('2026-01-03', 250)]
  const receive = (amount: number) =>
    boss('/Account/salPayVueMobile/addAndRecordPayInfoForMobile.html', {
      ...{ customerID, financialBrandID: id, totalAmt: amount, payAmt: amount, cashsPayAmt: amount },
    })
  // The debts are 100 + 250 = 350, so 351 is one too many and the message names the limit. The two
  // refused sums must leave the bills untouched, or the last line would find other figures.
  expect((await receive(351)).message).toContain('350')
  expect((await receive(0)).code).not.toBe(0)
  expect((await receive(300)).code).toBe(0)
  // Of the 300, the older bill takes its 100 and the younger one the remaining 200, which leaves
  // 50 open.
  expect(bills.map(({ cleared }) => cleared[id])).toEqual([100, 200])
})

interface Item {
  label: string
  money: string
  isUp?: string
  isShow?: string
  children?: Item[]
}
test('the profit is that of the home tab, and rises by a fee that is left out', async () => {
  const month = server.company.today.slice(0, 7)
  const read = async (): Promise<Item[]> => {
    const period = { beginDate: `${month}-01`, endDate: `${month}-31` }
    const { data } = await boss(`${B}EnterpriseProfit/selectEnterpriseProfit.html`, period)
    // The report is a JSON text inside the JSON answer, so it is parsed once more.
    return JSON.parse(data)
  }
  const home = await boss(`${B}HomeStatistics/queryHomeStatistics`, { periodType: 'Month', queryDate: month })
  const items = await read()
  const [margin, fees, total] = items as [Item, Item, Item]
  expect(Number(total.money)).toBe(home.data.profit)
  expect(Number(total.money)).toBeCloseTo(Number(margin.money) - Number(fees.money))

  const staff = fees.children!.find(({ label }) => label === '人员费用')!
  staff.isShow = 'N'
  // The total isn't sent back; it has to be worked out anew. With a margin of 1000 and fees of
  // 300, 120 of them for staff, the profit would rise from 700 to 820.
  const templateContext = JSON.stringify([margin, fees])
  await boss(`${B}EnterpriseProfit/insertEnterpriseProfit.html`, { templateContext })
  expect(Number((await read())[2]!.money)).toBeCloseTo(Number(total.money) + Number(staff.money))
})
