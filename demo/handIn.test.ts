import { expect, it } from 'vitest'
import { CASH, paid } from './company/book.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const server = createDemoServer()
const { company } = server
const [boss, seller, , driver] = company.staff
const today = { beginDate: company.today, endDate: company.today }
const asked = (salesmanID: string) => ({ ...today, salesmanID, salesmanIDList: [salesmanID] })

const sold = company.book.add({
  billType: 'XSD',
  date: company.today,
  userID: seller!.id,
  deliverUserID: driver!.id,
  customerID: company.customers[0]!.customerID,
  totalAmt: 7.77,
  postings: [paid(CASH, 7.77)],
})

it.each([
  ['A', 'wrote', seller!],
  ['B', 'delivered', driver!],
])('with "%s" the money of a sale comes from who %s it, on every page', async (type, _, bringer) => {
  company.settings.checkOutPersonType = type
  const phone = await phoneOf(server, 'boss')
  for (const { id } of [seller!, driver!]) {
    const { data } = await phone('checkoutMobile/checkoutDetailList', { ...asked(id), size: 99 })
    const row = data.list.find(({ sourceBillNo }: { sourceBillNo: string }) => sourceBillNo === sold.billNo)
    expect(row?.payAmt).toBe(id === bringer.id ? 7.77 : undefined)
    const older = (await phone('mobile/selectHandinPayment.html', asked(id))).data.handPayResponse
    expect(older).toMatchObject({ sumHandPay: data.sum.handPaySum, needHandPay: data.sum.needHandPay })
  }
})

it('only the owner takes bills in, and nobody else sees what others bring', async () => {
  company.settings.checkOutPersonType = 'A'
  const phone = await phoneOf(server, 'sales')
  const order = { billType: 'C', operateType: 'A', idList: [`JZ-${sold.billNo}`] }
  expect((await phone('checkoutMobile/payAndBillBySalesman', order)).code).not.toBe(0)
  expect(sold.moneyTakenBy).toBeUndefined()
  expect((await phone('checkoutMobile/checkoutDetailList', asked(boss!.id))).code).not.toBe(0)
  const { data } = await phone('checkoutMobile/checkoutSumList', today)
  expect(data.list.map(({ salesmanID }: { salesmanID: string }) => salesmanID)).toEqual([seller!.id])
})
