/*
 * Checks what bills do to goods, debts and money, and that striking them undoes it. Most tests
 * write a bill with post or through a request, send further requests from the phone of the boss or
 * of staff, and compare state() before and after by changeSince. The rest look at how bills are
 * copied, found and shown in menus, and at how goods keep their cost. All share one server, one
 * customer and one order meeting from beforeAll, and bills pile up from test to test, so the tests
 * compare changes and not absolute figures. Settings changed on the way stay changed unless a test
 * puts them back.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { billMenu, type BillRef } from '@/domain/bill/billMenu'
import { FAMILIES } from '@/pages/report/visitBillDetail/families'
import { advanced, CASH, GENERAL_BRAND, owed, paid, type Bill, type Draft } from './company/book.ts'
import { moneyFigures, salesFigures } from './company/figures.ts'
import { money } from './company/money.ts'
import type { OrderMeet } from './company/orderMeets.ts'
import { postBills, strike } from './company/posting.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const [MAIN, RETURNS, VEHICLE] = ['401', '403', '451'] as const
const SUPPLIER = '601'

let server: DemoServer
let boss: Awaited<ReturnType<typeof phoneOf>>
let sales: typeof boss
/** A customer who owes nothing and has goods to come from an order meeting. */
let customerID: string
/**
 * The first meeting of that customer. Its first item is the goods that most bills here carry, so
 * that one set of figures shows every move.
 */
let meet: OrderMeet
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  boss = await phoneOf(server, 'boss')
  sales = await phoneOf(server, 'sales')
  const { book, orderMeets } = server.company
  // Starting from no debt keeps the debts seen later down to those that the tests make themselves.
  customerID = [...orderMeets.keys()].find((id) => !book.balanceOf(id).arrearAmt)!
  meet = orderMeets.get(customerID)![0]!
}, 60_000)

/**
 * A function, because meet is filled in beforeAll, long after the tables of this file are built.
 * Reading it while the file loads would fail.
 */
const item = () => meet.items[0]!
/**
 * Lines of large units at 50 each, so the usual lines(2) comes to 100, the sum that the postings
 * in the table below add up to. The meeting's id ties the line to the goods still to come from it.
 */
const lines = (salUnitQty: number) => [
  {
    goods: item().goods,
    isLargess: item().isLargess,
    ...{ salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt: salUnitQty * 50 },
    salOrderMeetID: meet.salOrderMeetID,
  },
]

/**
 * Books one bill straight into the company, past the requests. What the draft says wins over the
 * defaults: today, user 1002 and two large units. The date matters, since state() reads its sales
 * and money for today alone.
 */
const post = (draft: Pick<Draft, 'billType'> & Partial<Draft>): Bill => {
  const common = { date: server.company.today, userID: '1002', lines: lines(2) }
  return postBills(server.company, [{ ...common, ...draft }])[0]!
}

/** All that a bill can change: goods in large units, and money. */
function state(): Record<string, number> {
  const { book, stock, today } = server.company
  const { goods, qty } = item()
  // Stock is kept in the smallest unit. Divided by the conversion, a move of two boxes reads as 2,
  // however many pieces a box holds.
  const large = (smallest: number) => smallest / goods.salUnitConversion
  const sold = salesFigures(book, 'Day', today)
  return {
    main: large(stock.qtyOf(MAIN, goods)),
    returns: large(stock.qtyOf(RETURNS, goods)),
    vehicle: large(stock.qtyOf(VEHICLE, goods)),
    toCome: large(qty),
    debt: book.balanceOf(customerID).arrearAmt,
    advance: book.balanceOf(customerID).prePayAmt,
    supplier: book.balanceOf(SUPPLIER).arrearAmt,
    sold: sold.totalSaleMoney,
    cost: sold.cost,
    money: moneyFigures(book, 'Day', today).currentPeriodNetAmt,
  }
}
/**
 * Keeps only the figures that moved, so an empty object means that nothing changed, and a figure
 * that moved by surprise fails the comparison too. Rounding by money comes before the filter,
 * otherwise a tiny remainder of a subtraction would count as a change.
 */
