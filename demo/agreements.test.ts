/*
 * Takes display agreements through the demo server: signed, approved, paid by the period in money
 * or goods, struck, and used as templates. The salesman writes and the owner decides, each in his
 * own session, while the company's records are read directly to see what the requests did. The
 * tests share one server, so those that pay first get an agreement of their own from sign, and
 * compare balances and stock with figures read beforehand.
 */
import { expect, test } from 'vitest'
import { now } from './clock.ts'
import { CASH } from './company/book.ts'
import { createDemoServer } from './server.ts'
import { phoneOf, send, signIn } from './testPhone.ts'

const MOBILE = '/erpnew/account/c/wkxgl31jfc/mobile/'
const server = createDemoServer()
const { company } = server
// Two years of bills are written when they are first asked for.
void company.book
const sales = await phoneOf(server, 'sales')
/**
 * The bare session is kept, so that POST and GET requests of the owner can share it.
 */
const owner = await signIn(server, 'boss')
const boss = (path: string, body: object) => send(server, path, body, owner)
const get = (path: string) => send(server, MOBILE + path, {}, owner, 'GET')

const customer = company.customers[40]!
/**
 * Goods are handed over from the van of this salesman, so its stock is the one that must shrink.
 */
const vehicle = company.warehouses.find(({ salesmanID }) => salesmanID === company.staff[1]!.id)!
/**
 * Three periods from today on; the tests add what is paid in each.
 */
const terms = {
  ...{ customerID: customer.customerID, headline: '端架', typeID: '600301', agreementDateSum: '3' },
  ...{ startAgreementTime: company.today, startCashTime: company.today, cashPeriod: '3' },
}

/** Signed by the salesman and approved by the owner. */
async function sign(more: object) {
  // The id sent here doesn't become that of the agreement, so the real one is read from the list
  // below.
  const { code, message } = await sales('mobile/insertAgreement', { ...terms, id: '91001', ...more })
  expect([code, message]).toEqual([0, '操作成功'])
  const list = { customerID: customer.customerID, state: 0, current: 1, size: 20 }
  // Takes the first record, which relies on the newest agreement standing first. State 0 shows
  // that it still waits for approval.
  const [{ id, checkState }] = (await sales('mobile/selectAgreement', list)).data.records
  expect(checkState).toBe(0)
  expect((await boss(`${MOBILE}updateCheckState`, { id, checkState: 1 })).code).toBe(0)
  return String(id)
}
const progress = async (id: string) => (await get(`selectAgreementList/${id}`)).data

