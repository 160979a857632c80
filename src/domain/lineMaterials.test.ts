/*
 * Follows materials from the goods that bring them to the bills that are sent. withMaterials
 * counts them from a line's quantities and puts them into words, withRecycling keeps the records
 * of what comes back, and depositsOf adds up both sides. At the end dividedMaterials splits lines
 * into goods and material bills, whose lists settledMaterials then dates and marks.
 */
import { expect, test } from 'vitest'
import {
  depositsOf,
  dividedMaterials,
  settledMaterials,
  withMaterials,
  withRecycling,
  type LineMaterial,
  type Recycling,
  type WithMaterials,
} from './lineMaterials'

/**
 * In smallest units this is 1 × 24 + 2 × 6 + 3 = 39.
 */
const BEER: WithMaterials = {
  salUnitQty: 1,
  midUnitQty: 2,
  invUnitQty: 3,
  salUnitConversion: 24,
  midUnitConversion: 6,
}
const rule = (itemUnitName: string, itemQty: number, materialQty: number): LineMaterial => ({
  ...{ materialID: '1', materialName: '周转箱', unitName: '个', investRecoverPrice: 20 },
  ...{ itemUnitName, itemQty, materialQty },
})

// Counted in "mid" there are 2 + 24 / 6 = 6, which makes 3 steps of 2. In "inv" 39 holds 3 whole
// steps of 10, each bringing 2. An unknown unit counts as 0, and an itemQty of 0 gives no steps
// instead of a division by zero.
test.each([
  ['mid', 2, 1, 3],
  ['inv', 10, 2, 6],
  ['sal', 2, 1, 0],
  ['', 1, 1, 0],
  ['inv', 0, 1, 0],
])('goods bring materials for whole steps, counted in "%s" by %i', (unit, itemQty, each, brought) => {
  const line = withMaterials<WithMaterials>({ ...BEER, materialDetail: [rule(unit, itemQty, each)] }, 'bill')
  expect(line.materialDetail).toMatchObject([
    { materialNumRel: brought, materialNum: brought, invPrice: 20, invQty: brought, totalAmt: 20 * brought },
  ])
  expect(line.materialPlacementContent).toBe(brought ? `周转箱(20元×${brought}个)` : '')
})

test('small units never make up a large one, nor do large ones a middle one without a size', () => {
  // With a middle size of 0 the 4 large units are left out, and only the 5 middle ones count.
  const line = { ...BEER, midUnitConversion: 0, salUnitQty: 4, midUnitQty: 5 }
  const { materialDetail } = withMaterials({ ...line, materialDetail: [rule('mid', 1, 1)] }, 'bill')
  expect(materialDetail).toMatchObject([{ materialNum: 5 }])
})

// The 灯箱 has no itemQty: "older" drops it, hence 3 materials. The others keep it but count it
// anew, so its 2 becomes 0 and it is missing from the words.
test.each([
  ['bill', '周转箱(20元×1个)、空箱(1个)、展架(20元×1个)', 4],
  ['picked', '周转箱(1个)、空箱(1个)、展架(20元×1个)', 4],
  ['older', '周转箱×1个、空箱×1个、展架×1个', 3],
] as const)('what the words of "%s" tell of the price', (wording, words, count) => {
  const materialDetail = [
    { ...rule('sal', 1, 1), isNotEdit: true },
    {
      ...rule('sal', 1, 1),
      ...{ materialName: '空箱', isNotEdit: true, materialAttribute: 'MaterialAttribute_A' as const },
    },
    { ...rule('sal', 1, 1), materialName: '展架' },
    // Added by hand, for another quantity.
    { materialID: '9', materialName: '灯箱', materialNum: 2 },
  ]
  const line = withMaterials<WithMaterials>({ ...BEER, materialDetail }, wording)
  expect([line.materialPlacementContent, line.materialDetail?.length]).toEqual([words, count])
})

