/*
 * Checks the stock reports against the bills and quantities that they are drawn from. The first
 * test posts and moves bills one step at a time and recomputes the flows after each step; the
 * second looks at a longer period for quantities below zero; the third compares report pages as
 * two phones see them. Each test creates a server of its own, so what one posts doesn't reach the
 * others.
 */
import { expect, test } from 'vitest'
import type { Draft } from './company/book.ts'
import { isBestseller } from './company/goods.ts'
import { flowsIn, movementsIn } from './company/movements.ts'
import { moveOn, postBills, reviewedBy, strike } from './company/posting.ts'
import { signOrder, takeBack } from './company/signing.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

test(
  'what lay somewhere this morning is the same after everything that moves today',
  { timeout: 60_000 },
  () => {
    const { company } = createDemoServer()
    const { today, staff, warehouses, customers, warehouseBills } = company
    const [user, driver] = [staff[0]!, staff.find(({ userTypeCode }) => userTypeCode === '003')!]
    const goods = company.goods.find(isBestseller)!
    const [house, vehicle] = [warehouses[0]!, warehouses.find(({ salesmanID }) => salesmanID === driver.id)!]
    const places = [house, vehicle].map(({ warehouseID }) => warehouseID)
    const period = { beginDate: today, endDate: today }
    const flows = () => places.map((id) => flowsIn(company, period)(id, goods))
    // lying is asked anew after each step, while before is taken now, ahead of the bills below,
    // and gives the morning figures that the steps must leave alone.
    const [lying, before] = [() => places.map((id) => company.stock.qtyOf(id, goods)), flows()]
    const morning = before.map((flow) => flow.before)

    const line = { goods, isLargess: 'Z', salUnitQty: 3, midUnitQty: 0, invUnitQty: 0, totalAmt: 30 }
    const bill = {
      date: today,
      time: '00:00',
      userID: user.id,
      customerID: customers[0]!.customerID,
      lines: [line],
    }
    // Fields of the draft win over those of the common bill, so a call names just what differs.
    const post = (draft: Partial<Draft> & Pick<Draft, 'billType'>) =>
      postBills(company, [{ ...bill, ...draft }])[0]!
    const unpaid = () => ({ discountAmt: 0, postings: [] })
    const order = post({
      billType: 'FX',
      billStatus: 'B',
      outWarehouseID: places[0],
      deliverUserID: driver.id,
    })
    const outbound = warehouseBills.request(order)
    const run = { warehouseID: places[0]!, vehicleID: places[1]!, deliverUserID: driver.id, assistantIDs: [] }
    // This draft has a fixed date of its own. Once a step approves it the morning figures must
    // still hold, so with a later today the move has to count for the day of approval and not for
    // that date.
    const transfer = post({
      billType: 'DBD',
      billStatus: 'A',
      date: '2026-01-05',
      outWarehouseID: places[0],
      inWarehouseID: places[1],
    })

    // The order of the steps matters. The outbound bill is issued with 2 of the 3 boxes, loaded
    // and signed for with 1; then the signing is undone and the order is signed for with nothing,
    // so that both boxes can be received back.
    const steps: (() => unknown)[] = [
      () => strike(company, [post({ billType: 'XSD', outWarehouseID: places[1] })]),
      () => moveOn(company, [transfer], 'B', reviewedBy(user)),
      () => post({ billType: 'PKD', inWarehouseID: places[0], lines: [{ ...line, bookQty: 5 }] }),
      () => warehouseBills.issue([outbound], user, [{ ...line, salUnitQty: 2 }]),
      () => warehouseBills.load([outbound], user, run),
      () => signOrder(company, order, user, [{ ...line, salUnitQty: 1 }], unpaid),
      () => {
        takeBack(company, [order])
        warehouseBills.stepBack([order], 'D')
        moveOn(company, [order], 'D', { delivery: undefined })
      },
      () => signOrder(company, order, user, [], unpaid),
      () =>
        warehouseBills.receive([warehouseBills.of(order, 'RK')!], user, {
          warehouseID: places[0],
          remark: '',
        }),
    ]
    for (const step of steps) {
      step()
      const now = flows()
      expect(now.map((flow) => flow.before)).toEqual(morning)
      // What was there, plus what came in, less what went out must give the stock of this moment,
      // in the house and on the vehicle alike.
      expect(now.map(({ before, into, out }) => before + into - out)).toEqual(lying())
    }
    const qtys = movementsIn(company, period).filter((move) => move.bill === order && move.goods === goods)
    // Two boxes left the house for the vehicle and the same two came back, which makes two pairs;
    // the signing that was undone leaves no trace. The default sort compares text, which puts -2
    // before 2.
    expect(qtys.map(({ qty }) => qty / goods.salUnitConversion).sort()).toEqual([-2, -2, 2, 2])
  },
)

