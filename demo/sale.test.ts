/*
 * Plays the salesman's phone against a demo server: it reads goods, builds lines with the app's
 * own domain code, settles them, sends them, and checks the answer, the stock and the books. Most
 * tests go through save, which takes a cart and, where a test needs them, its own way of paying
 * and extra fields of the body. One server serves the whole run, so bills, stock and balances pile
 * up, and tests compare with values read shortly before. Only the settings are made anew after
 * each test; a record that a test voids or a user it changes must be put back by that test.
 */
import { afterEach, beforeAll, describe, expect, it } from 'vitest'
import { billAmounts, type CompositeCart } from '@/domain/bill/compositeCart'
import { settledLine, type BillLine, type Goods } from '@/domain/bill/line'
import { planLine } from '@/domain/bill/plans'
import { toFixedRe } from '@/domain/rounding'
import {
  fieldLeft,
  netOf,
  newSettlement,
  paymentFields,
  tabChanged,
  type AccountRow,
  type BrandRow,
  type Settlement,
} from '@/domain/settlement/payment'
import { flatSales } from '@/domain/bill/parts'
import { advanced, type CompositeBill } from './company/book.ts'
import { createSettings } from './company/settings.ts'
import { Random } from './random.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const CUSTOMER = '300001'
/** The salesman's vehicle. */
const VEHICLE = '451'
/**
 * Gives each slot the vehicle under its own key, so "sale" becomes saleWarehouseID "451". A cart
 * is spread over these in save and can name another warehouse.
 */
const HOUSES = Object.fromEntries(
  ['sale', 'return', 'exchange', 'exchangeIn', 'orderMeetBack'].map((slot) => [
    `${slot}WarehouseID`,
    VEHICLE,
  ]),
)

let server: DemoServer
let sales: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  sales = await phoneOf(server, 'sales')
  // Writes two years of bills, which would be on the first test's time.
  void server.company.book
}, 30_000)
// Tests forbid gifts or change the way of payment in these shared settings. Without new ones, the
// tests after them would run under those rules.
afterEach(() => void (server.company.settings = createSettings()))

const inVehicle = {
  customerID: CUSTOMER,
  warehouseID: VEHICLE,
  billType: 'XSD',
  filterInvItem: 'Y',
  size: 100,
}
/**
 * What is in "more" wins over the defaults, so a test can ask for another warehouse or customer
 * with the same query.
 */
const goodsInVehicle = async (more: object = {}): Promise<Goods[]> =>
  (await sales('sale/selectItemListAPP', { ...inVehicle, ...more })).data.itemSearchList

/**
 * The order of the spreads matters: quantities start at 0, and the fields come last, so that they
 * can replace both quantities and the prices of the goods. settledLine then works from the final
 * values.
 */
const lineOf = (goods: Goods, billType: string, fields: object): BillLine =>
  settledLine({ ...goods, billType, salUnitQty: 0, midUnitQty: 0, invUnitQty: 0, ...fields })

/** Settles a cart as the settlement page does, and sends it. */
async function save(cart: CompositeCart, settle = (settlement: Settlement) => settlement, more: object = {}) {
  // The cart may bring its own customerID or warehouse, as it follows the defaults; the amounts
  // come last and are always those that billAmounts reckons from the cart.
  const bill = { customerID: CUSTOMER, ...HOUSES, ...cart, ...billAmounts(cart) }
  const saleItemList = flatSales(cart.saleItemList ?? [])
  const returnItemList = cart.returnItemList ?? []
  const brands: BrandRow[] =
    (
      await sales('publicRecord/selectSalPayBalanceByCustomerIDAPP', {
        customerID: bill.customerID,
        itemList: saleItemList,
        returnItemList,
      })
    ).data ?? []
  const accounts: AccountRow[] = (await sales('dropDown/selectAccountType', { needZGF: 'Y' })).data.pageData
    .records
  // settle receives a settlement that is already on the "cash" tab, with the brands and accounts
  // filled in. Without a callback it is sent just like that. A total of exactly 0 does not count
  // as receivable.
  const settlement = settle(
    tabChanged(
      {
        ...newSettlement(bill.totalAmt),
        isReceivable: bill.totalAmtAll > 0,
        brands: { debtAllList: [...brands].reverse(), debtList: brands, advanceList: brands },
        cashList: accounts.map((account) => ({ ...account, payAmt: 0 })),
      },
      'cash',
    ),
  )
  // "more" comes last and so can replace even the payment fields; a key given as undefined takes
  // out what paymentFields had put there.
  const body = { ...bill, saleItemList, ...paymentFields(settlement), billStatus: 'B', ...more }
  return { brands, settlement, answer: await sales('saleMobile/saleRecordSave', body) }
}

