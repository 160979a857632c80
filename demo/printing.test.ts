/*
 * Prints bills of the demo company the way the app does and looks for names and sums in the
 * resulting text. The app's own API functions fetch head, lines, flags and settings, but their
 * `ask` is replaced by a call to a demo server in the same process, made with the boss's phone.
 * What comes back goes through the app's `compose` with the first print model of the type. The
 * tests share one server and its company, and the one on totals also saves bills there.
 */
import { expect, it, vi } from 'vitest'
import { fetchBillHead, fetchBillLines } from '@/api/billData'
import { fetchPrintFlags, fetchPrintSettings, listPrintModels } from '@/api/printing'
import { compose } from '@/domain/print/compose'
import { readModel } from '@/domain/print/models/model'
import { now } from './clock.ts'
import type { Agreement } from './company/agreements.ts'
import { GENERAL_BRAND, type BillLine, type BillType } from './company/book.ts'
import { dueFor, printedLines } from './company/printing.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const server = createDemoServer()
const boss = await phoneOf(server, 'boss')
// Vitest lifts this call above the imports, when `boss` has no value yet. That works because
// `boss` is read only inside `ask`, once a test calls it.
vi.mock('@/common/request', () => ({
  ask: async (path: string, body: object) => (await boss(path, body)).data,
}))

const { company } = server
const bills = company.book.between('2000-01-01', company.today)

