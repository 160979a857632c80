import { beforeAll, expect, test } from 'vitest'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const HOUSE = '402'
const V = 'invCheck/'

let server: DemoServer
let ask: (path: string, body: object) => Promise<any>
beforeAll(async () => {
  server = createDemoServer({ allowControl: true })
  // Two years of bills are written when they are first asked for.
  void server.company.book
  const keeper = await phoneOf(server, 'keeper')
  ask = async (path, body) => (await keeper(path, body)).data
}, 60_000)

test('the books follow a completed count; what nobody counted stays, or goes when the company says so', async () => {
  const { company } = server
  const { stock, goods } = company
  const [found, missing, unseen] = goods.filter((item) => stock.lotsOf(HOUSE, item).length === 1)
  const before = stock.qtyOf(HOUSE, unseen!)
  const line = (item = found!, more: number) => ({
    itemID: item.itemID,
    productionDate: stock.lotsOf(HOUSE, item)[0]!.productionDate,
    invUnitQty: stock.qtyOf(HOUSE, item) + more,
  })
  const itemList = JSON.stringify([line(found, 3), line(missing, -1)])

  const { billNo } = await ask(`${V}startCheckList`, { warehouseID: HOUSE })
  expect(await ask(`${V}selectWarehouse`, { warehouseID: HOUSE })).toEqual({ isFreeze: 'Y', billNo })
  const expected = [3, -1].map((more, at) => stock.qtyOf(HOUSE, [found!, missing!][at]!) + more)
  await ask('/Account/InvCheckMobile/updateRecordCheck.html', { billNo, itemList })
  expect([found!, missing!, unseen!].map((item) => stock.qtyOf(HOUSE, item))).toEqual([...expected, before])
  expect(await ask(`${V}selectWarehouse`, { warehouseID: HOUSE })).toMatchObject({ isFreeze: 'N' })
  expect(
    await ask('checkreport/selectCheckBillHeaderSum.html', { beginDate: company.today, warehouseID: HOUSE }),
  ).toEqual({ billNum: 1, itemNum: 2, warehouseCheckNum: 1, plusItemNum: 1, reduceItemNum: 1 })

  company.settings.unCheckItem = 'B'
  const again = { warehouseID: HOUSE, itemList }
  await ask('/Account/InvCheckMobile/addInvCheckRecord.html', again)
  expect([found!, unseen!].map((item) => stock.qtyOf(HOUSE, item))).toEqual([expected[0], 0])
})