const crates = (fields: Partial<Recycling> = {}): Recycling => ({
  ...{
    customerID: '9',
    customerName: '旧店',
    billDate: '2026-12-20',
    convertType: 'ConvertType_C',
    totalAmt: 60,
  },
  materialDetail: [{ materialName: '周转箱', invUnitQty: 3, invUnitName: '个' }],
  ...fields,
})

test('recyclings of a line are counted anew when one of them goes', () => {
  const add = (line: object, answer: Recycling, number?: number) =>
    withRecycling(line, answer, '2026-12-24', number)
  // Without a number no record matches, so each answer is added at the end.
  const three = [1, 2, 3].reduce((line) => add(line, crates()), {})
  const changed = add(three, crates({ totalAmt: 20 }), 3)
  // An answer without customerID holds no record, so number 2 goes and the former third moves up
  // to 2. The billDate passed in has replaced the record's own.
  expect(add(changed, {}, 2)).toMatchObject({
    recoveryInfoList: [{ materialNumber: 1, billDate: '2026-12-24' }, { materialNumber: 2 }],
    recoveryInfoWord: ['退押60元(周转箱x3个)', '退押20元(周转箱x3个)'],
  })
  // An empty answer without a number neither adds nor removes anything.
  expect(add(changed, {})).toEqual(changed)
})

test('packaging stays with its goods; the rest is placed and taken back for the customer of the bill', () => {
  const packaging = { materialID: '1', materialNumRel: 1, materialNum: 1, isNotEdit: true, totalAmt: 3 }
  const crate = { materialID: '2', materialNumRel: 12, materialNum: 12, invQty: 12, totalAmt: 240 }
  const lines = [
    {
      lineNum: 1,
      materialDetail: [
        { ...packaging, materialAttribute: 'MaterialAttribute_A' as const },
        crate,
        { materialID: '3' },
      ],
      recoveryInfoList: [
        crates(),
        crates({
          convertType: 'ConvertType_B',
          materialDetail: [{ convertContent: '红茶、绿茶×2箱、水×1箱' }, {}],
        }),
      ],
    },
  ]
  // The packaging's 3 is not charged. Both recyclings carry 60, but only the one paid back in
  // money counts as refunded.
  expect(depositsOf(lines)).toEqual({ placed: 240, refunded: 60, hasAny: true })
  const parties = { customerID: '7', customerName: '新店', billDate: '2026-12-24' }
  const sent = dividedMaterials(lines, [{ recoveryInfoList: [crates()] }], parties, {
    from: { warehouseID: '3' },
    into: { warehouseID: '4' },
  })
  const billDate = '2026-12-25'
  // "B" turns into REVIEW for recyclings, while placements take the letter as it is. The day of
  // sending replaces the earlier date in both lists.
  expect(settledMaterials(sent.materialPutList, sent.materialRecoveryList, 'B', billDate)).toMatchObject({
    materialPutList: [{ billDate, billStatus: 'B' }],
    materialRecoveryList: Array.from({ length: 3 }, () => ({ billDate, billStatus: 'REVIEW' })),
  })
  // Material 3 has no quantity and is dropped; the crate moves to materialPutList.
  expect(sent.lines).toMatchObject([{ materialDetail: [{ materialID: '1' }] }])
  expect(sent.materialPutList).toMatchObject([
    { queryType: 'B', warehouseID: '3', invQty: 12, totalAmt: 240, payList: [{ payAmt: 240 }] },
  ])
  const his = { ...parties, warehouseID: '4', billType: 'WLHS' }
  // Records of promotions come before those of lines, and the bill's customer replaces 旧店. In the
  // turned text everything before a × shares its quantity, so both teas stand behind 2箱.
  expect(sent.materialRecoveryList).toMatchObject([
    { ...his, queryType: 'A' },
    { ...his, queryType: 'B', lineNumber: 1 },
    { materialDetail: [{ convertContentStr: '2箱红茶、绿茶、1箱水' }, { convertContentStr: '' }] },
  ])
})