function changeSince(before: Record<string, number>) {
  const changes = Object.entries(state()).map(([key, now]) => [key, money(now - before[key]!)] as const)
  return Object.fromEntries(changes.filter(([, change]) => change))
}

const SALE = '/Account/vehicleMobile/updateRedStrikVehicleMobile.html'
/**
 * Each row has a name, the path that strikes such a bill, its draft, and the whole change that it
 * makes. The sale takes 2 units at 50 off the vehicle: 30 is paid in cash and 70 owed, so sold
 * rises by 100, debt by 70 and money by 30. Money that leaves is a negative payment, as in the
 * purchase, where 40 is paid and 60 stays owed to the supplier. Drafts are functions since
 * customerID and the goods are unknown until beforeAll has run.
 */
const BILLS: [name: string, path: string, draft: () => Parameters<typeof post>[0], change: object][] = [
  [
    'a sale',
    SALE,
    () => ({ billType: 'XSD', customerID, outWarehouseID: VEHICLE, postings: [paid(CASH, 30), owed(70)] }),
    { vehicle: -2, debt: 70, money: 30, sold: 100 },
  ],
  [
    'a return',
    SALE,
    () => ({ billType: 'XST', customerID, inWarehouseID: RETURNS, postings: [advanced(100)] }),
    { returns: 2, advance: 100, sold: -100 },
  ],
  [
    'an exchange',
    SALE,
    () => ({ billType: 'CHD', customerID, outWarehouseID: VEHICLE, inWarehouseID: RETURNS, totalAmt: 0 }),
    { vehicle: -2, returns: 2 },
  ],
  [
    'owed goods',
    SALE,
    () => ({ billType: 'HHD', customerID, outWarehouseID: MAIN, lines: lines(1), totalAmt: 0 }),
    { main: -1, toCome: -1 },
  ],
  [
    'an order at a meeting',
    '/Account/salOrderItemForMobile/updateRedStrikForMobile.html',
    () => ({ billType: 'DHD', customerID, postings: [paid(CASH, 100)] }),
    { toCome: 2, money: 100 },
  ],
  [
    'a purchase',
    '/Account/purchaseInStockMobile/updateRed.html',
    () => ({
      ...{ billType: 'CGD', supplierID: SUPPLIER, inWarehouseID: MAIN },
      postings: [paid(CASH, -40), owed(60)],
    }),
    { main: 2, supplier: 60, money: -40 },
  ],
  [
    'a purchase return',
    '/Account/purchaseReturnStockMobile/updateRed.html',
    () => ({ billType: 'CGT', supplierID: SUPPLIER, outWarehouseID: MAIN, postings: [owed(-100)] }),
    { main: -2, supplier: -100 },
  ],
  [
    'a transfer',
    '/Account/invWarehouseMobile/updateRedStrik.html',
    () => ({ billType: 'DBD', outWarehouseID: MAIN, inWarehouseID: VEHICLE }),
    { main: -2, vehicle: 2 },
  ],
  [
    'a fee',
    '/Account/feebillForVue/customerFeeForVue/isRedStrikForFeeForVue.html',
    () => ({ billType: 'FYD', payType: 'D', lines: [], totalAmt: 20, postings: [paid(CASH, -20)] }),
    { cost: 20, money: -20 },
  ],
]

describe('strikes once, and undoes all that it did:', () => {
  it.each(BILLS)('%s', async (_, path, draft, change) => {
    const before = state()
    const { billNo, billType } = post(draft())
    // Checked before striking, or a bill that never did anything would pass as well undone.
    expect(changeSince(before)).toEqual(change)

    const isFee = billType === 'FYD'
    // The path for fees answers with the word success where the others answer 0.
    expect((await boss(path, { billNo, billType })).code).toBe(isFee ? 'success' : 0)
    expect(changeSince(before)).toEqual({})
    // The second strike must be refused as already struck. If it went through, the goods and money
    // would be given back twice, which the next comparison would show.
    expect(await boss(path, { billNo, billType })).toMatchObject({ code: 'B0001', message: /已红冲/ })
    expect(changeSince(before)).toEqual({})

    // A struck bill is kept and can still be opened, now with the status that says so.
    const { data } = await boss('billdetail/selectBillDetail.html', { billNo, billType })
    expect(data).toMatchObject({ billNo, billStatusStr: '已红冲' })
  })
})

