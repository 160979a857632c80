/*
 * Pins down the rules between the form and the server: how months are added, amounts cut, ranges
 * read in and written back, periods swapped and gaps complained about. Most cases start from
 * `blank`, whose dates follow from the fixed `TODAY`, so the results don't depend on the day of
 * the run.
 */
import { expect, test } from 'vitest'
import { monthsLater } from '@/business/agreement/terms'
import {
  blankAgreement,
  cleanAmount,
  complaintOf,
  goodsSummary,
  toAgreement,
  turned,
  withAgreement,
} from './terms'

const TODAY = '2026-12-24'
const blank = blankAgreement({ customerID: '7', customerName: '聚友' }, TODAY)
/**
 * Ids and names are paired by position: brand "1" is 雪山, brand "2" is 清源.
 */
const RANGE = {
  ...{ cashWay: 1, assignWay: 3, headline: '端架', id: '91', cashPeriod: 3 },
  ...{ itemBrandIDList: ['1', '2'], itemBrandNameList: ['雪山', '清源'] },
  ...{ brandIDList: ['801'], brandNameList: ['饮料'], itemTypeIDList: ['80101'], itemTypeNameList: ['水'] },
}

test.each([
  ['2025-03-15', 12, '2026-03-15'],
  ['2025-03-15', 22, '2027-01-15'],
  // The month is too short: the days run on.
  ['2025-01-31', 1, '2025-03-03'],
  ['2024-01-31', 1, '2024-03-02'],
])('%s and %i months is %s', (day, months, end) => expect(monthsLater(day, months)).toBe(end))

// Minus signs go first, then the whole part ends after six digits and the decimals after four.
test.each([
  ['-1234567.123456', '123456.1234'],
  ['33.335', '33.335'],
  ['', ''],
])('of "%s" stays "%s"', (typed, taken) => expect(cleanAmount(typed)).toBe(taken))

test('money is summed up when it is saved, and what was set up in goods goes along', () => {
  const form = { ...blank, cashMoney: '33.335', cashPeriod: '3', huiFangIsMust: '1' }
  const saved = toAgreement(form, ['a', 'b'], 'DXD1')
  // 33.335 times 3 is 100.005, which is rounded up to 100.01.
  expect(saved).toMatchObject({ toloMoney: 100.01, cashWay: 0, assignWay: null, accessory: 'a,b' })
  expect(saved).toMatchObject({ huiFangIsMust: 1, shopSalesBillNo: 'DXD1' })
  expect(saved).not.toHaveProperty('photos')
})

test('an agreement over a range is read into the form, and its copy names the same range', () => {
  const form = withAgreement(blank, RANGE, TODAY)
  expect(form.detailList).toMatchObject([
    { type: 'brand', list: [{ value: '1', text: '雪山', isChoose: 2 }, { value: '2' }] },
    { type: 'type', list: [{ value: '801' }] },
    { type: 'small', list: [{ value: '80101', text: '水' }] },
  ])
  // Two brands are cut to the first with 等, while the single category stands alone.
  expect(goodsSummary(form)).toBe('类别：饮料；品牌：雪山等；范围内任选')
  const saved = toAgreement(form, [])
  // The range travels in its id lists, so `detailList` goes out empty.
  expect(saved).toMatchObject({ id: '91', detailList: [], brandIDList: ['801'], itemTypeIDList: ['80101'] })
  expect(saved).not.toHaveProperty('brand')
})

test('money and goods each keep their periods', () => {
  const goods = { ...withAgreement(blank, RANGE, TODAY), toloMoney: 90 }
  const money = { ...turned(goods), cashPeriod: '6', cashMoney: '10', startCashTime: '2027-03-01' }
  // Money is worked out anew from its own period, 10 times 6, and the 90 of the goods is
  // overwritten.
  expect(toAgreement(money, [])).toMatchObject({ cashWay: 0, cashPeriod: '6', toloMoney: 60 })
  const { startCashTime } = goods
  // Turned back, the goods have their period of 3 again, and their total is passed on as it
  // stands.
  expect(toAgreement(turned(money), [])).toMatchObject({
    ...{ cashWay: 1, cashPeriod: 3, toloMoney: 90, startCashTime },
  })
  expect(turned(turned(money)).cashPeriod).toBe('6')
})

// Two names are shown at most; a third item changes 共 to 等, and kind 2 adds 任选.
test.each([
  [1, 2, 'A,B共2个商品'],
  [2, 3, 'A,B等3个商品任选'],
])('goods of kind %i in short', (assignWay, count, text) => {
  const detailList = ['A', 'B', 'C'].slice(0, count).map((itemName) => ({ itemID: itemName, itemName }))
  expect(goodsSummary(withAgreement(blank, { cashWay: 1, assignWay, detailList }, TODAY))).toBe(text)
})

test('what is missing is asked for in its order', () => {
  const steps = [
    ['请填写标题', { headline: 'A' }],
    ['请选择陈列形式', { typeID: '1' }],
    ['请填写协议周期', { agreementDateSum: '3' }],
    ['请填写兑付周期', { cashPeriod: '3' }],
    ['请填写每期兑付金额', { cashMoney: '1', isTemplate: 1 }],
    ['请输入模板名称', { templateName: 'T' }],
  ] as const
  let form = blank
  for (const [complaint, filled] of steps) {
    expect(complaintOf(form)?.[1]).toBe(complaint)
    form = { ...form, ...filled }
  }
  // The start days are not among the steps because `blank` already has them.
  expect(complaintOf(form)).toBeUndefined()
})