const savedBills = async (): Promise<CompositeBill[]> =>
  (await sales('/demo/control', { savedBills: true })).data
/**
 * Counts what is in the vehicle only, in the smallest unit: a sale of one large unit lowers it by
 * salUnitConversion.
 */
const stockOf = ({ itemID }: Goods) => server.company.stock.qtyOf(VEHICLE, server.company.goodsWith(itemID))

it('adds mixed bills up to the cent, in balances, accounts and figures', async () => {
  // A fixed seed makes the same draws in the same order at every run, so a failing bill can be met
  // again. One more draw anywhere changes all bills after it.
  const random = new Random(8)
  const owner = await phoneOf(server, 'boss')
  const today = { periodType: 'Day', queryDate: server.company.today }
  const figures = async () => (await owner('HomeStatistics/queryHomeStatistics', today)).data.totalSaleMoney
  const money = async () => (await owner('business/selectCapital.html', today)).data.currentPeriodNetAmt
  // A line takes 3 at most, so goods with more than 200 can be drawn again and again over the 60
  // bills without the stock becoming the likely reason for a refusal.
  const goods = (await goodsInVehicle()).filter(({ availableQty }) => Number(availableQty) > 200)
  const plans = (await sales('sale/selectPromotionItemListAPP', inVehicle)).data.itemSearchList
  const before = { figures: await figures(), money: await money() }
  const sum = { net: 0, paid: 0 }

  for (let bill = 0; bill < 60; bill++) {
    const { customerID } = random.pick(server.company.customers)
    // Makes from 0 to "most" lines, both included. Each line uses four draws, gift or not: goods,
    // price, gift and quantity.
    const some = (billType: string, most: number) =>
      Array.from({ length: random.int(0, most) }, () => {
        const item = random.pick(goods)
        // Anything from 0 up to the list price, with four decimals. Such prices times broken
        // quantities give amounts that need rounding, which is what the sums are tested with.
        const price = toFixedRe(Number(item.invUnitPrice) * random.next(), 4)
        const isGift = random.chance(0.2)
        const kind = isGift ? { isLargess: 'L', invUnitPrice: 0 } : { invUnitPrice: price }
        // Quantities run from 0.01 to 3 in hundredths. For a gift, "kind" sets the price to 0 and
        // drops the one drawn.
        return lineOf(item, billType, { invUnitQty: random.int(1, 300) / 100, ...kind })
      })
    const saleItemList = [
      ...some('XSD', 5),
      ...(random.chance(0.3) ? [planLine(random.pick(plans), random.int(1, 150) / 100)] : []),
    ]
    const cart = { customerID, saleItemList, returnItemList: some('XST', 3) }
    // The server refuses a bill without goods, so a round that drew no lines at all is passed
    // over.
    if (!saleItemList.length && !cart.returnItemList.length) continue

    // Customers are drawn more than once, so the balance has to be read anew before each bill.
    const balance = server.company.book.balanceOf(customerID)
    const { brands, settlement, answer } = await save(cart, (settlement) => {
      // Every call draws again: a share of the total from 0 to 100 percent. The discount uses a
      // fifth of it, so at most 20 percent.
      const part = () => (settlement.total * random.int(0, 100)) / 100
      const discounted = fieldLeft(settlement, 'discount', random.chance(0.5) ? part() / 5 : 0)
      if (random.chance(0.3)) return tabChanged(discounted, 'credit')
      // The discount has to be in before this, as the other fields share what is left after it.
      // With a net of 90, an advance of 40 and a drawn debt of 70, the debt is cut to 50 and cash
      // gets 0. Advance and debt are read back from the settlement, so cash fits what fieldLeft
      // really kept.
      const net = netOf(discounted)
      const advance = fieldLeft(discounted, 'advanceAmt', part())
      const debt = fieldLeft(advance, 'debtAmt', Math.min(part(), net - advance.advanceAmt))
      return fieldLeft(debt, 'cashAmt', toFixedRe(net - debt.advanceAmt - debt.debtAmt))
    })
    // The server splits the bill among brands, and the parts must give the phone's total again to
    // the cent. The sum is rounded first because adding fractions leaves tiny remainders.
    expect(toFixedRe(brands.reduce((total, row) => total + Number(row.totalAmt), 0))).toBe(settlement.total)
    expect(answer).toMatchObject({ message: '操作成功', data: { ZHD: expect.stringMatching(/^ZHD/) } })

    // A bill that is not receivable moves the balances the other way: an arrearAmt of 20 then
    // lowers the customer's debt by 20.
    const sign = settlement.isReceivable ? 1 : -1
    const { arrearAmt, prePayAmt, payAmt } = paymentFields(settlement)
    // Debts grow with a receivable bill while advances shrink, as they are used up; hence the
    // opposite signs.
    expect(server.company.book.balanceOf(customerID)).toEqual({
      arrearAmt: toFixedRe(balance.arrearAmt + sign * arrearAmt),
      prePayAmt: toFixedRe(balance.prePayAmt - sign * prePayAmt),
    })
    // The two sums differ by what was not paid at once: "net" goes against the sales figure and
    // "paid" against the money in the accounts.
    sum.net += sign * netOf(settlement)
    sum.paid += sign * payAmt
  }
  // Both sides come from long sums of fractions, so they may differ by less than 0.000005; a
  // missing cent still fails.
  expect(await figures()).toBeCloseTo(before.figures + sum.net, 5)
  expect(await money()).toBeCloseTo(before.money + sum.paid, 5)
})