test('a period in money is paid from accounts, off the debts or into an advance, and comes back when struck', async () => {
  const id = await sign({ cashWay: 0, cashMoney: '100' })
  const balance = () => company.book.balanceOf(customer.customerID)
  // Spread into a new object, so that these figures stay whatever the book does with its own.
  const before = { ...balance() }
  const pay = (more: object) =>
    sales('mobile/saveSalDocketHead', { id, payAmt: 100, financialBrandID: '2010010101010000000', ...more })

  // 60 in cash and 40 from another account make the 100 of a period. With 50 in cash it is 90,
  // which is refused and uses up no period.
  const split = { payState: 1, cash: 60, billPayDetailList: [{ accountID: '100202', payAmt: 40 }] }
  expect((await pay({ ...split, cash: 50 })).message).toMatch('不符')
  expect((await pay(split)).code).toBe(0)
  // Way 2 lowers the debts by the 100, and way 3 below adds them to the advances. Each uses one of
  // the three periods, so a fourth payment finds the agreement completed.
  expect((await pay({ payState: 2 })).code).toBe(0)
  expect(balance().arrearAmt).toBeCloseTo(before.arrearAmt - 100)
  expect((await pay({ payState: 3 })).code).toBe(0)
  expect(balance().prePayAmt).toBeCloseTo(before.prePayAmt + 100)
  expect((await pay(split)).message).toMatch('已完成')

  // In the evening the salesman has so much less to hand in.
  const { capitalIOCollectResponse: handIn } = (
    await sales('mobile/selectHandinPayment.html', { beginDate: company.today })
  ).data
  // Three bills count, but the sum is 100: what went off the debts or into an advance took no
  // money from the salesman.
  expect(handIn).toMatchObject({ agreementBillNum: 3, agreementPayTotalAmt: 100 })
  const fees = {
    billType: 'FYD',
    billTypeSelect: 'FHD,FOD',
    customerID: customer.customerID,
    page: 1,
    size: 9,
  }
  const { data: listed } = await sales('customervisit/selectHeadOrderReport.html', fees)
  expect(listed).toHaveLength(3)

  const { salDockHeadResponsesList: rows, ...all } = await progress(id)
  expect(all).toMatchObject({ countDone: 3, doneSchedule: '100%', waitingMoney: 0 })
  // The rows run from the newest to the oldest, so the last is the payment from accounts. Its
  // amounts are negative, as money went out.
  const { billNo } = rows.at(-1)
  expect(company.book.billWith(billNo)!.postings).toMatchObject([{ id: CASH, amount: -60 }, { amount: -40 }])
  const paper = await sales('print/selectFHDQObj.html', { billNo })
  expect(paper.data).toMatchObject({ totalAmt: '100.00', accountName: '现金、微信' })
  // Striking one of the three bills opens its period again: two are done and 100 waits.
  expect((await get(`updateRedPunch/${billNo}`)).code).toBe(0)
  expect(await progress(id)).toMatchObject({ countDone: 2, waitingMoney: 100 })
})

test('of a pool no more than a period holds leaves the van; an order counts until it is refused', async () => {
  const [first, second] = company.goods.filter(({ itemID }) => Number(itemID) % 60 === 0)
  const detailList = [first!, second!].map(({ itemID }) => ({ itemID }))
  // A pool: the goods are named without quantities, and 5 of the large unit may be taken per
  // period in any mixture of them.
  const id = await sign({ cashWay: 1, assignWay: 2, detailList, cashCountSalQty: 5 })
  const goods = (one: number, other: number) => ({
    id,
    warehouseID: vehicle.warehouseID,
    itemList: [
      { itemID: first!.itemID, salUnitQty: one, salUnitPrice: 10 },
      { itemID: second!.itemID, salUnitQty: other, salUnitPrice: 10 },
    ],
  })
  const pieces = () => company.stock.qtyOf(vehicle.warehouseID, first!)
  const before = pieces()
  // 3 + 3 = 6 is more than the 5 of a period. The check beforehand and the saving itself both have
  // to refuse it, as a client might skip the check.
  expect((await sales('mobile/selectIfCommodityCount', goods(3, 3))).message).toMatch('最多兑付5大')
  expect((await sales('mobile/saveCommoditySalDocketHead', goods(3, 3))).code).not.toBe(0)
  expect((await sales('mobile/saveCommoditySalDocketHead', goods(3, 2))).code).toBe(0)
  // Stock is counted in pieces, so 3 large units are multiplied by the conversion of the goods.
  expect(before - pieces()).toBe(3 * first!.salUnitConversion)

  // The order takes up the second period at once: of three periods one is left, and with it 1 × 5
  // units.
  await sales('mobile/saveOrderCommoditySalDocketHead', goods(0, 5))
  const { salDockHeadResponsesList, countDone, salAwaitQty } = await progress(id)
  expect([countDone, salAwaitQty]).toEqual([2, 5])
  const order = company.book.billWith(salDockHeadResponsesList[0].billNo)!
  const ref = { billNo: order.billNo, billType: 'FOD' }
  // The order is sent out first; `bring` then reports how it ended, Y for delivered and N for
  // refused.
  await boss('/Account/salOrderForMobile/updateDeliveryOrderForMobile.html', ref)
  const bring = async (operationType: 'Y' | 'N') => {
    const path = '/Account/salOrderMobile/updateReceiptDeliveryOrder.html'
    expect((await boss(path, { ...ref, operationType, arrearPayType: 1 })).code).toBe(0)
  }
  // What was brought is a fee like what was handed over at once, and counts once beside its order.
  const fees = { billType: 'FYD', customerID: customer.customerID, beginDate: company.today }
  const total = async () =>
    (await sales('customervisit/selectHeadOrderReportTotal.html', fees)).data.totalAmt as number
  // Read while the order is still open. The delivery must not change this total, or the same goods
  // would count as two fees.
  const listed = await total()
  await bring('Y')
  const { billNo } = order.delivery!
  // Delivery creates a bill of its own, tied to the order: 5 units at 10 make 50.
  expect(order.delivery).toMatchObject({ billType: 'FHD', payType: 'B', totalAmt: 50 })
  expect([await total(), (await get(`selectAgreementDetailList/${billNo}`)).data.billNo]).toEqual([
    listed,
    billNo,
  ])
  // Once the delivery bill is struck, the order can be answered again, this time with a refusal.
  // Just the first period remains done, and 2 × 5 = 10 units wait.
  await get(`updateRedPunch/${billNo}`)
  await bring('N')
  expect(await progress(id)).toMatchObject({ countDone: 1, salAwaitQty: 10 })
})

