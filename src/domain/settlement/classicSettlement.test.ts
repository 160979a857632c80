/*
 * Checks in worked amounts how a bill is divided into money, debt, advances and vouchers, and how
 * the parts move when one of them, the discount or the total changes. The first tables call the
 * functions on parts directly; later ones start from a whole settlement made by `settled` and
 * mostly read it back through settlementFields, where an empty amount is the text "0". The last
 * two split money over two places and a sum over the financial brands.
 */
import { expect, test } from 'vitest'
import { toFixedRe } from '@/domain/rounding'
import {
  editPart,
  fillParts,
  spreadParts,
  type ClassicPart,
  type ClassicParts,
  type Priority,
} from './classicParts'
import {
  discountTyped,
  dueOf,
  newClassicSettlement,
  partTyped,
  prioritised,
  rateTyped,
  resumed,
  settlementFields,
  tailLeftOff,
} from './classicSettlement'
import { splitBrands, splitMoney } from './classicSplit'
import { GENERAL_BRAND, type BrandRow } from './payment'

type Amounts = [pay: number, arrear: number, prePay: number, prize?: number]
const parts = ([payAmt, arrearAmt, prePayAmt, prizeAmt = 0]: Amounts): ClassicParts => ({
  ...{ payAmt, arrearAmt, prePayAmt, prizeAmt },
})
/**
 * These are places in BY_PRIORITY and must follow its order. CASH is a priority here, not the
 * account id of that name which classicSettlement.ts imports.
 */
const CASH = 0
const DEBT = 1
const ADVANCE = 2

test.each<[Priority, number, Amounts]>([
  [CASH, 30, [100, 0, 0]],
  [DEBT, 30, [0, 100, 0]],
  [ADVANCE, 30, [70, 0, 30]],
  [ADVANCE, 300, [0, 0, 100]],
])('priority %i with %d in advance fills the net amount', (priority, prePayAmt, expected) => {
  expect(fillParts(100, priority, { prePayAmt })).toEqual(parts(expected))
})

// Of 100, with 30 paid in advance.
test.each<[Priority, ClassicPart, Amounts, number, Amounts, boolean]>([
  [CASH, 'prePayAmt', [80, 20, 0], 25, [55, 20, 25], false],
  [CASH, 'prePayAmt', [80, 20, 0], 50, [50, 20, 30], false],
  [CASH, 'prePayAmt', [20, 80, 0], 50, [0, 80, 20], true],
  [CASH, 'arrearAmt', [70, 0, 30], 40, [30, 40, 30], false],
  [CASH, 'arrearAmt', [70, 0, 30], 90, [0, 70, 30], true],
  [CASH, 'payAmt', [70, 0, 30], 60, [60, 40, 0], false],
  [CASH, 'payAmt', [70, 0, 30], 120, [100, 0, 0], true],
  [DEBT, 'prePayAmt', [20, 80, 0], 10, [20, 70, 10], false],
  [DEBT, 'prePayAmt', [90, 10, 0], 20, [90, 0, 10], true],
  [DEBT, 'payAmt', [0, 70, 30], 50, [50, 20, 30], false],
  [DEBT, 'payAmt', [0, 70, 30], 80, [70, 0, 30], true],
  [DEBT, 'arrearAmt', [20, 50, 30], 60, [40, 60, 0], false],
  [DEBT, 'arrearAmt', [20, 50, 30], 101, [0, 100, 0], true],
  [ADVANCE, 'prePayAmt', [90, 0, 10], 20, [80, 0, 20], false],
  [ADVANCE, 'prePayAmt', [70, 0, 30], 20, [70, 0, 30], false],
  [ADVANCE, 'prePayAmt', [90, 0, 10], 120, [70, 0, 30], true],
  [ADVANCE, 'payAmt', [70, 0, 30], 50, [70, 0, 30], false],
  [ADVANCE, 'payAmt', [20, 60, 20], 50, [40, 60, 0], true],
  [ADVANCE, 'arrearAmt', [70, 0, 30], 10, [70, 10, 20], false],
  [ADVANCE, 'arrearAmt', [70, 0, 30], 40, [70, 30, 0], true],
])('priority %i, %s of %j typed as %d', (priority, part, before, typed, after, over) => {
  // `over` depends on the room that the other parts leave, not on the cap. With money first, 50
  // typed as advance on [80, 20, 0] has room for 80 and is cut to 30 without a report; on [20, 80,
  // 0] there is room for 20, so `over` is true. With advances first, 20 typed on [70, 0, 30] stays
  // 30, as the money needn't change for it.
  const terms = { net: 100, priority, caps: { prePayAmt: 30 } }
  expect(editPart(parts(before), part, typed, terms)).toEqual({ parts: parts(after), over })
})

