/*
 * Sends placements and returns of materials to the demo server through the boss's phone, then
 * compares what the customer holds with the figures of the hand-in and his balance. The tests
 * share one server and one customer, so they mostly work with differences from figures read at
 * their start. Their order matters: the deposit test expects to end with none of material 401, and
 * tests after it place some and leave it there.
 */
import { expect, it } from 'vitest'
import { CASH, GENERAL_BRAND, type BillLine } from './company/book.ts'
import { broughtBills, handInFigures } from './company/handIn.ts'
import { postBills, strike } from './company/posting.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const server = createDemoServer()
const boss = await phoneOf(server, 'boss')
const { company } = server
const { materials } = company
const R = 'mobile/materialRecovery/'
// Nothing was promised to him before the books begin.
const { customerID } = company.customers.find(
  (each) => Number(each.customerID) % 3 && materials.held(each.customerID, '101') >= 25,
)!

it('empty boxes become goods by the highest tier that they reach, and these are handed over once', async () => {
  const held = materials.held(customerID, '101')
  const { data } = await boss(`${R}selectMaterialItems`, { customerID, convertType: 'ConvertType_B' })
  const tiers = data.records.find((row: { materialID: string }) => row.materialID === '101').itemList
  // With at least 25 boxes held the customer reaches both tiers, 10 and 20; the goods are then
  // taken from the higher one.
  expect(Object.keys(tiers)).toEqual(['10', '20'])
  const [{ itemID }] = tiers['20']
  const take = (invQty: number) =>
    boss(`${R}saveMaterialRecovery`, {
      ...{ customerID, warehouseID: '401', billStatus: 'REVIEW', convertType: 'ConvertType_B' },
      materialDetail: [
        { materialID: '101', invQty, invPrice: 3, convertContentList: [{ itemID, salUnitQty: 4 }] },
      ],
    })
  // One box more than he holds is refused without taking any, so the 25 below come off the full
  // count.
  expect((await take(held + 1)).message).toContain('大于客户持有数量')
  const { data: billNo } = await take(25)
  expect(materials.held(customerID, '101')).toBe(held - 25)

  const goods = company.goodsWith(itemID)
  const left = () => materials.promisedTo(customerID).map(({ qty }) => qty / goods.salUnitConversion)
  expect(left()).toEqual([4])
  const line = { goods, salUnitQty: 3, midUnitQty: 0, invUnitQty: 0, cashBillId: billNo } as BillLine
  const hand = (lines: BillLine[]) => () =>
    materials.checkPromises([{ bill: { billType: 'XSD', customerID, lines }, sign: 1 }])
  expect(hand([line])).not.toThrow()
  // Either line alone fits, but both draw on the same promise through cashBillId: 3 + 3 = 6 is
  // more than the 4 left, so they have to be added up before the comparison.
  expect(hand([line, line])).toThrow('兑付数量大于剩余数量')
})

it('a deposit is in the hand-in, and goes out again or becomes an advance when the shelf comes back', async () => {
  const figures = () => [
    handInFigures(broughtBills(company, [])).handPaySum,
    company.book.balanceOf(customerID).prePayAmt,
  ]
  const [money, advance] = figures() as [number, number]
  const line = { materialID: '401', invQty: 3, invPrice: 150 }
  const { data: placed } = await boss(`${R}addAndUpdateMaterialDeposit.html`, {
    ...{ customerID, billStatus: 'B', materialItemList: [line] },
    payList: [{ accountID: CASH, payAmt: 450 }],
  })
  expect(figures()).toEqual([money + 450, advance])
  const strikePlacement = () => boss(`${R}updateRedMaterialDeposit.html`, { billNo: placed })
  // Cash takes the 450 out of the hand-in again. The other way leaves it there and adds it to the
  // customer's advance.
  for (const [way, after] of [
    [{ payTypeValue: CASH }, [money, advance]],
    [{ returnDepositType: 'ReturnDeposit_B', financialBrandID: GENERAL_BRAND }, [money + 450, advance + 450]],
  ] as const) {
    const { data: returned } = await boss(`${R}saveMaterialRecovery`, {
      ...{ customerID, billStatus: 'REVIEW', convertType: 'ConvertType_C', materialDetail: [line], ...way },
    })
    expect(figures()).toEqual(after)
    // A placement can't be struck while its goods are returned, so the return is cancelled first.
    // That also puts the deposit back for the next way and for the strike after the loop.
    expect((await strikePlacement()).message).toContain('已回收')
    await boss(`${R}cancellationMaterialRecovery`, { ids: [returned] })
  }
  await strikePlacement()
  expect(figures()).toEqual([money, advance])
  expect(materials.held(customerID, '401')).toBe(0)
})

