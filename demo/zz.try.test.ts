/*
 * Asks a demo server, as boss, for the order report of one bill type after another, and prints how
 * long each answer took and how it begins. The first row of a report leads on to the detail of its
 * bill.
 */
import { it } from 'vitest'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'
it('tries', { timeout: 60000 }, async () => {
  const server = createDemoServer({ allowControl: true })
  const boss = await phoneOf(server, 'boss')
  await boss('customervisit/selectBillTypeList.html')
  const q = {
    beginDate: '2026-01-01',
    endDate: '2026-12-31',
    page: 1,
    size: 20,
    customerID: '',
    billStatus: "'A','B','C'",
  }
  const time = async (name: string, f: () => Promise<any>) => {
    const t = performance.now()
    const r = await f()
    // The time is taken before the answer is turned into text, so it covers the call alone.
    console.log(name, Math.round(performance.now() - t), 'ms', JSON.stringify(r.data).slice(0, 300))
    return r.data
  }
  for (const billType of [
    'XSD',
    'XST',
    'CXD',
    'DHD',
    'SKD',
    'FYD',
    'XSY',
    'XTY',
    'DBD',
    'PKD',
    'ZHD',
    'FX',
  ]) {
    const rows = await time(billType, () =>
      boss('customervisit/selectHeadOrderReport.html', { ...q, billType, billStatus: '' }),
    )
    // The totals keep the billStatus of q, which the rows above override.
    await time('total', () => boss('customervisit/selectHeadOrderReportTotal.html', { ...q, billType }))
    if (billType === 'XSD')
      await time('count', () => boss('customervisit/selectHeadOrderCountReport.html', { ...q, billType }))
    const row = rows[0]
    // A type without bills has no detail to ask for.
    if (!row) continue
    const d = await boss('billdetail/selectBillDetail.html', { billNo: row.billNo, billType: row.billType })
    console.log(JSON.stringify(d, null, 0).slice(0, 1800))
  }
})
