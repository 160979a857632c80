/*
 * Checks how debts are collected: one shop pays the bills of others, and striking the payment
 * gives everything back. The bills are mostly added straight to the book, while the collections go
 * through requests as the boss would send them. Open amounts per bill and balances per customer
 * are then compared, as both must tell the same story. The tests share one book, so they measure
 * changes from what they found. The last one alters the file of a further customer and follows the
 * new payer and price into the answers.
 */
import { beforeAll, expect, test } from 'vitest'
import { advanced, GENERAL_BRAND, openAmt, owed, type Bill, type Book } from './company/book.ts'
import { takePrices } from './company/goodsFile.ts'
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

/**
 * Adds a sale that is owed in full. It has no lines, so only the debt of the customer matters
 * here.
 */
function sell(customerID: string, amount: number): Bill {
  const { today } = server.company
  const postings = [owed(amount)]
  return book.add({ billType: 'XSD', date: today, userID: '1002', customerID, totalAmt: amount, postings })
}

test('what is open on the bills of a customer is what he owes', () => {
  const { customers } = server.company
  for (const { customerID } of customers) {
    // Adds up in fractions, so the sum is compared by closeness. A debt missing from the bills, or
    // one left open after it was paid, would part the two.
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

  // With first at 100 the means are 20 discount, 230 cash and 50 advance, 300 in all, which is
  // exactly the 100 and 200 open on the two bills. The discount is a part of the 100 of the first
  // bill, not on top of it.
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
  // One more than is open on the first bill, although the cash was raised to match. The whole
  // collection is refused, not cut down to fit.
  expect(await pay(101)).toMatchObject({ code: 'B0001', message: expect.stringContaining('待结算￥100') })
  const { data: billNo } = await pay(100)
  expect(bills.map(openAmt)).toEqual([0, 0])
  const [payer, other] = balances()
  // The balances were noted before the refused attempt, so a fall of just 100 also shows that the
  // attempt booked nothing.
  expect(payer!.arrearAmt).toBeCloseTo(before[0]!.arrearAmt - 100)
  // The other shop's own debt and own advance go down, although the collection was made for the
  // payer.
  expect(other).toEqual({
    arrearAmt: money(before[1]!.arrearAmt - 200),
    prePayAmt: money(before[1]!.prePayAmt - 50),
  })
  const sale = { billNo: bills[1]!.billNo, billType: 'XSD' }
  const { data } = await boss('billdetail/selectBillDetail.html', sale)
  expect(data.strikeDetailList).toMatchObject([{ billNo, strikAmt: 200 }])
  const asked = { billType: 'SKJ', customerID: `'${OTHER}'`, beginDate: company.today }
  const listed = (await boss('customervisit/selectHeadOrderReport.html', asked)).data
  // Searching by the shop that was paid for finds the collection as well, not only searching by
  // the payer.
  expect(listed.map((row: Bill) => row.billNo)).toContain(billNo)

  strike(company, [company.book.billWith(billNo)!])
  // Striking the collection opens both bills again at their full amounts and returns the advance.
  // Only then are the sales themselves struck.
  expect([balances(), bills.map(openAmt)]).toEqual([before, [100, 200]])

  strike(company, bills)
  expect(bills.map(openAmt)).toEqual([0, 0])
})

test('a bill that stands twice in one collection is refused', async () => {
  const bill = sell(PAYER, 60)
  const { billNo: soureBillNo } = bill
  // The bills to clear travel as JSON text inside the body, one entry for each amount given.
  const collect = (...strikAmts: number[]) =>
    boss('/Account/salPayVueMobile/addAndRecordPayInfoForMobile.html', {
      ...{ customerID: PAYER, financialBrandID: GENERAL_BRAND, totalAmt: 60, payAmt: 60, cashsPayAmt: 60 },
      strikePerOrder: JSON.stringify(strikAmts.map((strikAmt) => ({ soureBillNo, strikAmt }))),
    })
  // Twice 30 is no more than the 60 that is open, so the sum alone would not give it away: the
  // refusal is for the repeated bill.
  expect(await collect(30, 30)).toMatchObject({ message: expect.stringContaining('重复') })
  expect(openAmt(bill)).toBe(60)
  await collect(60)
  expect(openAmt(bill)).toBe(0)
})

test('the file of a customer says who pays, whether by the month, and at which prices', async () => {
  const { company } = server
  const { customerID: id } = company.customers[5]!
  const { data: file } = await boss('customer/selectCustomerInfoById', { id })
  // Sends back the whole file as it was read, with the changes laid over it.
  const save = (more: object) => boss('customer/updateCustomerInfo', { ...file, ...more })
  // This shop has its own bills paid by another, so it cannot be named as the one who pays.
  expect((await save({ settlementCustomerId: OTHER })).message).toContain('不能作为结算单位')
  await save({ settlementCustomerId: PAYER, isMonthCheck: 'Y', itemcodePriceID: 'price4' })

  // The customer has just joined the three shops, so the debt shown for the settlement is that of
  // four.
  const shops = [id, PAYER, OTHER, '300633'].map((shop) => book.balanceOf(shop))
  const settlement = await boss('customerDefine/selectCustomerSettlementBalance.html', { customerID: id })
  expect(settlement.data).toMatchObject({
    settlementCustomerID: PAYER,
    isMonthCheck: 'Y',
    arrearAmt: money(shops.reduce((total, { arrearAmt }) => total + arrearAmt, 0)),
  })

  const goods = company.goods.find(({ isEnabled, salUnitPrice }) => isEnabled === 'Y' && salUnitPrice)!
  // The customer now buys at price4, so 33 must turn up as his price in both searches, while the
  // standard price stays listed beside it.
  takePrices(goods, [{ isInvOrSal: 'S', price4: 33 }], true)
  const query = { customerID: id, keyWords: goods.itemCode, itemID: goods.itemID, size: 9 }
  const [found] = (await boss('sale/selectItemListAPP', query)).data.itemSearchList
  const [normal] = (await boss('saleMobile/selectIsLargessListApp', query)).data
  expect([found.salUnitPrice, normal.salUnitPrice]).toEqual([33, 33])
  expect(found.priceMap).toMatchObject({
    标准价: { salUnitPrice: goods.salUnitPrice },
    会员价: { salUnitPrice: 33 },
  })

  // Only at a special price it is cheaper than usual.
  const line = { goods, isLargess: 'Z', salUnitQty: 1, midUnitQty: 0, invUnitQty: 0, totalAmt: 33 }
  const { billNo } = book.add({
    ...{ billType: 'FX', billStatus: 'A', date: company.today, userID: company.staff[0]!.id, customerID: id },
    lines: [
      { ...line, prices: { salUnitPrice: 33, midUnitPrice: 0, invUnitPrice: 0 } },
      { ...line, isLargess: 'S', prices: { salUnitPrice: 30, midUnitPrice: 0, invUnitPrice: 0 } },
    ],
  })
  const billType = 'FX'
  const listed = await boss('customervisit/selectHeadOrderReport.html', { billType, billNoNew: billNo })
  expect(listed.data).toMatchObject([{ isLargessList: ['A', 'J'] }])
  const { detailList } = (await boss('billdetail/selectBillDetail.html', { billType, billNo })).data
  // The first line was sold at the customer's own 33 and shows no difference, even where the
  // standard price is another.
  expect(detailList).toMatchObject([{ diffPrice: 0 }, { isLargess: 'S' }])
})
