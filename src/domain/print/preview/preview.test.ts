/*
 * Checks the rows of the preview, and for an enterprise's own models also the text on paper. The
 * tests build a bill with `receipt`, switch print items on with `on`, and compare the outcome of
 * `previewRows` as short strings made by `drawn`. The first two tests send one model both to
 * `previewRows` and, by way of `paper`, to a `Printer`, so that differences between screen and
 * paper stand side by side. The tests without a model pick a layout by `billType` alone.
 */
import { expect, test } from 'vitest'
import { printModel } from '../models/print'
import type { PrintModel } from '../models/model'
import { Printer } from '../printer'
import type { Receipt } from '../receipt'
import { previewRows } from './previewRows'
import type { Row } from './rows'

/**
 * The given fields come last and replace a default as a whole; nothing is merged. A test that
 * passes no `flags` therefore runs with every print item off. The fixed `now` keeps the outcome
 * independent of the clock.
 */
const receipt = (fields: Partial<Receipt>): Receipt => ({
  billType: '',
  head: {},
  lines: [],
  flags: {},
  settings: {},
  power: {},
  userName: '',
  now: new Date('2024-05-17T08:00:00'),
  language: 'ESC',
  os: 'Android',
  ...fields,
})

const SETTINGS = { enterpriseName: '鹭岛商贸', remark: '谢谢惠顾' }

/**
 * `on('signer')` gives `{ signerIsShow: 'Y' }`. An item that is not named has no key at all, which
 * counts as off.
 */
const on = (...items: string[]) => Object.fromEntries(items.map((item) => [`${item}IsShow`, 'Y']))

/** The rows as lines of text: "^" centred, ">" at the right, "-" a line and its title, "|" between left and right. */
const drawn = (rows: readonly Row[]) =>
  rows.map((row) => {
    if (row.kind === 'spread') return row.texts.join(' | ')
    const side = row.side ? { center: '^', right: '>' }[row.side] : ''
    // An empty text loses its side mark too, so a centred row without content is drawn as '' just
    // like an empty one at the left.
    return (row.kind === 'rule' ? '-' : '') + (row.text ? side + row.text : '')
  })

const paper = (bill: Receipt, model: PrintModel) => {
  // Width 58 means 32 columns, on which the padding in the expected lines rests. The receipts here
  // are for "Android", so `printText` adds no alignment bytes that would end up in the joined
  // text.
  const printer = new Printer(bill.language, bill.os).setPaperWidth(58)
  printModel(printer, bill, model)
  // A newline comes before each line, so the piece ahead of the first newline is empty and is cut
  // off.
  const lines = printer.queue_data.join('').split('\n').slice(1)
  return lines.map((line) => line.trimEnd())
}

/**
 * `more` is spread last and can replace `value` as well, which the test of hidden texts uses.
 */
const text = (value: string, more: object = {}) => ({ type: 'text', value, ...more })
const divider = { type: 'divider' }