it('changes the stock with sales, returns and exchanges, on the date that was sold', async () => {
  const lotsOf = ({ itemID }: Goods) => server.company.stock.lotsOf(VEHICLE, server.company.goodsWith(itemID))
  const all = await goodsInVehicle()
  // Needs goods with at least two lots, or the date on the line would have nothing to choose
  // between.
  const dated = all.find((item) => lotsOf(item).length > 1)!
  const [other, exchanged] = all.filter((item) => item !== dated)
  const before = [dated, other!, exchanged!].map(stockOf)
  const lots = lotsOf(dated)
  // Takes the second lot on purpose: a server that ignored the date and drew on the first would
  // fail the comparison of lots below.
  const productionDate = lots[1]!.productionDate
  const { answer } = await save({
    saleItemList: [lineOf(dated, 'XSD', { salUnitQty: 1, productionDate })],
    returnItemList: [lineOf(other!, 'XST', { invUnitQty: 2, causeDesc: '临期' })],
    exchangeItemList: [lineOf(exchanged!, 'CHD', { invUnitQty: 1 })],
  })
  expect(answer.code).toBe(0)
  const large = Number(dated.salUnitConversion)
  // With 12 to a large unit, the sold goods fall by 12 and the returned ones rise by 2. The
  // exchange gives one out and takes one in, both at the vehicle, so its stock stays.
  expect([dated, other!, exchanged!].map(stockOf)).toEqual([before[0]! - large, before[1]! + 2, before[2]])
  // Only the lot at index 1 may lose the quantity; the other lots, and their order, must be as
  // before.
  expect(lotsOf(dated)).toEqual(lots.map((lot, at) => (at === 1 ? { ...lot, qty: lot.qty - large } : lot)))
})

it('writes a bill that comes twice twice', async () => {
  const [item] = await goodsInVehicle()
  const cart = { saleItemList: [lineOf(item!, 'XSD', { invUnitQty: 1, remark: '放门口' })] }
  const before = (await savedBills()).length
  await save(cart)
  await save(cart)
  // Cuts off the bills of earlier tests. Two equal carts must leave two bills with numbers of
  // their own, not one that was recognised as a repeat.
  const bills = (await savedBills()).slice(before)
  expect(bills.map(({ bills: [sale] }) => sale!.lines[0]!.remark)).toEqual(['放门口', '放门口'])
  expect(new Set(bills.map(({ billNo }) => billNo)).size).toBe(2)
})