// Of 100, with 30 paid in advance and vouchers for 25.
test.each<[Priority, ClassicPart, Amounts, number, Amounts, boolean]>([
  [CASH, 'prizeAmt', [60, 20, 20, 0], 40, [35, 20, 20, 25], false],
  [CASH, 'prizeAmt', [20, 70, 10, 0], 25, [0, 70, 10, 20], true],
  [CASH, 'arrearAmt', [55, 0, 20, 25], 60, [0, 55, 20, 25], true],
  [CASH, 'payAmt', [55, 0, 20, 25], 60, [60, 40, 0, 0], false],
  [DEBT, 'payAmt', [0, 65, 10, 25], 30, [30, 35, 10, 25], false],
  [ADVANCE, 'prizeAmt', [70, 0, 30, 0], 25, [45, 0, 30, 25], false],
  [ADVANCE, 'prizeAmt', [0, 80, 20, 0], 40, [0, 80, 0, 20], true],
  [ADVANCE, 'arrearAmt', [45, 0, 30, 25], 50, [45, 30, 0, 25], true],
])('with vouchers, priority %i, %s of %j typed as %d', (priority, part, before, typed, after, over) => {
  // With advances first, only the debt limits vouchers: 40 typed on [0, 80, 20, 0] is capped to
  // 25, finds room for 20 and pushes out the advance. As 25 is still above 20, `over` is true.
  const terms = { net: 100, priority, caps: { prePayAmt: 30, prizeAmt: 25 } }
  expect(editPart(parts(before), part, typed, terms)).toEqual({ parts: parts(after), over })
})

const brand = (id: string, totalAmt: number, oldPrePayAmt = 0): BrandRow => ({
  financialBrandID: id,
  financialBrandName: id,
  totalAmt,
  oldPrePayAmt,
})
/**
 * Each share is rounded before the next brand gets its part: of 80, A takes 33.34 and the general
 * brand 20, which leaves 26.66 for B.
 */
const BRANDS = [brand('A', 33.335, 10), brand(GENERAL_BRAND, 20, 5), brand('B', 50, 40)]
const shares = (rows: BrandRow[], field: 'arrearAmt' | 'prePayAmt') => rows.map((row) => row[field])

test.each([
  ['in list order', 80, {}, [33.34, 20, 26.66]],
  ['what no brand takes is general', 120, {}, [33.34, 36.66, 50]],
  ['all on the general brand', 80, { isArrearDefaultSynthesis: 'Y' }, ['0', 80, '0']],
])('debts: %s', (_, arrearAmt, rights, expected) => {
  const rows = spreadParts(BRANDS, { ...parts([0, 0, 0]), arrearAmt }, false, rights)
  expect(shares(rows, 'arrearAmt')).toEqual(expected)
})

test.each([
  ['as far as each has any', false, {}, [10, 5, 25]],
  ['money back goes to the first brand', true, {}, [40, '0', '0']],
  ['or to the general one', true, { isPrePayDefaultSynthesis: 'Y' }, ['0', 40, '0']],
])('advances: %s', (_, isRefund, rights, expected) => {
  // Without a refund the brands stop at their own advances, 10 and 5, and B gets the remaining 25.
  // A refund has no such caps, so the first row takes all 40.
  const rows = spreadParts(BRANDS, parts([0, 0, 40]), isRefund, rights)
  expect(shares(rows, 'prePayAmt')).toEqual(expected)
})

const BALANCE = { customerPrePayAmt: '30', customerArrearAmt: 0, balanceDetailList: BRANDS }
/**
 * The parts still come from newClassicSettlement, all in money; the advance of 30 matters once the
 * amount is divided again. A limit that is missing or below 0 sets none.
 */
const settled = (signed: number, maxDiscountAmt?: number) => ({
  ...newClassicSettlement(signed),
  balance: BALANCE,
  rights: { maxDiscountAmt },
})

test.each([
  ['more than the bill', discountTyped(settled(100), 150), 100, 100, '优惠金额不能大于总金额'],
  ['more than is allowed', discountTyped(settled(100, 10), 150), 10, 10, '优惠金额不能大于最大折扣'],
  ['a rate above 100', rateTyped(settled(80), 150), 80, 100, '优惠金额不能大于总金额'],
  ['a rate', rateTyped(settled(123.45), 5), 6.17, 5, undefined],
  ['a rate that is just allowed', rateTyped(settled(100, 7), 7), 7, 7, undefined],
  ['no limit', discountTyped(settled(100, -1), 7), 7, 7, undefined],
  ['a bill over nothing', discountTyped(settled(0), 5), 0, 0, '优惠金额不能大于总金额'],
])('discount: %s', (_, { settlement, problem }, discount, rate, expected) => {
  // 7 / 100 * 100 is 7.000000000000001, a hair above the limit of 7, and must not be reported as a
  // problem.
  expect([settlement.discount, settlement.rate, problem]).toEqual([discount, rate, expected])
  expect(settlement.parts.payAmt).toBe(toFixedRe(Math.abs(settlement.signed) - discount))
  expect(Math.abs(dueOf(settlement))).toBe(Number(settlement.parts.payAmt))
})