describe('a bill that waits', () => {
  // Status A makes the bill wait: posting it moves no goods yet.
  const TRANSFER = { billType: 'DBD', billStatus: 'A', outWarehouseID: MAIN, inWarehouseID: VEHICLE } as const
  const APPROVE = '/Account/invWarehouseMobile/updateRecord.html'
  const CANCEL = '/Account/invWarehouseMobile/cancelInvMove.html'

  it('moves goods once it is approved, from where the keeper says', async () => {
    const before = state()
    const { billNo } = post(TRANSFER)
    expect(changeSince(before)).toEqual({})
    // The draft sends the goods to the vehicle, the approval to the returns house. The approval
    // wins, so returns gains 2 and the vehicle nothing.
    const approval = { billNo, outWarehouseID: MAIN, inWarehouseID: RETURNS }
    // Asked first by someone without the right to approve. Had this gone through, the boss's
    // approval after it would be refused as a second one.
    expect((await sales(APPROVE, approval)).message).toBe('您没有审核的权限')
    expect((await boss(APPROVE, approval)).code).toBe(0)
    expect(changeSince(before)).toEqual({ main: -2, returns: 2 })
    expect((await boss(APPROVE, approval)).message).toContain('已审核')
    // Once approved, the transfer can be neither approved again nor cancelled. Both are answered
    // with the same words, and the goods stay where they went.
    expect((await boss(CANCEL, approval)).message).toContain('已审核')
    expect(changeSince(before)).toEqual({ main: -2, returns: 2 })
  })

  it('stays as it is when there are not enough goods', async () => {
    const before = state()
    // More large units than the main house holds. Posting such a bill works because it waits, and
    // the shortage comes up at the approval.
    const { billNo } = post({ ...TRANSFER, lines: lines(99_999) })
    expect((await boss(APPROVE, { billNo })).message).toContain('库存不足')
    expect(changeSince(before)).toEqual({})
    // The refused approval left the bill waiting, so it can still be cancelled. After that it is
    // void and no longer open to approval.
    expect((await boss(CANCEL, { billNo })).code).toBe(0)
    expect((await boss(APPROVE, { billNo })).message).toContain('已作废')
  })

  it('is delivered for cash or on credit, and becomes a sale', async () => {
    const before = state()
    const { billNo } = post({ billType: 'XSY', billStatus: 'A', customerID, outWarehouseID: MAIN })
    // Both the number and the type of the order go with each request, and body can add to them or
    // replace them.
    const call = (path: string, body = {}) =>
      boss(`/Account/${path}.html`, { billNo, billType: 'XSY', ...body })
    const deliver = () =>
      call('salOrderMobile/updateReceiptDeliveryOrder', { arrearPayType: 2, operationType: 'Y' })
    // An order in status A still waits to be dispatched, so delivery is refused until the next
    // request has moved it on.
    expect((await deliver()).message).toContain('待调度')
    await call('salOrderForMobile/updateDeliveryOrderForMobile')
    expect((await deliver()).code).toBe(0)
    // With arrearPayType 2 nothing is paid on delivery: the whole 100 becomes debt, and money does
    // not show up among the changes.
    expect(changeSince(before)).toEqual({ main: -2, debt: 100, sold: 100 })
    const { data } = await boss('billdetail/selectBillDetail.html', { billNo, billType: 'XSY' })
    expect(data).toMatchObject({
      consignAmt: 100,
      detailList: [{ isShowConsignStr: 'Y', consignTotalAmt: 100 }],
    })

    // A struck sale leaves its order where it was before; a struck order is void.
    const order = server.company.book.billWith(billNo)!
    // Strikes the sale that the delivery wrote, not the order itself. The order falls back to B,
    // past its dispatch, and can be delivered at once.
    expect((await boss(SALE, { billNo: order.delivery!.billNo })).code).toBe(0)
    expect([changeSince(before), order.billStatus]).toEqual([{}, 'B'])
    expect((await deliver()).code).toBe(0)
    // This time the order is struck while it is delivered. The empty change shows that its sale
    // was undone along with it.
    await call('salOrderMobile/updateRedStrikOrder')
    expect([changeSince(before), order.billStatus]).toEqual([{}, 'D'])
  })
})

