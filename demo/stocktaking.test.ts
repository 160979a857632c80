/*
 * Checks how a stock count changes the books, using the calls of the keeper's phone and reading
 * the stock straight from the company. The tests share one server and count in the same warehouse,
 * so stock, settings and drafts carry over from one to the next. That is why they set
 * `unCheckItem` before a count that depends on it.
 */
import { beforeAll, expect, test } from 'vitest'
import { postBills } from './company/posting.ts'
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
  // Only the data is handed on. A refused call therefore shows up as null, without its code or
  // message.
  ask = async (path, body) => (await keeper(path, body)).data
}, 60_000)

test('the books follow a completed count; what nobody counted stays, or goes when the company says so', async () => {
  const { company } = server
  const { stock, goods } = company
  // Goods with a single lot, so that one line with one production date covers their whole quantity
  // in the warehouse.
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
  // Worked out before the count is sent, because `qtyOf` gives the new quantities afterwards. With
  // 20 and 8 in the books, 23 and 7 are expected.
  const expected = [3, -1].map((more, at) => stock.qtyOf(HOUSE, [found!, missing!][at]!) + more)
  await ask('/Account/InvCheckMobile/updateRecordCheck.html', { billNo, itemList })
  expect([found!, missing!, unseen!].map((item) => stock.qtyOf(HOUSE, item))).toEqual([...expected, before])
  expect(await ask(`${V}selectWarehouse`, { warehouseID: HOUSE })).toMatchObject({ isFreeze: 'N' })
  expect(
    await ask('checkreport/selectCheckBillHeaderSum.html', { beginDate: company.today, warehouseID: HOUSE }),
  ).toEqual({ billNum: 1, itemNum: 2, warehouseCheckNum: 1, plusItemNum: 1, reduceItemNum: 1 })

  // With `B`, goods missing from the list drop to 0. The same list is sent again: `found` already
  // has the counted quantity and stays, while `unseen` is cleared.
  company.settings.unCheckItem = 'B'
  const again = { warehouseID: HOUSE, itemList }
  await ask('/Account/InvCheckMobile/addInvCheckRecord.html', again)
  expect([found!, unseen!].map((item) => stock.qtyOf(HOUSE, item))).toEqual([expected[0], 0])
})

test('what was sold since the count stays sold, and the paper tells what the difference is worth', async () => {
  const { stock, goods, settings } = server.company
  settings.unCheckItem = 'C'
  const item = goods.find((each) => stock.lotsOf(HOUSE, each).length === 1 && stock.qtyOf(HOUSE, each) > 3)!
  const [{ productionDate, qty }] = stock.lotsOf(HOUSE, item) as [{ productionDate: string; qty: number }]
  // The books held two more, and one was missing then.
  const line = { itemID: item.itemID, productionDate, invUnitQty: qty + 1, adjustQty: -1 }
  const itemList = JSON.stringify([line])
  const { billNo } = await ask('/Account/InvCheckMobile/addInvCheckRecord.html', {
    ...{ warehouseID: HOUSE, itemList },
  })
  // Say the books hold 10 now. They held 12 at the count, which found 11, so two were sold since.
  // The difference of -1 is applied to today's 10 and gives 9; taking over the counted 11 would
  // bring back what was sold.
  expect(stock.qtyOf(HOUSE, item)).toBe(qty - 1)
  const { totalAmt } = await ask('print/selectInvCheckPrintHeadObj.html', { billNo })
  expect(Number(totalAmt)).toBe(-item.invUnitPrice)
})

test('goods without a production date are counted and moved by themselves', async () => {
  const { stock, goods, warehouses } = server.company
  const [warehouse, other] = [HOUSE, '401'].map((id) => warehouses.find((each) => each.warehouseID === id)!)
  const { itemID } = goods.find(
    (item) => !stock.qtyOf(HOUSE, item) && stock.lotsOf('401', item).length === 1,
  )!
  const item = server.company.goodsWith(itemID)
  const date = stock.lotsOf('401', item)[0]!.productionDate
  // Puts two lots of the same goods into the warehouse, one of them without a date. The count
  // below repeats both quantities, so the lots must come out unchanged and not merged.
  stock.move([
    { warehouse: warehouse!, goods: item, qty: 3 },
    { warehouse: warehouse!, goods: item, qty: 1, productionDate: date },
  ])
  const lots = [
    { productionDate: '', qty: 3 },
    { productionDate: date, qty: 1 },
  ]
  server.company.settings.unCheckItem = 'C'
  const itemList = JSON.stringify(
    lots.map(({ productionDate, qty }) => ({ itemID, productionDate, invUnitQty: qty })),
  )
  await ask('/Account/InvCheckMobile/addInvCheckRecord.html', { warehouseID: HOUSE, itemList })
  expect(stock.lotsOf(HOUSE, item)).toEqual(lots)

  const houses = { outWarehouseID: other!.warehouseID, inWarehouseID: HOUSE }
  const { dateResponseList } = await ask('mobileInvMoveHead/productionDateList', { itemID, ...houses })
  // The lists must be equally long to match, so this also proves that the three pieces without a
  // date are not offered as a date.
  expect(dateResponseList).toMatchObject([{ productionDate: date, inUseAvailableQty: 1 }])
})

test('a draft holds a warehouse only where a phone can bring it to an end', async () => {
  const { company } = server
  const [item] = company.goods.filter((each) => company.stock.qtyOf(HOUSE, each) > 2)
  const { itemID } = item!
  const itemList = JSON.stringify([{ itemID, invUnitQty: 1 }])
  const count = () =>
    ask('/Account/mobileInvCheckVue/addMobileInvCheck.html', { warehouseID: HOUSE, itemList })
  await count()
  const line = { goods: item!, isLargess: 'Z', salUnitQty: 0, midUnitQty: 0, invUnitQty: 1, totalAmt: 0 }
  const sale = { billType: 'XSD', date: company.today, userID: company.staff[0]!.id, totalAmt: 0 } as const
  const { customerID } = company.customers[0]!
  // A function, so that the same sale can be tried twice: refused while the draft holds the
  // warehouse, and accepted after the settings change although the draft is still there.
  const sell = () => postBills(company, [{ ...sale, customerID, outWarehouseID: HOUSE, lines: [line] }])
  expect(sell).toThrow('正在盘点')
  Object.assign(company.settings, { isRecordInvCheck: 'N', checkOptimize: 'N' })
  expect(sell()).toHaveLength(1)
  expect(await count()).toMatchObject({ billType: 'PKD' })
})