describe('refuses, and changes nothing', () => {
  const line = (goods: Goods, fields: object) => ({ saleItemList: [lineOf(goods, 'XSD', fields)] })
  const credit = (settlement: Settlement) => tabChanged(settlement, 'credit')
  // Each row has a title, a function that makes the arguments of save, and a part of the message.
  // It is a function because goods can be read only once beforeAll has made the server. The row
  // with 2 large units and -1 small shows that each quantity is checked by itself, even where the
  // line as a whole comes out above 0.
  it.each<[string, (goods: Goods) => Parameters<typeof save>, string]>([
    ['more than there is', (goods) => [line(goods, { salUnitQty: 999 })], '库存不足'],
    [
      'a line after the one that takes all',
      (goods) => {
        // This line alone would pass, and so would the next; only both together ask for one more
        // than there is. So the check has to add up the lines of the same goods.
        const all = lineOf(goods, 'XSD', { invUnitQty: goods.availableQty })
        return [{ saleItemList: [all, lineOf(goods, 'XSD', { invUnitQty: 1 })] }]
      },
      '库存不足',
    ],
    [
      'debts beyond the limit',
      (goods) => [line(goods, { invUnitQty: 1, invUnitPrice: 9000 }), credit],
      '超出信用额度',
    ],
    [
      'payments that are a cent short',
      (goods) => [
        line(goods, { salUnitQty: 1 }),
        (settlement) => fieldLeft(settlement, 'cashAmt', settlement.total - 0.01),
      ],
      '不符',
    ],
    ['goods that are gone', (goods) => [line({ ...goods, itemID: '1' }, { salUnitQty: 1 })], '商品已不存在'],
    ['quantities below 0', (goods) => [line(goods, { salUnitQty: 2, invUnitQty: -1 })], '数量或价格不正确'],
    [
      'an unknown customer',
      (goods) => [{ ...line(goods, { salUnitQty: 1 }), customerID: '1' }],
      '请选择客户',
    ],
    ['an empty bill', () => [{}], '请添加商品'],
  ])('%s', async (_, input, message) => {
    const [item] = await goodsInVehicle()
    const before = [stockOf(item!), (await savedBills()).length]
    const { answer } = await save(...input(item!))
    // B0001 is the code that a Refusal carries unless given another, so this tells a refusal with
    // a reason from some other failure.
    expect(answer).toMatchObject({ code: 'B0001', message: expect.stringContaining(message) })
    // The refusal must come before anything is written: neither the stock nor the number of saved
    // bills may move.
    expect([stockOf(item!), (await savedBills()).length]).toEqual(before)
  })
})

it('sells neither goods nor to a shop that were voided while they lay in a cart', async () => {
  const [item] = await goodsInVehicle()
  const { company } = server
  // Voids the goods in the first round and the customer in the second. The item was read before,
  // as in a cart filled earlier. Taking goods back still works in both cases; only the sale is
  // refused.
  for (const file of [company.goodsWith(item!.itemID), company.customerWith(CUSTOMER)]) {
    file.isEnabled = 'N'
    const sold = await save({ saleItemList: [lineOf(item!, 'XSD', { invUnitQty: 1 })] })
    const back = await save({ returnItemList: [lineOf(item!, 'XST', { invUnitQty: 1 })] })
    // Put back before the expectation, so that a failure does not leave the record voided for
    // later tests on the same server.
    file.isEnabled = 'Y'
    expect([sold.answer.message, back.answer.message]).toEqual([
      expect.stringContaining('已作废'),
      '操作成功',
    ])
  }
})

it('hands over what was promised, though it is no longer sold', async () => {
  const { company } = server
  // Not every customer has something promised, so this looks for the first who does and uses that
  // customer for the query and both bills.
  const { customerID } = company.customers.find((each) => company.materials.promisedTo(each.customerID)[0])!
  const [promised] = await goodsInVehicle({ customerID, firstValue: 'DF' })
  const goods = company.goodsWith(promised!.itemID)
  goods.isEnabled = 'N'
  const line = lineOf(promised!, 'XSD', { salUnitQty: 1 })
  const given = await save({ customerID, saleItemList: [line] })
  // The same line again, with only cashBillId changed: without its tie to the promise it counts as
  // an ordinary sale, and the voided goods are refused.
  const sold = await save({ customerID, saleItemList: [{ ...line, cashBillId: '' }] })
  goods.isEnabled = 'Y'
  expect([given.answer.message, sold.answer.message]).toEqual(['操作成功', expect.stringContaining('已作废')])
})