test('a model with the goods of several bills, on paper and on the screen', () => {
  const model: PrintModel = {
    isMultilayer: false,
    elements: [
      text('{{publicEnterpriseName}}', { float: 1 }),
      { type: 'dividerConter', value: '综合单', float: 1 },
      text('客户：{{customerName}}'),
      text('备注：{{billRemark}}'),
      text('电话：{{phone}} {{mobile}}', { isShow: true }),
      {
        type: 'loop',
        value: [
          text('{{title}}({{status}})'),
          {
            type: 'loop',
            value: [
              {
                type: 'textarea',
                value: [
                  { value: '{{itemName}}', isShowIndex: true },
                  { value: '{{qty}}' },
                  { value: '{{amt}}' },
                ],
              },
              text('条码{{invBarCode}}'),
              divider,
            ],
          },
          { type: 'oneLineText', float: 2, value: [{ value: '小计：' }, { value: '{{totalAmt}}' }] },
        ],
      },
    ],
  }
  // The data holds the awkward values: `$&` is a replacement pattern of `String.replace` and must
  // come out literally, the `@` must vanish, 'null' as a string must print as nothing, and the
  // number 0 must still appear as a total. The flag of `phone` is off, so only the second number
  // is left.
  const bill = receipt({
    settings: SETTINGS,
    head: { customerName: '$& 便民@超市', phone: '1', mobile: '2' },
    lines: [
      {
        title: '销售',
        totalAmt: '90.00',
        printItemDetailModels: [
          { itemName: '矿泉水', qty: '2箱', amt: '60.00', invBarCode: '690' },
          { itemName: '可乐', qty: '1箱', amt: '30.00', invBarCode: 'null' },
        ],
      },
      { title: '退货', totalAmt: 0 },
    ],
    flags: on('itemDashed', 'mobile', 'printBarCode'),
  })

  // The columns share what is left of 32: '(1)矿泉水', '2箱' and '60.00' take 9 + 3 + 5 = 17, and the
  // other 15 are split into 7 and 8 spaces. The good whose code is 'null' gets no code to scan,
  // and the missing status takes its brackets with it.
  expect(paper(bill, model)).toEqual([
    '            鹭岛商贸',
    '*************综合单*************',
    '客户：$& 便民超市',
    '电话： 2',
    '销售',
    '(1)矿泉水       2箱        60.00',
    '条码690',
    'PRINTQR小:690',
    '(2)可乐        1箱         30.00',
    '条码',
    '-'.repeat(32),
    '小计：90.00',
    '退货',
    '小计：0',
  ])
  // The screen differs in three ways: the empty remark keeps a blank row, the code to scan has no
  // row, and the subtotal stands at the right, where paper has it at the left.
  expect(drawn(previewRows(bill, model))).toEqual([
    '^鹭岛商贸',
    '-^综合单',
    '客户：$& 便民超市',
    '',
    '电话： 2',
    '销售',
    '(1)矿泉水 | 2箱 | 60.00',
    '条码690',
    '(2)可乐 | 1箱 | 30.00',
    '条码',
    '-',
    '>小计：90.00',
    '退货',
    '>小计：0',
  ])
})

test('a model with models in its loops', () => {
  const row = { type: 'textarea', value: [{ value: '{{name}}', isShowIndex: true }] }
  const label = text('名称 {{name}}{{more}}')
  const one = { model: [row, divider] }
  // `secret` is never switched on, so in the loop by position the second model, and with it 乙,
  // stays out. In the loop by kind 乙 is missing because the object has no entry for its kind B.
  const model: PrintModel = {
    isMultilayer: true,
    elements: [
      { type: 'loop', value: one },
      text('按位置'),
      { type: 'loop', valueType: 'Array', value: [one, { ...one, show: 'secret' }] },
      text('按种类'),
      {
        type: 'loop',
        valueType: 'Object',
        valueKey: 'kind',
        value: {
          A: {
            model: [
              label,
              { type: 'loop', value: { source: 'goods', model: [row] } },
              {
                type: 'loop',
                valueType: 'Array',
                value: [
                  { source: 'goods', hide: 'secret', model: [row] },
                  { source: 'goods', model: [row] },
                  { source: 'goods', model: [label] },
                  { source: 'none', model: [label] },
                ],
              },
            ],
          },
        },
      },
    ],
  }
  const bill = receipt({
    lines: [
      { name: '甲', kind: 'A', goods: [{ name: '水' }, { name: '茶' }] },
      { name: '乙', kind: 'B' },
    ],
    flags: on('itemDashed'),
  })
  const place = '按位置'
  const kind = ['按种类', '名称 甲']
  // Paper shows one dashed line after the first loop and none after the next, and numbers as
  // '(1)'. `paper` trims the space that the empty name leaves behind '名称'.
  expect(paper(bill, model)).toEqual([
    ...['(1)甲', '(2)乙', '-'.repeat(32), place, '(1)甲', ...kind],
    ...['(1)水', '(2)茶', '(1)水', '(2)茶', '名称'],
  ])
  // Here a divider follows each line of the loop, numbers are written '1.', and the trailing space
  // of '名称 ' remains.
  expect(drawn(previewRows(bill, model))).toEqual([
    ...['1.甲', '-', '2.乙', '-', place, '1.甲', '-', ...kind],
    ...['1.水', '2.茶', '1.水', '2.茶', '名称 '],
  ])
})