describe('a copy', () => {
  const BRANCH = '402'
  const OPEN = 'billdetail/selectBillDetail.html'
  // Each row gives the path, the house expected as currentWarehouseID and the draft. The second
  // path keeps 402 for a sale from there, but answers a sale from 452 with 451, the vehicle of the
  // user who asks. A return that names only the house it went into gets 451 as well.
  it.each<[string, string, Parameters<typeof post>[0]]>([
    [OPEN, BRANCH, { billType: 'CGD', supplierID: SUPPLIER, inWarehouseID: BRANCH }],
    [OPEN, BRANCH, { billType: 'XSY', billStatus: 'A', outWarehouseID: BRANCH }],
    ['billdetail/selectVehicleCapitalNew.html', BRANCH, { billType: 'XSD', outWarehouseID: BRANCH }],
    ['billdetail/selectVehicleCapitalNew.html', VEHICLE, { billType: 'XSD', outWarehouseID: '452' }],
    ['billdetail/selectVehicleCapitalNew.html', VEHICLE, { billType: 'XST', inWarehouseID: RETURNS }],
  ])(
    "by %s goes to %s, where its bill was; only vehicles are everybody's own",
    async (path, house, draft) => {
      // The customer is added here because the table is built before customerID is known.
      // Purchases name a supplier instead and go without one.
      const { billNo } = post({ ...(draft.supplierID ? {} : { customerID }), ...draft })
      expect((await sales(path, { billNo })).data.currentWarehouseID).toBe(house)
    },
  )

  it('has all that was said of its goods', async () => {
    const { itemID, moreCodeList } = server.company.goods.find((each) => each.moreCodeList.length > 1)!
    // Takes the second flavour, since a lookup that simply fell back on the first would otherwise
    // go unnoticed.
    const [, { flavorID, flavorDesc }] = moreCodeList as [object, (typeof moreCodeList)[number]]
    // Sends the flavour by its description only. The saved line must come back with the matching
    // flavorID.
    const sold = { itemID, salUnitQty: 1, flavorDesc }
    const dates = { productionDate: '2026-03-01', returnProductionDate: '2025-11-01' }
    // Saves a return and an exchange in one request. The answer bears the number of the composite
    // bill under ZHD.
    const { data: saved } = await boss('saleMobile/saleRecordSave', {
      ...{ customerID, returnWarehouseID: RETURNS, billStatus: 'A' },
      ...{ exchangeWarehouseID: MAIN, exchangeInWarehouseID: RETURNS },
      returnItemList: [{ ...sold, causeDesc: '滞销' }],
      exchangeItemList: [{ ...sold, ...dates }],
    })
    const { data: bought } = await boss('mobilePurReceive/savePurReceive', {
      ...{ customerID: SUPPLIER, warehouseID: MAIN, billOrderStatus: 'A' },
      itemList: [{ itemID, salUnitQty: 1, isLargess: 'T', batchName: 'B7' }],
    })
    const linesOf = async (billNo: string) => (await boss(OPEN, { billNo })).data.detailList
    const causes = (await boss('mobile/enterSearch/selectReturnCaseList.html')).data
    // The return was sent with the words of its cause, so the id to expect is looked up in the
    // list that the server offers.
    const { causeID } = causes.find(({ causeDesc }: { causeDesc: string }) => causeDesc === '滞销')
    // The goods come back in two groups, the return before the exchange. The production date of
    // the exchanged goods is expected under two names.
    expect(await linesOf(saved.ZHD)).toMatchObject([
      { itemList: [{ causeID, flavorID, priceRatio: 1 }] },
      { itemList: [{ ...dates, saleProductionDate: dates.productionDate }] },
    ])
    expect(await linesOf(bought.billNo)).toMatchObject([{ batchName: 'B7', isLargessFormat: '搭赠补货' }])
  })
})