it.each([
  ['XSD', 'isAllowGiveaway', 'selectIsLargessListApp', 'saleItemList'],
  ['XST', 'isReturnAllowGiveaway', 'selectReturnIsLargessListApp', 'returnItemList'],
])('neither offers nor books gifts in "%s" where %s forbids them', async (type, right, offer, list) => {
  const [item] = await goodsInVehicle()
  // The list is named by the row, so one test covers gifts in sales and in returns.
  const gift = { [list]: [lineOf(item!, type, { invUnitQty: 1, isLargess: 'L', invUnitPrice: 0 })] }
  const offers = async () =>
    (await sales(`saleMobile/${offer}`, { itemID: item!.itemID })).data.map(
      ({ text }: { text: string }) => text,
    )
  // First the right is there: the gift is offered and the bill goes through. This shows that the
  // later refusal comes from the setting and not from the line.
  expect([await offers(), (await save(gift)).answer.code]).toEqual([expect.arrayContaining(['赠品']), 0])
  Object.assign(server.company.settings, { [right]: 'N' })
  // The phone hides the choice, but a bill can come from an older cart, so the server has to
  // refuse the gift when saving as well.
  expect(await offers()).not.toContain('赠品')
  expect((await save(gift)).answer.message).toContain('不能录入赠品')
})

it('finds goods by the bar code of a flavour', async () => {
  const goods = server.company.goods.find((each) => each.moreCodeList.length && each.isEnabled === 'Y')!
  goods.moreCodeList[1]!.itemCode = '6901234999999'
  const { data } = await sales('sale/selectItemListAPP', { keyWords: '6901234999999' })
  // The list must have exactly this one entry; a second match would fail too.
  expect(data.itemSearchList).toMatchObject([{ itemID: goods.itemID }])
})

it('begins a bill with the warehouse of the last one where the user wants it', async () => {
  const defaultHouse = async () =>
    (await sales('saleMobile/selectSynthesizeWarehouseDetail')).data.saleWarehouseID
  const choose = (value: string) =>
    sales('entrySettings/saveBillingSettings.html', {
      functionID: 2,
      content: [{ code: 'defaultSalWarehouse', value }],
    })
  // The goods are read from warehouse 402 because the bill below sells from there, in place of the
  // vehicle that save would take by itself.
  const [item] = await goodsInVehicle({ warehouseID: '402' })
  await save({ saleWarehouseID: '402', saleItemList: [lineOf(item!, 'XSD', { invUnitQty: 1 })] })
  // The bill was saved before this choice. With "2" the warehouse of that bill is proposed, with
  // "0" the vehicle again, although the last bill is still the same.
  await choose('2')
  expect(await defaultHouse()).toBe('402')
  await choose('0')
  expect(await defaultHouse()).toBe(VEHICLE)
})

it('settles sales and returns apart, each once', async () => {
  await sales('/demo/control', { settings: { isSynthesizePaymentType: 'A' } })
  const [item] = await goodsInVehicle()
  const cart = {
    saleItemList: [lineOf(item!, 'XSD', { salUnitQty: 2 })],
    returnItemList: [lineOf(item!, 'XST', { salUnitQty: 1 })],
  }
  const pay = (amount: number) => ({
    isSynthesizePaymentType: 'A',
    arrearAndPrepayDetail: { cashDetailList: [{ accountID: '1001', payAmt: amount }] },
  })
  const price = Number(item!.salUnitPrice)
  // Sent with paymentBillType "A", this pays for the sale alone, two large units; "more" replaces
  // the payment that save worked out for the whole cart. The return waits for its own call.
  const { answer } = await save(cart, undefined, { paymentBillType: 'A', ...pay(price * 2) })
  const second = { billNo: answer.data.XST, ...pay(price) }
  expect((await sales('saleMobile/recordedSynthesizeByBillNo', second)).data).toEqual(answer.data)
  // The same call a second time must be refused, or the return would be paid out twice.
  expect((await sales('saleMobile/recordedSynthesizeByBillNo', second)).message).toBe('单据不存在或已结算')
  const saved = (await savedBills()).at(-1)
  // One record holds both bills. Money for the return goes out, so its amount is negative: at a
  // price of 50 the two are 100 and -50.
  expect(saved!.bills.map(({ payAmt }) => payAmt)).toEqual([price * 2, -price])
})