it('a draft keeps its number, whatever is refused meanwhile', async () => {
  const draft = { customerID, materialItemList: [{ materialID: '401', invQty: 1, invPrice: 150 }] }
  const save = (more: object) => boss(`${R}addAndUpdateMaterialDeposit.html`, { ...draft, ...more })
  const { data: billNo } = await save({ billStatus: 'A' })
  // Without a payList nothing is set against the deposit of 150, so this is refused; the draft has
  // to survive it for the next call to use its number.
  expect((await save({ billNo, billStatus: 'B' })).message).toContain('不符')
  const payList = [{ accountID: CASH, payAmt: 150 }]
  expect((await save({ billNo, billStatus: 'B', payList })).data).toBe(billNo)
  expect(company.book.billWith(billNo)!.payAmt).toBe(150)
})

it('half a cent of a deposit is rounded up, as in the app', async () => {
  // 1.005 is held in binary as slightly less than that, so plain rounding to cents would give
  // 1.00, and the payment of 1.01 would not match.
  const placed = await boss(`${R}addAndUpdateMaterialDeposit.html`, {
    ...{ customerID, billStatus: 'B', payList: [{ accountID: CASH, payAmt: 1.01 }] },
    materialItemList: [{ materialID: '401', invQty: 1, invPrice: 1.005 }],
  })
  expect(placed.code).toBe(0)
})

it.each(['XSD', 'FHD'] as const)(
  'boxes that came with a "%s" hold it once they have gone back',
  async (billType) => {
    const goods = company.goods.find(({ typeName, isEnabled }) => typeName === '饮料' && isEnabled === 'Y')!
    const before = materials.held(customerID, '101')
    const line = { goods, isLargess: 'Z', salUnitQty: 8, midUnitQty: 0, invUnitQty: 0, totalAmt: 0 }
    const bills = postBills(company, [
      {
        billType,
        date: company.today,
        userID: '1001',
        customerID,
        lines: [line],
        hasLeft: true,
        outWarehouseID: '401',
      },
    ])
    expect(materials.held(customerID, '101')).toBe(before + 8)
    // One box more than he had before reaches into the 8 that came with the bill. Of before + 8
    // just 7 remain, so striking the bill, which takes away 8, has to fail until this return is
    // cancelled.
    const { data: taken } = await boss(`${R}saveMaterialRecovery`, {
      ...{ customerID, warehouseID: '401', billStatus: 'REVIEW', convertType: 'ConvertType_B' },
      materialDetail: [{ materialID: '101', invQty: before + 1, invPrice: 3, convertContentList: [] }],
    })
    expect(() => strike(company, bills)).toThrow('已回收')
    await boss(`${R}cancellationMaterialRecovery`, { ids: [taken] })
    strike(company, bills)
    expect(materials.held(customerID, '101')).toBe(before)
  },
)

it('there is one fridge for each code', async () => {
  const fridge = (barCode: string) => ({ materialID: '301', invQty: 1, invPrice: 0, barCode })
  const save = (...materialItemList: object[]) =>
    boss(`${R}addAndUpdateMaterialDeposit.html`, { customerID, billStatus: 'B', materialItemList })
  // The same code twice in one request is refused as a whole, so BX1 is still free for the next
  // call.
  expect((await save(fridge('BX1'), fridge('BX1'))).message).toContain('BX1已投放')
  expect((await save(fridge('BX1'))).code).toBe(0)
  expect((await save(fridge('BX1'))).message).toContain('BX1已投放')
  expect((await save(fridge('BX2'), fridge(''))).code).toBe(0)
})