describe('refuses to strike', () => {
  const sale = { billType: 'XSD', outWarehouseID: VEHICLE } as const
  // Each row writes its own bill and gives the words of the refusal. Writing is left to a function
  // for the same reason as in BILLS: the customer is not known yet.
  it.each<[string, () => Bill, string]>([
    [
      'a sale whose debt was collected',
      () => {
        const bill = post({ ...sale, customerID, postings: [owed(100)] })
        // The clearing ties the collection to this very sale. Striking the sale alone would leave
        // a payment for a debt that is gone, so the answer asks to strike the collection first.
        const clearings = [{ bill, brandID: GENERAL_BRAND, amount: 100 }]
        post({ billType: 'SKD', customerID, lines: [], postings: [paid(CASH, 100), owed(-100)], clearings })
        return bill
      },
      '请先红冲收款单',
    ],
    [
      'goods that came in and have left again',
      () => {
        const bill = post({ billType: 'CGD', supplierID: SUPPLIER, inWarehouseID: '405', lines: lines(9999) })
        // All 9999 units move on to the main house, so house 405 no longer has what striking the
        // purchase would take out of it.
        post({ billType: 'DBD', outWarehouseID: '405', inWarehouseID: MAIN, lines: lines(9999) })
        return bill
      },
      '库存不足',
    ],
  ])('%s', async (_, write, message) => {
    const { billNo, billType } = write()
    // Taken after the bills are written, since here the strike is to change nothing, not to lead
    // back to the start.
    const before = state()
    const path = billType === 'XSD' ? SALE : '/Account/purchaseInStockMobile/updateRed.html'
    expect((await boss(path, { billNo, billType })).message).toContain(message)
    expect(changeSince(before)).toEqual({})
  })

  it('one half of what was settled as one, but both together', async () => {
    const before = state()
    const { itemID } = item().goods
    const line = (salUnitPrice: number) => [{ itemID, salUnitQty: 1, salUnitPrice }]
    // One unit sold at 50 and one returned at 20 are settled by a single payment of 30. That is
    // why sold and money both rise by 30 while goods leave the main house and enter the returns
    // house.
    const { data } = await boss('saleMobile/saleRecordSave', {
      ...{ customerID, saleWarehouseID: MAIN, returnWarehouseID: RETURNS, billStatus: 'B' },
      ...{ saleItemList: line(50), returnItemList: line(20) },
      arrearAndPrepayDetail: { cashDetailList: [{ accountID: CASH, payAmt: 30 }] },
    })
    const saved = { main: -1, returns: 1, sold: 30, money: 30 }
    // The return cannot be struck by itself, because the 30 paid covers the difference of both
    // halves. Striking by the number of the composite bill undoes the two at once.
    expect((await boss(SALE, { billNo: data.XST })).message).toContain('一起结算')
    expect(changeSince(before)).toEqual(saved)
    expect((await boss('saleMobile/redSynthesize', { billNo: data.ZHD, billType: 'ZHD' })).code).toBe(0)
    expect(changeSince(before)).toEqual({})
  })

  it('what the user has no right to', async () => {
    const { billNo } = post({ ...sale, customerID, postings: [paid(CASH, 100)] })
    // The bill is the user's own, as post writes it for 1002, and striking it is refused all the
    // same.
    expect((await sales(SALE, { billNo })).message).toBe('您没有红冲的权限')
  })
})