it('hands over owed goods until none are left', async () => {
  const [meet] = (await sales('salOrderBackHead/meetListAPP', inVehicle)).data
  const query = { ...inVehicle, billType: 'HHD', salOrderMeetID: meet.salOrderMeetID }
  const owedGoods = async () => (await sales('salOrderBackHead/meetItemListAPP', query)).data.itemSearchList
  const [item, ...others] = await owedGoods()
  // Owed goods go without a payment: the undefined detail removes the one that save would send.
  const give = (invUnitQty: number) =>
    save({ orderMeetBackItemList: [lineOf(item, 'HHD', { invUnitQty })] }, undefined, {
      arrearAndPrepayDetail: undefined,
    })
  // One more than is owed is refused and uses up nothing, so the next line can still hand over
  // exactly onhandQty.
  expect((await give(item.onhandQty + 1)).answer.message).toContain('余货不足')
  expect((await give(item.onhandQty)).answer.code).toBe(0)
  // Goods with nothing left drop out of the list, and the others stay in their order.
  expect((await owedGoods()).map(({ itemID }: Goods) => itemID)).toEqual(
    others.map(({ itemID }: Goods) => itemID),
  )
})

describe('an online payment', () => {
  async function sellOnline() {
    const [item] = await goodsInVehicle()
    const cart = { saleItemList: [lineOf(item!, 'XSD', { salUnitQty: 1 })] }
    // The account is set first and the tab chosen again, so that the amount is laid on this
    // account and not on the one that save had begun with.
    const { answer, settlement } = await save(cart, (settlement) =>
      tabChanged({ ...settlement, defaultAccount: '100290' }, 'cash'),
    )
    // The payment service counts in hundredths. Rounding is needed, as 19.99 * 100 gives
    // 1998.9999999999998 and not 1999.
    const order = { billNo: answer.data.ZHD, billType: 'ZHD', amount: Math.round(settlement.total * 100) }
    const code = await sales('/Account/pay/QrCodePayServlet', order)
    return { item: item!, total: settlement.total, order, code: code.result.result_dataObj }
  }

  it('comes after some questions, and stays', async () => {
    const { order, code } = await sellOnline()
    const states: number[] = []
    // Stops at state 2, or after nine questions, so that a payment that never arrives fails the
    // expectation and does not hang the test.
    while (states.at(-1) !== 2 && states.length < 9) {
      const query = { payOrderNo: code.payOrderId, billNo: code.mchOrderNo }
      states.push((await sales('/Account/pay/GetOrderPayStatusServlet', query)).result.result_dataObj.state)
    }
    expect(states).toEqual([1, 1, 2])
    expect((await sales('saleMobile/redSynthesize', order)).message).toContain('已在线支付')
  })

  it('can become a debt, and the bill be undone', async () => {
    const { item, total, order } = await sellOnline()
    const { book } = server.company
    // Read after the sale, so undoing the bill must add one large unit to this number.
    const stock = stockOf(item)
    const { arrearAmt } = book.balanceOf(CUSTOMER)
    await sales('saleMobile/partRedStrickSynthesize', order)
    // The unpaid amount now stands as the customer's debt. Undoing the bill afterwards has to take
    // exactly this debt away again.
    expect(book.balanceOf(CUSTOMER).arrearAmt).toBeCloseTo(arrearAmt + total)
    await sales('saleMobile/redSynthesize', order)
    expect(book.balanceOf(CUSTOMER).arrearAmt).toBe(arrearAmt)
    expect(stockOf(item)).toBe(stock + Number(item.salUnitConversion))
  })
})

