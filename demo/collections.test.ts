import { beforeAll, expect, test } from 'vitest'
import { advanced, GENERAL_BRAND, openAmt, owed, type Bill, type Book } from './company/book.ts'
import { money } from './company/money.ts'
import { strike } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

/** Three shops, of which the first pays for all. */
const [PAYER, OTHER] = ['300481', '300569'] as const

let server: DemoServer
let book: Book
let boss: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer()
  boss = await phoneOf(server, 'boss')
  // Two years of bills are written here, which takes its time.
  book = server.company.book
}, 60_000)

function sell(customerID: string, amount: number): Bill {
  const { today } = server.company
  const postings = [owed(amount)]
  return book.add({ billType: 'XSD', date: today, userID: '1002', customerID, totalAmt: amount, postings })
}

test('what is open on the bills of a customer is what he owes', () => {
  const { customers } = server.company
  for (const { customerID } of customers) {
    const open = book.openDebtsOf(customerID).reduce((sum, debt) => sum + debt.openAmt, 0)
    expect(open).toBeCloseTo(book.balanceOf(customerID).arrearAmt)
  }
})

test('a unit pays the bills of its shops as far as they are open, and is given back what it paid', async () => {
  const { company } = server
  const bills = [sell(PAYER, 100), sell(OTHER, 200)]
  company.book.add({
    ...{ billType: 'SKD', date: company.today, userID: '1002', customerID: OTHER },
    postings: [advanced(50)],
  })
  const balances = () => [PAYER, OTHER].map((id) => company.book.balanceOf(id))
  const before = balances()

  const pay = (first: number) =>
    boss('settlementCustomer/updateArrearsMobile.html', {
      settlementCustomerId: PAYER,
      ...{ discountAmt: 20, payAmt: first + 130, prePayAmt: 50, handleID: '1001' },
      arrearsList: bills.map(({ billNo }, at) => ({
        id: `${billNo}-${GENERAL_BRAND}`,
        billNo,
        thisPayAmt: at ? 200 : first,
        thisDiscountAmt: at ? 0 : 20,
      })),
      payList: [{ accountID: '1001', payAmt: first + 130 }],
      prepayList: [{ financialBrandID: GENERAL_BRAND, prePayAmt: 50 }],
    })
  expect(await pay(101)).toMatchObject({ code: 'B0001', message: expect.stringContaining('待结算￥100') })
  const { data: billNo } = await pay(100)
  expect(bills.map(openAmt)).toEqual([0, 0])
  const [payer, other] = balances()
  expect(payer!.arrearAmt).toBeCloseTo(before[0]!.arrearAmt - 100)
  expect(other).toEqual({
    arrearAmt: money(before[1]!.arrearAmt - 200),
    prePayAmt: money(before[1]!.prePayAmt - 50),
  })
  const sale = { billNo: bills[1]!.billNo, billType: 'XSD' }
  const { data } = await boss('billdetail/selectBillDetail.html', sale)
  expect(data.strikeDetailList).toMatchObject([{ billNo, strikAmt: 200 }])

  strike(company, [company.book.billWith(billNo)!])
  expect([balances(), bills.map(openAmt)]).toEqual([before, [100, 200]])
})

test('a bill that stands twice in one collection is refused', async () => {
  const bill = sell(PAYER, 60)
  const { billNo: soureBillNo } = bill
  const collect = (...strikAmts: number[]) =>
    boss('/Account/salPayVueMobile/addAndRecordPayInfoForMobile.html', {
      ...{ customerID: PAYER, financialBrandID: GENERAL_BRAND, totalAmt: 60, payAmt: 60, cashsPayAmt: 60 },
      strikePerOrder: JSON.stringify(strikAmts.map((strikAmt) => ({ soureBillNo, strikAmt }))),
    })
  expect(await collect(30, 30)).toMatchObject({ message: expect.stringContaining('重复') })
  expect(openAmt(bill)).toBe(60)
  await collect(60)
  expect(openAmt(bill)).toBe(0)
})