describe('finding', () => {
  // Asks for the first page of 20 as the boss unless told otherwise. What the body says goes over
  // the defaults.
  const find = async (body: object, phone = boss): Promise<Record<string, unknown>[]> =>
    (await phone('customervisit/selectHeadOrderReport.html', { page: 1, size: 20, ...body })).data

  it('finds a composite bill and its sale by all that is known of it', async () => {
    const { today, goods } = server.company
    // The last goods still enabled are taken so that a search by goods has few other bills to
    // bring up before this one.
    const rare = goods.filter(({ isEnabled }) => isEnabled === 'Y').at(-1)!
    const line = { itemID: rare.itemID, invUnitQty: 1, invUnitPrice: 5 }
    const purchase = { goods: rare, isLargess: 'Z', salUnitQty: 1, midUnitQty: 0, invUnitQty: 0, totalAmt: 1 }
    // Puts one large unit on the vehicle first, so that the sale of one small unit below has
    // something to take from.
    post({ billType: 'CGD', supplierID: SUPPLIER, inWarehouseID: VEHICLE, lines: [purchase] })
    const { data } = await sales('saleMobile/saleRecordSave', {
      ...{ customerID, saleWarehouseID: VEHICLE, billStatus: 'B', remark: '放在二楼', vehicleNo: 'DXD1' },
      saleItemList: [line],
      arrearAndPrepayDetail: { cashDetailList: [{ accountID: CASH, payAmt: 5 }] },
    })
    const day = { beginDate: today, endDate: today }
    // Each entry is one way to look for the same sale: by customer and salesman, by the end of the
    // number, by goods, by the number of the visit, and by a part of the remark. Ids of customers
    // and salesmen are sent in quotes, and the visit goes by billNo although it was saved as
    // vehicleNo.
    const queries = {
      customer: { ...day, customerID: `'${customerID}'`, salesmanID: "'1002'" },
      number: { billNoNew: data.ZHD.slice(-8) },
      goods: { ...day, itemID: rare.itemID },
      visit: { billNo: 'DXD1' },
      remark: { remark: '二楼' },
    }
    for (const [name, query] of Object.entries(queries)) {
      const rows = await find({ ...query, billType: 'ZHD' })
      expect(rows[0], name).toMatchObject({ billNo: data.ZHD, salTotalAmt: 5, salBillStatusStr: '已审核' })
      // The number searched for is that of the composite bill, so its sale, which has a number of
      // its own, is left out there.
      if (name !== 'number')
        expect((await find({ ...query, billType: 'XSD' }))[0], name).toMatchObject({ billNo: data.XSD })
    }
    // The status narrows the search even when the number of the visit fits: the sale is approved
    // and therefore does not show under C.
    expect(await find({ ...queries.visit, billType: 'XSD', billStatus: "'C'" })).toEqual([])
  })

  it('counts under each tab what the tab then lists', async () => {
    const month = { beginDate: '2000-01-01', endDate: server.company.today }
    const ask = async (path: string, body: object) =>
      (await boss(`customervisit/selectHeadOrder${path}.html`, { ...month, ...body })).data
    // One request brings the counts of all tabs, although it names a single type. The loop then
    // looks up each family in that answer.
    const counts = await ask('CountReport', { billType: 'SKD', billStatus: "'A','B','C'" })
    for (const { billType, shown } of FAMILIES) {
      expect(counts[billType], billType).toBeGreaterThan(0)
      // Asks for the total with just the statuses that the tab shows, joined by commas. A family
      // whose list shows other statuses than its count covers would fail here.
      const { billNum } = await ask('ReportTotal', { billType, billStatus: [...shown].join() })
      expect(billNum, billType).toBe(counts[billType])
    }
  })

  it('finds each kind of order under its tab, and redemptions by the words of the tab', async () => {
    const all = { beginDate: '2000-01-01', size: 500 }
    const PARTS = { XSY: ['XSY', 'HDD', 'JOD'], XTY: ['XTY', 'CHDD'] }
    for (const [billType, types] of Object.entries(PARTS))
      for (const billTypeSelect of types) {
        const rows = await find({ ...all, billType, billTypeSelect })
        // Comparing sets also rules out an empty answer, since no rows would give an empty set and
        // not the one type asked for.
        expect(new Set(rows.map((row) => row.billType))).toEqual(new Set([billTypeSelect]))
      }
    for (const [billStatus, letter] of [
      ['B', 'C'],
      ['C', 'D'],
    ] as const) {
      // Redemptions are stored with one letter and searched for with another: B is found by C, and
      // C by D. They are listed under the tab of fees, hence the other type in the search.
      const { billNo } = post({ billType: 'FHD', customerID, lines: [], billStatus })
      const rows = await find({ billType: 'FYD', billNoNew: billNo, billStatus: letter })
      expect(rows, letter).toHaveLength(1)
    }
  })

  it('strikes an exchange that waits for its delivery, as its row offers', async () => {
    const houses = { outWarehouseID: MAIN, inWarehouseID: RETURNS }
    const order = post({ billType: 'CHDD', billStatus: 'B', customerID, ...houses })
    const [row] = await find({ billType: 'XTY', billNoNew: order.billNo })
    const context = { rights: [], power: {}, user: { userTypeCode: '001' } }
    // The menu is worked out from the row just as the server sent it. If a field that the menu
    // needs were missing there, striking would not be offered.
    expect(billMenu(row as unknown as BillRef, context).operationMenu).toContain('红冲')
    expect((await boss(SALE, { billNo: order.billNo, billType: 'CHDD' })).code).toBe(0)
    expect(order.billStatus).toBe('D')
  })

  it('is struck by staff in older editions, unless a switch takes the word from its menu', async () => {
    const { settings } = server.company
    const user = { id: '1002', userTypeCode: '004' }
    // Posts each kind of bill anew and notes two things about it: whether the menu offers the
    // strike, and whether the server refuses it for want of the right. The settings are those of
    // the shared company and last beyond the call, so each call builds on the one before.
    const strikeAll = async (changes: object) => {
      Object.assign(settings, changes)
      const [refused, offered]: string[][] = [[], []]
      for (const [, path, draft] of BILLS) {
        const { billNo, billType } = post(draft())
        const ref = { billNo, billType, billStatus: 'B', salesmanID: user.id }
        const menu = billMenu(ref, { rights: [], power: settings, user })
        if (menu.operationMenu.includes('红冲')) offered!.push(billType)
        // Counts only the refusal for want of a right. An answer with other words would not land
        // in the list.
        if ((await sales(path, { billNo, billType })).message === '您没有红冲的权限') refused!.push(billType)
      }
      return { refused, offered }
    }
    const all = BILLS.map(([, , draft]) => draft().billType)
    expect(await strikeAll({})).toEqual({ refused: all, offered: [] })
    expect((await strikeAll({ enterpriseVersion: 99 })).refused).toEqual([])
    const others = all.filter((type) => type !== 'FYD')
    // Version 99 still holds from the call before. The switch takes the strike away from
    // everything but fees, in the menu and on the server alike.
    expect(await strikeAll({ isAllowRed: 'N' })).toEqual({ refused: others, offered: ['FYD'] })
    // Puts both settings back for the tests that follow, which use the same company.
    Object.assign(settings, { enterpriseVersion: 100, isAllowRed: 'Y' })
  })

  it('goes a step back for the keeper, who finds it in the history', async () => {
    const [billNo] = (await boss('/demo/control', { orders: 1, state: 'B' })).data
    const revoke = async (phone: typeof boss) =>
      (await phone('mobileSalOrderPromotion/updateBatchReverseCheck', { billNos: [billNo] })).message
    // The elements are awaited in order, so the refused attempt comes first and must leave the
    // order as it was for the keeper.
    expect([await revoke(sales), await revoke(await phoneOf(server, 'keeper'))]).toEqual([
      '您没有撤销审核的权限',
      '操作成功',
    ])
  })

  it('shows staff only their own bills where the enterprise wants it', async () => {
    const { billNo } = post({ billType: 'XSD', userID: '1005', customerID, outWarehouseID: MAIN })
    // Stays switched on for the rest of the file. The tests below ask as the boss, who still finds
    // the bills of others.
    await boss('/demo/control', { settings: { isOnlyOneselfBill: 'Y' } })
    const rows = await find({ billType: 'XSD', size: 50 }, sales)
    expect(rows.every(({ salesmanID }) => salesmanID === '1002')).toBe(true)
    // Writes a new bill of user 1005 each time and gives the code with which the phone's request
    // to open it is answered.
    const open = async (phone: typeof sales, draft: Partial<Draft> & Pick<Draft, 'billType'>) =>
      (await phone('billdetail/selectBillDetail.html', { billNo: post({ userID: '1005', ...draft }).billNo }))
        .code
    const [keeper, driver] = [await phoneOf(server, 'keeper'), await phoneOf(server, 'driver')]
    const transfer = {
      billType: 'DBD',
      billStatus: 'A',
      outWarehouseID: MAIN,
      inWarehouseID: VEHICLE,
    } as const
    const order = { billType: 'XSY', billStatus: 'A', customerID } as const
    const debt = { billType: 'DHD', customerID, postings: [owed(100)] } as const
    // None of the three belongs to the one who opens it, yet each opens: the waiting transfer for
    // the keeper, the waiting order and the order with a debt for the driver. The collection after
    // them does not open for the driver.
    const opened = [await open(keeper, transfer), await open(driver, order), await open(driver, debt)]
    expect(opened).toEqual([0, 0, 0])
    expect(await open(driver, { billType: 'SKD', customerID, lines: [] })).not.toBe(0)
    expect((await find({ billType: 'XSD', billNoNew: billNo })).length).toBe(1)
  })
})