it('writes display materials with the goods that bring them: all or none', async () => {
  const { company } = server
  const [beer] = await goodsInVehicle({ keyWords: '啤酒 330ml' })
  const crate = { materialID: '201', itemID: beer!.itemID, invPrice: 20 }
  const held = () => company.materials.held(CUSTOMER, crate.materialID)
  const before = held()
  const bill = { customerID: CUSTOMER, convertType: 'ConvertType_C', payTypeValue: '1001' }
  // Two crates at 20 make 40, and payList pays just that.
  const materialPutList = [
    {
      ...{ ...bill, billStatus: 'B', queryType: 'B', materialItemList: [{ ...crate, invQty: 2 }] },
      payList: [{ accountID: '1001', payAmt: 40 }],
    },
  ]
  const take = (recoveryNum: number) => [
    { ...bill, billStatus: 'REVIEW', materialDetail: [{ ...crate, recoveryNum }] },
  ]
  const cart = { saleItemList: [lineOf(beer!, 'XSD', { invUnitQty: 1, materialDetail: [] })] }
  const stock = stockOf(beer!)
  // Asks for one crate more than the customer held before. The two that this very bill brings do
  // not help, so what goes back is measured against the earlier holding.
  const refused = await save(cart, undefined, { materialPutList, materialRecoveryList: take(before + 1) })
  expect(refused.answer.message).toContain('大于客户持有数量')
  // The sale line was in order by itself, yet nothing of the bill may stay: neither crates nor
  // goods have moved.
  expect([held(), stockOf(beer!)]).toEqual([before, stock])

  const { answer } = await save(cart, undefined, { materialPutList, materialRecoveryList: take(0) })
  expect(held()).toBe(before + 2)
  const { data } = await sales('billdetail/selectBillDetail.html', {
    billType: 'XSD',
    billNo: answer.data.XSD,
  })
  expect(data.materialDetail).toMatchObject([{ itemName: beer!.itemName, materialNum: 2 }])

  // They go back with the whole bill, and with its sale alone: a copy brings them again. The customer's empties stay.
  const owner = await phoneOf(server, 'boss')
  const strike = (billType: string, billNo: unknown) =>
    owner('saleMobile/redSynthesize', { billNo, billType })
  await strike('ZHD', answer.data.ZHD)
  expect(held()).toBe(before)
  // With 5 held before, this brings 2 and takes 1, which makes 6. Striking the sale takes back the
  // 2 and leaves 4, one less than at the start.
  const again = await save(cart, undefined, { materialPutList, materialRecoveryList: take(1) })
  await strike('XSD', again.answer.data.XSD)
  expect(held()).toBe(before - 1)
})

it('uses advances as far as there are any', async () => {
  const { book, today } = server.company
  const { prePayAmt } = book.balanceOf(CUSTOMER)
  // Puts an advance of 30 straight into the book, so the test does not depend on what the customer
  // has there already.
  book.add({ billType: 'SKD', date: today, userID: '1002', customerID: CUSTOMER, postings: [advanced(30)] })
  const [item] = await goodsInVehicle()
  const cart = { saleItemList: [lineOf(item!, 'XSD', { salUnitQty: 1, salUnitPrice: 40 })] }
  // Of the 40 for one large unit, 30 come from the advance and 10 in cash. Afterwards the advance
  // is back where it was before the 30 were added.
  const useAdvance = (settlement: Settlement) =>
    fieldLeft(fieldLeft(settlement, 'advanceAmt', 30), 'cashAmt', settlement.total - 30)
  expect((await save(cart, useAdvance)).answer.code).toBe(0)
  expect(book.balanceOf(CUSTOMER).prePayAmt).toBe(prePayAmt)
})

it('refuses who no longer sells, but still has a bill open', async () => {
  const salesman = server.company.userBy('accountName', 'sales')!
  const { userTypeCode } = salesman
  const [item] = await goodsInVehicle()
  const cart = { saleItemList: [lineOf(item!, 'XSD', { salUnitQty: 1 })] }
  // Changed while the phone is already signed in: the right to settle must be looked up at each
  // save, not just at sign-in.
  salesman.userTypeCode = '003'
  expect((await save(cart)).answer.message).toBe('您没有结账的权限')
  salesman.userTypeCode = userTypeCode
  expect((await save(cart)).answer.code).toBe(0)
})
