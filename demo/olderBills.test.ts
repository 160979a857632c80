import { beforeAll, expect, test } from 'vitest'
import { isBestseller } from './company/goods.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

let server: DemoServer
let boss: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  boss = await phoneOf(server, 'boss')
  void server.company.book
}, 60_000)

const BUYING = '/Account/purchaseInStockMobile/'
const RETURNING = '/Account/purchaseReturnStockMobile/'

test('a purchase on the older pages moves goods and money once, when it is approved', async () => {
  const { company } = server
  const goods = company.goods.find(isBestseller)!
  const house = company.warehouses[1]!
  const { supplierID: customerID } = company.suppliers[4]!
  const boxes = () => company.stock.qtyOf(house.warehouseID, goods) / goods.salUnitConversion
  const balance = async () => {
    const path = 'mobile/enterSearch/selectPurPayBalanceAmt.html'
    const { arrearAmt, prePayAmt, prizeAmt } = (await boss(path, { customerID })).data
    return [arrearAmt, prePayAmt, prizeAmt]
  }
  const send = (path: string, boxCount: number, payment: object, more = {}) =>
    boss(path, {
      ...{ customerID, warehouseID: house.warehouseID, remark: '', ...payment, ...more },
      itemList: JSON.stringify([
        { itemID: goods.itemID, isLargess: 'Z', salUnitQty: boxCount, salUnitPrice: 50 },
      ]),
    })
  const paid = (payAmt: number, rest: object = {}) => ({
    payAmt,
    cashsPayAmt: payAmt,
    othersPayAmt: '0',
    ...rest,
  })

  const [stock, [debt, advance, vouchers]] = [boxes(), await balance()]
  // Money for what goes back stays with the supplier.
  expect(await send(`${RETURNING}addRecordNewForMobile.html`, 2, paid(0, { prePayAmt: 100 }))).toMatchObject({
    code: 0,
    data: { billType: 'CGT' },
  })
  expect([boxes(), await balance()]).toEqual([stock - 2, [debt, advance + 100, vouchers]])

  const { data } = await send(`${BUYING}addReceiveForMobile.html`, 3, {})
  expect([boxes(), await balance()]).toEqual([stock - 2, [debt, advance + 100, vouchers]])

  const approve = (payment: object) =>
    send(`${BUYING}updateRecordNewForMobile.html`, 4, payment, { billNo: data.billNo })
  expect((await approve(paid(100, { prePayAmt: 60 }))).message).toContain('付款合计')
  expect((await approve(paid(40, { prePayAmt: 100, prizeAmt: 60 }))).code).toBe(0)
  expect([boxes(), await balance()]).toEqual([stock + 2, [debt, advance, vouchers - 60]])
  expect((await approve(paid(200))).message).toContain('已审核，不能修改')

  await boss(`${BUYING}updateRed.html`, { billNo: data.billNo, billType: 'CGD' })
  expect([boxes(), await balance()]).toEqual([stock - 2, [debt, advance + 100, vouchers]])
})