/** The receipt as text, made as the app makes it. */
async function stripOf(billType: string, request: object) {
  const [model] = await listPrintModels(billType)
  // The empty head and lines hold only where the fetched parts, spread after them, bring none of
  // their own.
  const receipt = {
    head: {},
    lines: [],
    ...(await fetchBillHead(billType, request)),
    ...(await fetchBillLines(billType, request)),
    flags: await fetchPrintFlags(billType),
    settings: await fetchPrintSettings(),
  }
  const strip = compose(
    { ...receipt, billType, power: {}, userName: '', now: now().toDate(), language: 'ESC', os: 'Android' },
    readModel(model),
  ).queue_data.join('')
  // A value that is missing, or a place in the model left unfilled, would show as one of these
  // words. As the check sits here, each test that prints with `stripOf` makes it too.
  expect(strip).not.toMatch(/undefined|NaN|null|\{\{/)
  return strip
}

/** All that the app's buttons print, and the type of such a bill in the books. */
it.each<[printed: string, type: BillType]>([
  ['XSD', 'XSD'],
  ['XST', 'XST'],
  ['XSY', 'XSY'],
  ['XTY', 'XTY'],
  ['CHD', 'CHD'],
  ['HHD', 'HHD'],
  ['DHD', 'DHD'],
  ['DBD', 'DBD'],
  ['PKD', 'PKD'],
  ['JHD', 'JHD'],
  ['SQKD', 'SKD'],
  ['JRD', 'JRD'],
  ['CGD', 'CGD'],
  ['CGDD', 'CGD'],
  ['CGTD', 'CGT'],
  ['FX', 'FX'],
  ['FYDD', 'FYD'],
  ['CXD', 'CXD'],
  ['ZHD', 'ZHD'],
  ['ZHDG', 'ZHD'],
  ['DXD', 'XSD'],
  ['DXDD', 'XSD'],
])('a bill of the books makes a whole receipt: %s', async (billType, type) => {
  const bill = bills.find((each) => each.billType === type)!
  // The two papers of a visit, DXD and DXDD, are asked for by the number of the visit to which the
  // sale belongs, the others by the bill's own number.
  const billNo = billType.startsWith('DXD') ? bill.visitNo : bill.billNo
  const strip = await stripOf(billType, { billNo })
  // A composite bill carries its goods in the bills inside it, any other in its own lines. A fee
  // has a name instead, which is added below if there is one.
  const names = (bill.bills ?? [bill]).flatMap(({ lines }) => lines.map(({ goods }) => goods.itemName))
  for (const name of [bill.feeName ?? [], names].flat()) expect(strip).toContain(name)
})

it.each([
  ['money', 'FXYQ', 0, /每期\d+元/],
  ['fixed goods', 'FXYSA', 1, /每期\d+箱/],
  ['a pool', 'FXYSB', 2, /每期5大/],
  ['a range', 'FXYSC', 3, /每期5大/],
])('the paper of an agreement tells what a period brings: %s', async (_, type, way, content) => {
  // The number in the table picks the first agreement of that `assignWay`. If the company had
  // none, the destructuring would throw and the test fail.
  const [{ agreementNumber }] = company.agreements.where(({ assignWay }) => assignWay === way) as [Agreement]
  expect(await stripOf(type, { billNo: agreementNumber })).toMatch(content)
})

it.each<[string, BillType, object[], number]>([
  ['a sale', 'XSD', [{}, {}], 80],
  ['returns', 'XST', [{}], -40],
  ['exchanged goods', 'CHD', [{}], 0],
  ['owed goods', 'HHD', [{}], 0],
  ['an order of all kinds', 'FX', [{}, { part: 'XS' }, { part: 'XT' }, { part: 'XH' }], 40],
])('%s are due as on the bill', (_, billType, lines, due) => {
  // Each line is worth 40, so the sums show how kinds count: two sale lines make 80, a return
  // takes 40 off, and an exchange adds nothing. The order of four lines comes to 40 + 40 - 40 + 0
  // = 40.
  const priced = lines.map((line) => ({ ...line, totalAmt: 40 })) as BillLine[]
  expect(dueFor({ billType, lines: priced })).toBe(due)
})

it('the paper of an order tells what comes back', () => {
  const line = bills.find(({ billType }) => billType === 'XSD')!.lines[0]!
  const lines = [{}, { part: 'XT' }, { part: 'XT', isLargess: 'L' }, { part: 'XH' }] as Partial<BillLine>[]
  // `Z` comes before `more`, so it holds for each line except the one that sets `L` itself.
  const printed = printedLines(lines.map((more) => ({ ...line, isLargess: 'Z', ...more })))
  expect(printed.map(({ priceTypeDesc }) => priceTypeDesc)).toEqual(['', '退货', '退货 赠品', '换货'])
})

it('exchanged goods have no prices on the paper of a composite bill', async () => {
  const { billNo } = bills.find((bill) => bill.bills?.some(({ billType }) => billType === 'CHD'))!
  // The shortest match from the heading to the first zero subtotal cuts out the exchange part,
  // since other parts of the paper may well show prices. Without such a part the destructuring
  // throws.
  const [exchanged] = /换货单[^]*?小计：0.00/.exec(await stripOf('ZHD', { billNo }))!
  expect(exchanged).not.toContain('元/')
})

it('the paper of owed goods tells what they are worth', async () => {
  const { billNo, lines } = bills.find(({ billType }) => billType === 'HHD')!
  // Owed goods are due 0, as tested above, so their worth has to be summed from the lines.
  const worth = lines.reduce((all, { totalAmt }) => all + totalAmt, 0)
  expect(await stripOf('HHD', { billNo })).toContain(`还货总价：${worth.toFixed(2)}`)
})

it('what goods were bought at is printed only for who may see it', async () => {
  const { billNo, totalAmt } = bills.find(({ billType }) => billType === 'CGD')!
  // `stripOf` asks with the boss's phone, so the head is fetched directly here to compare two
  // users.
  const totalFor = async (phone: typeof boss) =>
    (await phone('print/selectReceivePrintHeadObj.html', { billNo })).data.totalAmt
  expect(await totalFor(boss)).toBe(totalAmt.toFixed(2))
  expect(await totalFor(await phoneOf(server, 'keeper'))).toBe('**')
})

it('a report prints the visits that it lists', async () => {
  const { date, userID, customerID } = company.book.visitsBetween('', company.today).at(-1)!
  const strip = await stripOf('DXDH', { salesmanID: userID, beginDate: date, endDate: date })
  expect(strip).toContain(company.customerWith(customerID).customerName)
})

it('a hand-in is printed with the parts that were ticked, and the day with its sums', async () => {
  const { userID, date, totalAmt, customerID } = bills
    .filter(({ billType, payType }) => billType === 'SKD' && payType === 'B')
    .at(-1)!
  const period = { beginDate: date, endDate: date }
  // The hand-in takes a list of salesmen, while the daily report below takes a single
  // `salesmanID`.
  const asked = { ...period, salesmanIDList: [userID], isRed: 'Y' }
  const { customerName } = company.customerWith(customerID)
  // The customer must be missing without the tick; otherwise finding the name afterwards would
  // prove nothing.
  expect(await stripOf('YGJZ', asked)).not.toContain(customerName)
  const paper = await stripOf('YGJZ', { ...asked, selection: ['collectOutstandingDebts'] })
  expect(paper).toContain(customerName)
  expect(paper).toContain(totalAmt.toFixed(2))
  expect(await stripOf('DAILY', { ...period, salesmanID: userID })).toContain('销售日报')
})

/** A bill in the cart, as the app prints it before it is settled. */
async function stripOfCart(cart: object) {
  // The answer is one array, the head first and the lines after it. A cart has no bill number yet,
  // so the cart itself is sent.
  const [head, ...lines] = (await boss('print/selectSynthesizeObj.html', cart)).data
  const [model] = await listPrintModels('ZHD')
  const settings = await fetchPrintSettings()
  const paper = { head, lines, settings, flags: await fetchPrintFlags('ZHD'), billType: 'ZHD', power: {} }
  const printer = { userName: '', now: now().toDate(), language: 'ESC', os: 'Android' } as const
  return compose({ ...paper, ...printer }, readModel(model)).queue_data.join('')
}
/** What stands below the goods, without blanks. */
const footOf = (strip: string) =>
  [...strip.matchAll(/\S{2,4}金额：.*|冲抵预收.*|新增欠款.*|冲抵欠款.*/g)].map(([row]) =>
    row.replace(/\s/g, ''),
  )

it('a receipt has one total before and after the bill is saved, and it adds up', async () => {
  // A customer without debt, so that the debts on the paper come from this test's own bills.
  const { customerID } = company.customers.find((each) => !company.book.balanceOf(each.customerID).arrearAmt)!
  // More than 9 in the warehouse that is used below leaves enough for the single pieces sold here.
  const [sold, returned] = company.goods.filter((each) => company.stock.qtyOf('451', each) > 9)
  const line = (goods = sold!, invUnitPrice: number) => [
    { itemID: goods.itemID, invUnitQty: 1, invUnitPrice },
  ]
  const crate = { materialID: '201', invQty: 1, invPrice: 20 }
  const common = { customerID, billStatus: 'B', payList: [{ accountID: '1001', payAmt: 20 }] }
  const materialPutList = [{ ...common, materialItemList: [crate] }]
  const houses = { saleWarehouseID: '451', returnWarehouseID: '451' }
  // One save may make several bills; the answer gives their numbers by type, the composite one
  // under `ZHD`.
  const save = async (cart: object, payment: object) => {
    const { data } = await boss('saleMobile/saleRecordSave', { ...common, ...houses, ...cart, ...payment })
    return data as { ZHD: string; XSD: string; XST: string }
  }
  const byCash = (payAmt: number) => ({ cashDetailList: [{ accountID: '1001', payAmt }] })
  const onCredit = (arrearAmt: number) => ({ arrearDetailList: [{ brandId: GENERAL_BRAND, arrearAmt }] })

  const cart = { saleItemList: line(sold, 75), returnItemList: line(returned, 15), materialPutList }
  // 75 sold - 15 returned + 20 for the crate = 80. Nothing is settled yet, so no line on payment
  // follows.
  expect(footOf(await stripOfCart({ ...common, ...cart }))).toEqual(['合计金额：80.00'])
  const saved = await save(cart, {
    discountAmt: 3,
    arrearAndPrepayDetail: { ...byCash(40), ...onCredit(17) },
  })
  // The parts make up the total: 3 + 60 + 17 = 80. The 60 received are the 40 in cash and the 20
  // of `payList`.
  const paid = ['优惠金额：3.00', '实收金额：60.00', '新增欠款：17.00']
  expect(footOf(await stripOf('ZHD', { billNo: saved.ZHD }))).toEqual(['合计金额：80.00', ...paid])
  const sale = await stripOf('XSD', { billNo: saved.XSD })
  // The sale alone adds up as well: 3 + 17 + 15 + 40 = 75. The returned goods pay for part of it,
  // and the crate's 20 are not in it.
  for (const amount of [
    '总价：75.00',
    '折扣金额：3.00',
    '欠款：17.00',
    '抵扣退货金额：15.00',
    '实收金额：40.00',
  ])
    expect(sale).toContain(amount)

  // With returns alone the 30 are owed to the customer, and all of it goes against debt, so no
  // cash shows.
  const refund = await save({ returnItemList: line(returned, 30) }, { arrearAndPrepayDetail: onCredit(30) })
  const foot = ['应付金额：30.00', '冲抵欠款：30.00']
  expect(footOf(await stripOf('ZHD', { billNo: refund.ZHD }))).toEqual(foot)

  // Materials alone have a paper of their own, but stand among the materials only.
  const [visit] = company.book.visitsBetween(company.today, company.today)
  // `vehicleNo` carries the number of the visit, and so the crate is expected on that visit's
  // paper.
  const { ZHD: billNo } = await save({ materialPutList, vehicleNo: visit!.billNo }, {})
  expect(await stripOf('DXDD', { billNo: visit!.billNo })).toContain('塑料周转箱')
  const form = (await boss('printsetCustomized/printSynthesize', { billNos: billNo })).data.printTemplate
  expect(form).toContain('塑料周转箱')
  // The same number must find nothing among the composite bills, though it has a printed form.
  const found = await boss('customervisit/selectHeadOrderReport.html', { billType: 'ZHD', billNoNew: billNo })
  expect(found.data).toEqual([])
})