it('a goods form that was open during a purchase leaves the cost as it is by now; a change of the cost is one', async () => {
  const { company } = server
  const { goods } = item()
  const { data: form } = await boss('item/selectItemMasterByID', { id: goods.itemID })
  // Holds the cost as it was when the form was opened. The line after it raises the cost, as a
  // purchase in the meantime would.
  const priceInfo = [{ isInvOrSal: 'I', costPrice: goods.costPrice, SalPrice: goods.invUnitPrice }]
  goods.costPrice += 1
  const { costPrice } = goods
  for (const path of ['item/updateItemMaster', 'pubitemMaster/updateItemMaster.html'])
    expect((await boss(path, { ...form, priceInfo: JSON.stringify(priceInfo) })).code).toBe(0)
  // Both ways of saving sent the old cost, and neither may write it back over the newer one.
  expect(company.goodsWith(goods.itemID).costPrice).toBe(costPrice)
  // The request made for changing the cost does set it, unlike the form.
  await boss('item/updateItemCostPrice', { itemID: goods.itemID, invCostPrice: 2.5 })
  expect(goods.costPrice).toBe(2.5)
})

it('a price with fractions of a cent comes back as it was typed', async () => {
  const { goods } = item()
  goods.invUnitPrice = 1.7083
  const { data: form } = await boss('item/selectItemMasterByID', { id: goods.itemID })
  expect(form.priceInfoList1).toContainEqual(
    expect.objectContaining({ columnName: 'SalPrice', invUnitPrice: 1.7083 }),
  )
})

