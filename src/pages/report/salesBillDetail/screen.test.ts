/*
 * Holds the head and the lines of a saved bill against plain texts, without mounting a component.
 * `bill` fills up a sale with what a case changes, `textOf` puts the name, the number row and the
 * further rows into one string, and `shown` runs a layout over one row. The layouts come from
 * `lineLayout`, so the choice by bill type is tested along with the cells.
 */
import { expect, test } from 'vitest'
import type { SavedBill, SavedLine } from '@/api/bills'
import { nameOf } from '@/components/bill/list/cardTexts'
import { furtherRows, numberRow } from './headRows'
import { lineLayout } from './savedView'

const bill = (more: Partial<SavedBill>): SavedBill => ({
  billNo: '7',
  billType: 'XSD',
  billDate: '2026-12-23',
  entryUserName: '陈',
  entryDateTime: '09:11',
  ...more,
})
/**
 * Empty parts fall out within a row, but an empty row would still leave its "|" behind.
 */
const textOf = (detail: SavedBill, billType: string, period?: string) =>
  [[nameOf(detail)], numberRow(detail), ...furtherRows(detail, billType, period)]
    .map((row) => row.filter(Boolean).join(' '))
    .join('|')

const MADE = '制单人：陈 制单时间：09:11'
// The purchase has a deliverer as well, and its head must not name him.
test.each([
  [
    'XSD',
    { customerName: '店', warehouseName: '仓', deliverUserName: '李' },
    '店|7 单据日期：2026-12-23',
    '出货仓库：仓 配送员：李',
  ],
  ['XST', { customerName: '店', warehouseName: '仓' }, '店|7 单据日期：2026-12-23', '入货仓库：仓'],
  [
    'CGD',
    { customerName: '厂', warehouseName: '仓', deliverUserName: '李' },
    '厂|7 单据日期：2026-12-23',
    '仓库：仓',
  ],
  ['DBD', { outWarehouseName: '甲', inWarehouseName: '乙' }, '甲>>乙|7 单据日期：2026-12-23', ''],
])('the head of %s', (billType, more, first, last) => {
  // A transfer expects no last row, so `furtherRows` may not return an empty one either.
  expect(textOf(bill({ billType, ...more }), billType)).toBe([first, MADE, last].filter(Boolean).join('|'))
})

test('a fee is named after its customer, or after itself', () => {
  const fee = bill({ billType: 'FYD', feeBillTypeName: '陈列费', payType: 'A' })
  const dates = '单据日期：2026-12-23 日期范围：12月'
  expect(textOf({ ...fee, customerName: '店' }, 'FYD', '12月')).toBe(
    `店|7(陈列费)|${dates}|${MADE}|客户名称：店`,
  )
  // No customer is given now: the fee's own name moves to the front, and the brackets and the
  // customer row go.
  expect(textOf({ ...fee, payType: 'E' }, 'FYD', '12月')).toBe(`陈列费|7|${dates}|${MADE}`)
})

/**
 * 1.005 and 3.335 are halves that must round up to 1.01 and 3.34; a bare `toFixed(2)` makes 1.00
 * of the first.
 */
const line: SavedLine = {
  itemName: '可乐',
  itemSpec: '500ml',
  salUnitName: '箱',
  invUnitName: '瓶',
  salUnitConversion: 12,
  salUnitQty: '2',
  invUnitQty: 1.005,
  salUnitPrice: 40,
  invUnitPrice: 3.335,
  amt: '83.350',
  salBarCode: '111',
  invBarCode: '333',
  isShowConsignStr: 'Y',
  consignQtyStr: '1箱',
  consignSalUnitQty: 1,
  consignSalUnitPrice: 40,
  consignTotalAmt: 40,
}
/**
 * A cell may give one text or several, and `flat` lets both be joined alike.
 */
const shown = (layout: ReturnType<typeof lineLayout>, row: SavedLine) => ({
  cells: layout.columns.map(({ cell }) => [cell(row)].flat().join(' ')),
  marks: layout.marks(row),
  notes: layout.notes?.(row),
})

test('an order is shown unit by unit, with what the user wants to see and what was delivered', () => {
  const settings = [
    { prop: 'barCode', label: '', isShow: 'S' },
    { prop: 'transitionRelation', label: '', isShow: 'N' },
  ]
  const context = { settings, isDelivered: true, isPriceHidden: false }
  expect(shown(lineLayout('XSY', context), line)).toEqual({
    cells: ['2箱 1.01瓶', '40/箱 3.34/瓶', '83.35'],
    marks: ['111'],
    notes: ['配送数: 1箱 40/箱 40元'],
  })
  // A large unit that is the smallest one, and a goods without the code that all have.
  const single = { ...line, salUnitConversion: 1, invBarCode: '' }
  // The row still carries 1.005 瓶 and the code 111, yet one unit and no mark are expected.
  expect(shown(lineLayout('XSY', { ...context, isDelivered: false }), single)).toEqual({
    cells: ['2箱', '40/箱', '83.35'],
    marks: [],
    notes: [],
  })
})

test('only the prices of purchases are hidden', () => {
  const context = { settings: [], isDelivered: false, isPriceHidden: true }
  // The price has to stay the last column of both layouts.
  const price = (type: string) =>
    lineLayout(type, context)
      .columns.at(-1)!
      .cell({ ...line, priceStr: '3/箱' })
  expect([price('CGD'), price('CGT')]).toEqual(['**', '3/箱'])
})