test('the tail is left off whatever discounts are allowed, and the money is in cash again', () => {
  const { settlement } = partTyped(settled(123.45, 1), 'arrearAmt', 23.45)
  const split = { ...settlement, cashsPayAmt: 40, othersPayAmt: 60, accountID: '1', accountName: '微信' }
  // 12345 cents leave 345 over whole thousands, so 3.45 goes although only 1 is allowed. The
  // amount is then divided anew, so the debt of 23.45 is gone and money takes all 120.
  expect(settlementFields(tailLeftOff(split, '抹元'))).toMatchObject({
    discountAmt: 3.45,
    payAmt: 120,
    arrearAmt: '0',
    cashsPayAmt: 120,
    othersPayAmt: '0',
    accountID: '',
  })
})

const WECHAT = { accountID: '2', accountName: '微信', payAmt: 30 }
test.each([
  ['all on account', 53.83, { discountAmt: 3.83, arrearAmt: 50 }, [3.83, '0', 50, '0', '0', '']],
  ['on account, with more goods', 63.83, { discountAmt: 3.83, arrearAmt: 50 }, [3.83, '0', 60, '0', '0', '']],
  [
    'with money, partly by another account',
    100,
    { payAmt: 40, arrearAmt: 60, payList: [{ accountID: '1001', accountName: '现金', payAmt: 10 }, WECHAT] },
    [undefined, 40, 60, '0', 30, '2'],
  ],
  [
    'with fewer goods',
    50,
    { payAmt: 40, arrearAmt: 60, payList: [WECHAT] },
    [undefined, '0', 50, '0', '0', ''],
  ],
  [
    'with more goods, paid by another account',
    60,
    { payAmt: 30, payList: [WECHAT] },
    [undefined, 60, '0', '0', 60, '2'],
  ],
  [
    'with fewer goods, partly paid by another account',
    35,
    { payAmt: 40, payList: [WECHAT] },
    [undefined, 35, '0', '0', 30, '2'],
  ],
  ['with more advance than is left', 100, { prePayAmt: 100 }, [undefined, 70, '0', 30, '0', '']],
  ['before anything was paid', 100, { payAmt: '0', payList: [] }, [undefined, 100, '0', '0', '0', '']],
])('a draft goes on as it was to be paid: %s', (_, total, draft, expected) => {
  // The limit of 1 doesn't touch a saved discount of 3.83, as resumed passes no maximum. An
  // account that was to pay all 30 now pays all 60; one with 30 of 40 keeps its 30, and the cash
  // drops from 10 to 5.
  const fields = settlementFields(resumed(settled(total, 1), draft))
  const { discountAmt, payAmt, arrearAmt, prePayAmt, othersPayAmt, accountID } = fields
  expect([discountAmt, payAmt, arrearAmt, prePayAmt, othersPayAmt, accountID]).toEqual(expected)
})

test('who gets money back can leave all of it as an advance', () => {
  // Balances don't cap a refund, so all 100 becomes an advance although the balance has 30.
  const fields = settlementFields(prioritised(settled(-100), ADVANCE))
  expect(fields).toMatchObject({ totalAmtAll: -100, totalAmt: 100, payAmt: '0', prePayAmt: 100 })
})

test.each([
  [100, 30, false, [30, 70]],
  [100, 120, false, [100, 0]],
  [100.1234, 60, false, [60, 40.1234]],
  [100, '', false, [0, 100]],
  [0, 30, false, [0, 0]],
  [-50, -20, true, [-20, -30]],
  [-50, 20, true, [0, -50]],
])('money: %d, of which %s goes to one place', (sum, typed, isPaidBack, expected) => {
  // The typed share comes first, then the rest. When money is paid back both are negative, and a
  // typed 20 counts as nothing.
  expect(splitMoney(sum, typed, isPaidBack)).toEqual(expected)
})

test('the general brand has what the others leave', () => {
  const terms = { field: 'arrearAmt', sum: 100 } as const
  const rows = [brand('A', 0), brand('B', 0), { ...brand(GENERAL_BRAND, 0), arrearAmt: 100 }]
  const first = splitBrands(rows, 0, 30, terms)
  expect([shares(first.rows, 'arrearAmt'), first.over]).toEqual([[30, '0', 70], false])
  // As much as it had itself, and what the general brand held.
  const second = splitBrands(first.rows, 1, 80, terms)
  // 80 is more than the 70 that B could take over, so the rows stay as they were instead of B
  // getting 70.
  expect([shares(second.rows, 'arrearAmt'), second.over]).toEqual([[30, '0', 70], true])
  expect(shares(splitBrands(rows, 0, 60, { ...terms, cap: 40.004 }).rows, 'arrearAmt')).toEqual([40, '0', 60])
})