test('a text that the enterprise hides', () => {
  // Takes the first row only. An expected '' thus means that a hidden text still leaves an empty
  // row; without a row the result would be undefined.
  const seen = (element: object, flags: object, fields: object = { a: '1', b: '2' }) => {
    const model = { isMultilayer: false, elements: [text('A{{a}}', element)] }
    return drawn(previewRows(receipt({ head: { ...fields }, flags: { ...flags } }), model))[0]
  }
  expect(seen({ show: 'x' }, {})).toBe('')
  expect(seen({ none: 'x' }, on('x'))).toBe('')
  // `isShow` ties the text to the flags of its own fields: with only `b` on, a text made of `a` is
  // hidden.
  expect(seen({ isShow: true }, on('b'))).toBe('')
  // One field with its flag on is enough to keep the text; `a` is merely left empty in it.
  expect(seen({ isShow: true, value: 'A{{a}}B{{b}}' }, on('b'))).toBe('AB2')
  expect(seen({}, {}, { a: 'null' })).toBe('A')
  // A number 0 hides the whole text, whereas the string 'null' above only empties the field and
  // leaves the label. In the subtotal row of the first test 0 is printed.
  expect(seen({}, {}, { a: 0 })).toBe('')
  // A dot does not belong to a field name, so the placeholder is left as it was written.
  expect(seen({ value: '{{a.b}}' }, {})).toBe('{{a.b}}')
})

const GOODS = {
  itemName: '矿泉水',
  itemSpec: '550ml*24',
  priceTypeDesc: '正常',
  causeDesc: '临期',
  billQtyFormat: '2箱',
  invQtyFormat: '48瓶',
  totalAmt: '60.00',
  priceFormat: '30.00元/箱',
  salPriceFormat: '30.00元/箱',
  invPriceFormat: '1.25元/瓶',
  invBarCode: '690',
  itemWeight: '26kg',
  billQtySumFormat: '2箱',
}

test('a sale', () => {
  const bill = receipt({
    billType: 'XSD',
    head: {
      billNo: 'X1',
      billStatus: '已审',
      appPrintCount: '第1次打印',
      customerName: '便民超市',
      totalAmt: '60.00',
      discountAmt: '5.00',
      prePayAmt: '0.00',
      arrearAmt: '0.00',
      returnOffsetAmt: '0.00',
      accountName: '现金',
      payAmt: '55.00',
      billDate: '2024-05-17',
    },
    lines: [GOODS],
    settings: SETTINGS,
    flags: on(
      'salPriceFormat',
      'invPriceFormat',
      'invBarCode',
      'itemWeight',
      'orderBillNo',
      'billQtySumFormat',
      'signer',
      'billRemark',
    ),
  })
  // Both unit prices are on and stand in one text with nothing between them. `invBarCode` is on
  // without `printBarCode`, and no bar code row appears. `billRemark` is on too, but the bill has
  // no remark and the row is gone. With `salesmanPhone` off the signature is a single text at the
  // left.
  expect(drawn(previewRows(bill))).toEqual([
    '^鹭岛商贸',
    '^第1次打印',
    '-',
    '^单号: X1',
    '^便民超市',
    '-^销售单(已审)',
    '1.矿泉水(550ml*24)(正常)',
    '2箱',
    '30.00元/箱1.25元/瓶 | 60.00元',
    '重量：26kg',
    '-',
    '销售总价：60.00元 | 折扣金额：5.00元',
    '冲抵预收：0.00元 | 新增欠款：0.00元',
    '抵扣退货金额：0.00元',
    '交易账户：现金',
    '实收金额：55.00',
    '总数量：2箱',
    '签收人：__________',
    '单据时间：2024-05-17',
    '-',
    '谢谢惠顾',
  ])
})