test('no day of the past had less than nothing of anything', { timeout: 60_000 }, () => {
  const { company } = createDemoServer()
  const year = Number(company.today.slice(0, 4))
  // The period follows the demo's today, from June of the year before into February of the same
  // year. The result is a function that is asked for one warehouse and one kind of goods at a
  // time.
  const flowOf = flowsIn(company, { beginDate: `${year - 1}-06-01`, endDate: `${year}-02-10` })
  for (const { warehouseID } of company.warehouses)
    for (const goods of company.goods) {
      const { before, after } = flowOf(warehouseID, goods)
      if (before < 0 || after < 0) expect.fail(`${goods.itemName}: ${before}, ${after}`)
    }
})

test(
  'the reports on stock agree with each other, and tell costs only to who may see them',
  { timeout: 60_000 },
  async () => {
    const server = createDemoServer()
    const [boss, keeper] = [await phoneOf(server, 'boss'), await phoneOf(server, 'keeper')]
    const ask = async (path: string, body: object, phone = boss) =>
      (await phone(`invreport/${path}.html`, body)).data
    // The warehouse code has quotes inside the text here, while selectOrderLoadDetail below gets
    // it bare.
    const main = { warehouseID: "'401'" }

    const held = { ...main, orderLoadStatus: '2', size: 5 }
    const [goods] = await ask('selectInvItemMasterByWarehouse', held)
    const [house] = await ask('selectInvItemMasterDetailByWarehouse', { ...main, itemID: goods.itemID })
    expect(house).toMatchObject({
      orderLoadQtyFormat: goods.orderLoadQtyFormat,
      onhandQtyFormat: goods.onhandQtyFormat,
    })
    const orders = await ask('selectOrderLoadDetail', { warehouseID: '401', itemID: goods.itemID })
    // parseInt reads just the leading number, so a text such as 3箱2瓶 would count as 3.
    const boxes = (rows: { orderLoadQtyFormat: string }[]) =>
      rows.reduce((sum, row) => sum + Number.parseInt(row.orderLoadQtyFormat), 0)
    expect(boxes(orders)).toBe(boxes([goods]))

    // The figures over the list don't follow the chosen one.
    const sums = await ask('selectMasterSumByParam', main)
    expect(await ask('selectMasterSumByParam', { ...main, isItAvailable: 2 })).toEqual(sums)
    const listed = async (isItAvailable: number) =>
      (await ask('selectInvItemMasterByWarehouse', { ...main, isItAvailable })).length
    expect([await listed(1), await listed(2)]).toEqual([sums.haveStockQty, sums.notHaveStockQty])

    expect(sums.onhandCostAmt).toBeGreaterThan(0)
    // The field has to be absent for the keeper, not merely zero.
    expect(await ask('selectMasterSumByParam', main, keeper)).not.toHaveProperty('onhandCostAmt')
    expect(await ask('selectInvItemMasterCost', { itemID: goods.itemID }, keeper)).not.toHaveProperty(
      'costPriceStr',
    )
  },
)
