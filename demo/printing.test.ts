import { expect, it, vi } from 'vitest'
import { fetchBillHead, fetchBillLines } from '@/api/billData'
import { fetchPrintFlags, fetchPrintSettings, listPrintModels } from '@/api/printing'
import { compose } from '@/domain/print/compose'
import { readModel } from '@/domain/print/models/model'
import { now } from './clock.ts'
import type { BillLine, BillType } from './company/book.ts'
import { dueFor } from './company/printing.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const server = createDemoServer()
const boss = await phoneOf(server, 'boss')
vi.mock('@/common/request', () => ({
  ask: async (path: string, body: object) => (await boss(path, body)).data,
}))

const { company } = server
const bills = company.book.between('2000-01-01', company.today)

/** The receipt as text, made as the app makes it. */
async function stripOf(billType: string, request: object) {
  const [model] = await listPrintModels(billType)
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
  const billNo = billType.startsWith('DXD') ? bill.visitNo : bill.billNo
  const strip = await stripOf(billType, { billNo })
  const names = (bill.bills ?? [bill]).flatMap(({ lines }) => lines.map(({ goods }) => goods.itemName))
  for (const name of [bill.feeName ?? [], names].flat()) expect(strip).toContain(name)
})

it.each<[string, BillType, object[], number]>([
  ['a sale', 'XSD', [{}, {}], 80],
  ['returns', 'XST', [{}], -40],
  ['exchanged goods', 'CHD', [{}], 0],
  ['owed goods', 'HHD', [{}], 0],
  ['an order of all kinds', 'FX', [{}, { part: 'XS' }, { part: 'XT' }, { part: 'XH' }], 40],
])('%s are due as on the bill', (_, billType, lines, due) => {
  const priced = lines.map((line) => ({ ...line, totalAmt: 40 })) as BillLine[]
  expect(dueFor({ billType, lines: priced })).toBe(due)
})

it('what goods were bought at is printed only for who may see it', async () => {
  const { billNo, totalAmt } = bills.find(({ billType }) => billType === 'CGD')!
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
  const asked = { ...period, salesmanIDList: [userID], isRed: 'Y' }
  const { customerName } = company.customerWith(customerID)
  expect(await stripOf('YGJZ', asked)).not.toContain(customerName)
  const paper = await stripOf('YGJZ', { ...asked, selection: ['collectOutstandingDebts'] })
  expect(paper).toContain(customerName)
  expect(paper).toContain(totalAmt.toFixed(2))
  expect(await stripOf('DAILY', { ...period, salesmanID: userID })).toContain('销售日报')
})