test('a template begins today, and its agreement as it was signed', async () => {
  const { records } = (await sales('mobile/selectTemplateList', { keyWords: '', current: 1, size: 9 })).data
  const { id, agreementNumber } = records[0]
  const read = async (asked: object) => (await sales('mobile/selectDetailAgreement', asked)).data
  // Read by its template id, the agreement starts today and pays for the first time in a month.
  const dates = {
    startAgreementTime: company.today,
    startCashTime: now().add(1, 'month').format('YYYY-MM-DD'),
  }
  expect(await read({ id, agreementNumber })).toMatchObject(dates)
  const { startAgreementTime } = company.agreements.with(agreementNumber)
  // Makes sure that the signed date differs from today; otherwise the next check couldn't tell a
  // template from its agreement.
  expect(startAgreementTime < company.today).toBe(true)
  expect(await read({ id: company.agreements.with(agreementNumber).id })).toMatchObject({
    startAgreementTime,
  })
  // Removing a template empties its name; the agreement behind it can still be looked up by its
  // number.
  await sales('mobile/updateTemplate', { id })
  expect(company.agreements.with(agreementNumber).templateName).toBe('')
})

test('a category that is named in part counts only its named goods', async () => {
  const [{ value, children }] = company.categories as [(typeof company.categories)[0]]
  const count = async (itemTypeID: string[]) =>
    (await sales('mobile/selectItemCount', { itemBrandID: [], brandID: [value], itemTypeID })).data
  // An empty list of types stands for the whole category, so naming one child must give fewer
  // goods, but not none.
  const [some, all] = [await count([children[0]!.value]), await count([])]
  expect(some).toBeGreaterThan(0)
  expect(some).toBeLessThan(all)
})

test('the past has agreements of every kind and state, and one behind each old order', () => {
  const all = company.agreements.where(() => true)
  expect(new Set(all.map(({ assignWay }) => assignWay))).toEqual(new Set([0, 1, 2, 3]))
  // Sets are compared as a whole, so a missing decision fails the test as much as an unexpected
  // one, such as 4.
  expect(new Set(all.map(({ decision }) => decision))).toEqual(new Set([0, 1, 2, 3, 5]))
  const orders = company.book.between('2000', '2999').filter(({ billType }) => billType === 'FOD')
  // Without this the loop below would pass on an empty list.
  expect(orders.length).toBeGreaterThan(1)
  for (const order of orders)
    expect(company.agreements.behind(order)).toMatchObject({ customerID: order.customerID })
})