it('goods cost what was paid for them on average; what was sold before keeps its cost', () => {
  const { company } = server
  // Goods with no stock in any house, so that the average below starts from nothing and each
  // figure follows from the bills of this test alone.
  const goods = company.goods.find((each) => !company.stock.qtyOfAll(each) && each.salUnitConversion > 9)!
  goods.costPrice = 0
  const boxes = (salUnitQty: number, price: number) => [
    { ...lines(salUnitQty)[0]!, goods, isLargess: 'Z', totalAmt: salUnitQty * price },
  ]
  const buy = (qty: number, price: number, more = {}) =>
    post({ billType: 'CGD', supplierID: SUPPLIER, inWarehouseID: MAIN, lines: boxes(qty, price), ...more })
  const margin = () => salesFigures(company.book, 'Day', company.today).grossMargin
  const before = margin()
  // Gives the cost of one box and the margin earned since the start of the test, both rounded to
  // cents. Other sales of the day are in before and drop out.
  const figures = () => [money(goods.costPrice * goods.salUnitConversion), money(margin() - before)]

  // Ten boxes at 80 make 800, less the discount of 50 is 750, so a box costs 75.
  buy(10, 80, { discountAmt: 50, totalAmt: 750 })
  expect(figures()).toEqual([75, 0])
  // Four boxes sold for 400 had cost 300, which leaves a margin of 100.
  const sale = post({ billType: 'XSD', customerID, outWarehouseID: MAIN, lines: boxes(4, 100) })
  expect(figures()).toEqual([75, 100])
  // Six boxes left at 75 are 450, and six more at 100 add 600: 1050 for 12 boxes is 87.50 each.
  // The margin stays at 100 because the sale keeps the cost it was made at.
  const dearer = buy(6, 100)
  expect(figures()).toEqual([87.5, 100])
  // Takes the 600 and the six boxes out again, which leads back to 75.
  strike(company, [dearer])
  expect(figures()).toEqual([75, 100])
  buy(6, 100)
  // The boxes come back at what they had cost: 16 boxes for 1350.
  strike(company, [sale])
  // 1350 divided by 16 is 84.375, rounded to 84.38. With the sale gone, its margin is gone too.
  expect(figures()).toEqual([84.38, 0])
})