test('the goods list of a vehicle', () => {
  const part = (printBillType: string, title: string) => ({
    printBillType,
    title,
    billQtyFormat: '2箱',
    totalAmt: '60.00',
    printItemDetailModels: [GOODS],
  })
  const bill = receipt({
    billType: 'CXD',
    head: { title: '车销清单', customerName: '便民超市', saleTotalAmt: '60.00' },
    lines: [part('XSD', '销售'), part('CHD', '换货'), { title: '还货' }],
    settings: SETTINGS,
    flags: on('priceFormat', 'salPriceFormat', 'invBarCode'),
  })
  // The exchange shows its cause but no amounts, neither beside the price nor in its total. The
  // last bill has no goods list, so it adds just its title and the blank row of the print count;
  // the line after it opens the closing sums. Missing amounts leave their labels and the 元
  // standing.
  expect(drawn(previewRows(bill))).toEqual([
    '^鹭岛商贸',
    '-^车销清单',
    '客户：便民超市 | 仓库：',
    '业务：',
    '时间：',
    '-^销售',
    '',
    '1.矿泉水(550ml*24)(正常)',
    '2箱',
    '30.00元/箱 | 60.00元',
    '小单位条码：690',
    '-',
    '总数量：2箱 | 总金额：60.00元',
    '-^换货',
    '',
    '1.矿泉水(550ml*24)(正常)(临期)',
    '2箱',
    '30.00元/箱',
    '小单位条码：690',
    '-',
    '总数量：2箱',
    '-^还货',
    '',
    '-',
    '销售：60.00元 | 退货：元',
    '还货： | 换货：',
    '折扣金额： | 预收金额：',
    '欠款金额： | 实收金额：',
    '单据时间：',
    '-',
    '谢谢惠顾',
  ])
})

// 甲 has only a meeting amount and is skipped, yet 乙 keeps number 2, because numbers are given
// before visits are left out.
test("a salesman's day lists the visits where money moved, with their numbers", () => {
  const visits = [
    { customerName: '甲', salTotalAmt: '0.00', meetTotalAmt: '9.00' },
    { customerName: '乙', needHandPay: '8.00', salTotalAmt: '10.00', discountAmt: '2.00', feeGoodsAmt: '' },
    { customerName: '丙', feeGoodsAmt: '赠水1箱' },
  ]
  const rows = previewRows(
    receipt({ billType: 'DAILY', head: { visitPrintHeadResponses: visits }, flags: on('oldDaily') }),
  )
  expect(drawn(rows)[2]).toBe('销售总金额：元 | 退货总金额：元')
  // The first 15 rows are the name and the sums of the day. Each listed visit starts with a line
  // of its own; the last line and the blank row come from the closing text.
  expect(drawn(rows).slice(15)).toEqual([
    '-^拜访明细',
    '-',
    '2.门店：乙  应上缴：8.00元',
    '销售：10.00元  优惠：2.00元',
    '-',
    '3.门店：丙  应上缴：元',
    '赠水1箱',
    '-',
    '',
  ])
})

test('labels stand below the closing text; a type without a layout has only that', () => {
  // A label is an array, not a record, hence the cast. The layout reads its texts by position, as
  // `{0}` to `{2}`.
  const labels = [['水', '1箱=24瓶', '690']] as unknown as Receipt['lines']
  expect(drawn(previewRows(receipt({ billType: 'SPDA', lines: labels })))).toEqual([
    '-',
    '',
    '1.',
    '^水',
    '^1箱=24瓶',
    '^690',
    '-',
  ])
  expect(drawn(previewRows(receipt({ billType: 'ZHD', lines: [GOODS] })))).toEqual(['-', ''])
})
