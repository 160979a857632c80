/*
 * Posts purchases, returns and transfers through pages that take their lines as JSON text, and
 * checks that a draft moves neither stock nor money until it is approved. The server and the
 * boss's phone are made once and shared; each test reads its figures at the start and compares
 * with those. A draft is changed or approved by sending its number along.
 */
import { beforeAll, expect, test } from 'vitest'
import { isBestseller } from './company/goods.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

let server: DemoServer
let boss: Awaited<ReturnType<typeof phoneOf>>
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  boss = await phoneOf(server, 'boss')
  // Reading the book here gets its bills written within the 60 seconds of this hook and not during
  // the first test.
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
  // 2 boxes at 50 make 100, which is added to the advance.
  expect([boxes(), await balance()]).toEqual([stock - 2, [debt, advance + 100, vouchers]])

  const { data } = await send(`${BUYING}addReceiveForMobile.html`, 3, {})
  expect([boxes(), await balance()]).toEqual([stock - 2, [debt, advance + 100, vouchers]])

  // Approval replaces the draft's 3 boxes with 4, so 200 is due: 100 + 60 falls short and is
  // refused, while 40 + 100 + 60 is accepted.
  const approve = (payment: object) =>
    send(`${BUYING}updateRecordNewForMobile.html`, 4, payment, { billNo: data.billNo })
  expect((await approve(paid(100, { prePayAmt: 60 }))).message).toContain('付款合计')
  expect((await approve(paid(40, { prePayAmt: 100, prizeAmt: 60 }))).code).toBe(0)
  // From two below the start, 4 boxes lead to two above it; the 100 of advance is used up again,
  // and the vouchers fall by 60.
  expect([boxes(), await balance()]).toEqual([stock + 2, [debt, advance, vouchers - 60]])
  expect((await approve(paid(200))).message).toContain('已审核，不能修改')

  // Striking brings back the state before approval, the spent advance and vouchers included.
  await boss(`${BUYING}updateRed.html`, { billNo: data.billNo, billType: 'CGD' })
  expect([boxes(), await balance()]).toEqual([stock - 2, [debt, advance + 100, vouchers]])
})

test('a van is loaded once the keeper has seen the draft, which can be changed until then', async () => {
  const { company } = server
  const [sales, keeper] = [await phoneOf(server, 'sales'), await phoneOf(server, 'keeper')]
  const goods = company.goods.find(isBestseller)!
  const van = company.warehouses.find(({ warehouseType }) => warehouseType === 'C')!
  const houses = [company.warehouses[0]!, van].map(({ warehouseID }) => warehouseID)
  const boxes = () => houses.map((id) => company.stock.qtyOf(id, goods) / goods.salUnitConversion)
  const [outWarehouseID, inWarehouseID] = houses
  const MOVING = '/Account/invWarehouseMobile/'
  const send = (phone: typeof sales, path: string, salUnitQty: number, more = {}) =>
    phone(`${MOVING}${path}.html`, {
      ...{ outWarehouseID, inWarehouseID, ...more },
      itemList: JSON.stringify([{ itemID: goods.itemID, salUnitQty, salUnitPrice1: 40 }]),
    })

  const [main = 0, loaded = 0] = boxes()
  expect((await send(sales, 'addRecordInvMoveForMobile', 2)).message).toContain('没有直接记账的权限')
  const { data } = await send(sales, 'addInvMoveForMobile', 2)
  // The draft is named in cancelBillNo and now has 3 boxes instead of 2. The keeper approves it
  // below with the number from the first save, and 3 are moved.
  await send(sales, 'updateInvMoveForMobile', 3, { cancelBillNo: data.billNo })
  expect(boxes()).toEqual([main, loaded])
  await keeper(`${MOVING}updateRecord.html`, data)
  expect(boxes()).toEqual([main - 3, loaded + 3])
  const again = await send(sales, 'updateInvMoveForMobile', 4, { cancelBillNo: data.billNo })
  expect(again.message).toContain('已审核，不能修改')
})
