import { expect, it } from 'vitest'
import { compose } from '@/domain/print/compose'
import { readModel } from '@/domain/print/models/model'
import type { Receipt } from '@/domain/print/receipt'
import type { BillType } from './company/book.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const server = createDemoServer()

/** What is printed, where the server has the bill, and the type of such a bill in the books. */
it.each<[billType: string, path: string, type: BillType]>([
  ['XSD', 'Sale', 'XSD'],
  ['XST', 'Return', 'XST'],
  ['XSY', 'SaleOrder', 'XSY'],
  ['DBD', 'InvMove', 'DBD'],
  ['PKD', 'InvCheck', 'PKD'],
  ['CGD', 'Receive', 'CGD'],
  ['CGDD', 'Receive', 'CGD'],
])('a bill of the books makes a whole receipt: %s', async (billType, path, type) => {
  const boss = await phoneOf(server, 'boss')
  const { company } = server
  const bill = company.book.between('2000-01-01', company.today).find((each) => each.billType === type)!
  const ask = async (call: string, body: object) => (await boss(`print/${call}.html`, body)).data
  const billNo = bill.billNo

  const receipt: Receipt = {
    billType,
    head: await ask(`select${path}PrintHeadObj`, { billNo }),
    lines: await ask(`select${path}PrintDetailList`, { billNo }),
    flags: await ask('selectCustPrintParam', { printSetType: billType }),
    settings: await ask('selectCustPrintParam', { printSetType: 'PUBLIC' }),
    power: {},
    userName: '',
    now: new Date(),
    language: 'ESC',
    os: 'Android',
  }
  const [model] = await ask('selectPrintModelList', { printSetType: billType, templateId: '' })
  const strip = compose(receipt, readModel(model)).queue_data.join('')
  expect(strip).toContain(billNo)
  for (const { goods } of bill.lines) expect(strip).toContain(goods.itemName)
  expect(strip).not.toMatch(/undefined|NaN|null|\{\{/)
})
