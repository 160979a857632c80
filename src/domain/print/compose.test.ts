/*
 * Composes whole receipts from small bills and compares the paper as text, then the encoded bytes
 * that go to the printer. Most cases start from the same basic receipt and override a few fields.
 * Layout is read from queue_data; encode is used only where commands, pictures or codes matter.
 */
import { expect, test } from 'vitest'
import { compose } from './compose'
import { textWidth } from './columns'
import type { Receipt } from './receipt'

/**
 * Turns names into print switches: "boss" becomes bossIsShow: 'Y'.
 */
const on = (...items: string[]) => Object.fromEntries(items.map((item) => [`${item}IsShow`, 'Y']))

const COLA = {
  itemName: '可口可乐',
  itemSpec: '500ml',
  billQtyFormat: '2箱3瓶',
  invQtyFormat: '51瓶',
  salPriceFormat: '48元/箱',
  invPriceFormat: '2元/瓶',
  totalAmt: '102.00',
  priceTypeDesc: '正常',
  causeDesc: '破损',
  salOrderMeetName: '春季会',
}

/**
 * The time has no zone and so is local time, which lets 08:00:00 be expected on any machine. The
 * spread comes last, so a case replaces whole fields: a new head or new settings are not merged
 * with these.
 */
const receipt = (fields: Partial<Receipt>): Receipt => ({
  billType: 'XSD',
  head: {},
  lines: [COLA],
  flags: {},
  settings: { enterpriseName: '鹭岛商贸', remark: '谢谢惠顾' },
  power: {},
  userName: '林晓峰',
  now: new Date('2024-05-17T08:00:00'),
  language: 'ESC',
  os: 'Android',
  ...fields,
})

/**
 * The queue is joined before it is split, so a test doesn't depend on how the text is spread over
 * its entries.
 */
const linesOf = (fields: Partial<Receipt>) => compose(receipt(fields)).queue_data.join('').split('\n')
/** What can be seen of the paper, without its feed. */
const strip = (fields: Partial<Receipt>) =>
  linesOf(fields)
    .map((line) => line.trimEnd())
    .join('\n')
    .trimEnd()

/**
 * The first goods has nearly every field and the second hardly any, which shows what is left out
 * and what keeps its bare label. The remark carries an escape character that must not reach the
 * paper.
 */
const SALE: Partial<Receipt> = {
  head: {
    appPrintCount: '第1次打印',
    billNo: 'XSD0517',
    customerName: '便民超市（厦门大学店）',
    billStatus: '已审核',
    totalAmt: '132.00',
    discountAmt: 0,
    payAmt: '100.00',
    boss: '陈总',
    billDate: '2024-05-17',
    billRemark: '周三送',
  },
  lines: [
    {
      ...COLA,
      salBarCode: '6901',
      invBarCode: '6903',
      salRetailPrice: '60元',
      invRetailPrice: '2.5元',
      productFactoryName: '厦门饮料厂',
      remark: '轻放\x1b@',
      billQtySumFormat: '3箱3瓶',
      itemWeightSumFormat: '12kg',
    },
    { itemName: '雪碧', itemSpec: '1L', billQtyFormat: '1箱', totalAmt: '30.00' },
  ],
  flags: on(
    ...['salPriceFormat', 'invPriceFormat', 'salBarCode', 'midBarCode', 'invBarCode', 'printBarCode'],
    ...['salRetailPrice', 'invRetailPrice', 'itemWeight', 'productFactoryName', 'remark', 'orderBillNo'],
    ...['billQtySumFormat', 'itemWeightSumFormat', 'boss', 'signer', 'billRemark'],
  ),
}

test('a sale with all that can stand on it', () => {
  // Lines are 32 columns wide, a Chinese character taking two. midBarCode is switched on but no
  // goods has one, so nothing is printed for it. A discount of 0 prints as 0, while a missing
  // amount leaves its label empty. The escape character is gone from 轻放@, only the harmless sign
  // after it remains.
  expect(strip(SALE)).toBe(`            鹭岛商贸
           第1次打印
********************************
         单号：XSD0517
     便民超市（厦门大学店）
*********销售单(已审核)*********
1. 可口可乐 (500ml) (正常)
2箱3瓶
48元/箱2元/瓶           102.00元
大单位条码：6901
PRINTQR大:6901
小单位条码：6903
PRINTQR小:6903
建议零售价：60元2.5元     重量：
生产厂家：厦门饮料厂
备注：轻放@
--------------------------------
2. 雪碧 (1L)
1箱
                         30.00元
建议零售价：              重量：
--------------------------------
销售总价：132.00     折扣金额：0
冲抵预收：            新增欠款：
抵扣退货金额：
实收金额：100.00
交易账户：
来源单号：
总数量：3箱3瓶
总重量：12kg
监督人：陈总
              签收人：__________
单据时间：2024-05-17
打印时间：2024-05-17 08:00:00
整单备注：周三送
********************************
谢谢惠顾`)
})

/**
 * Both bills hold the same goods and the same amounts, so what differs on paper comes from the
 * type, the missing print count and the weight of 0.
 */
const TRIP: Partial<Receipt> = {
  head: { title: '清单', customerName: '便民超市', unRemark: '未审核', saleTotalAmt: '102.00' },
  lines: [
    {
      title: '销售单',
      printBillType: 'XSD',
      appPrintCount: '第1次',
      totalAmt: '102.00',
      billQtyFormat: '2箱3瓶',
      itemWeightSumFormat: '12kg',
      printItemDetailModels: [COLA],
    },
    {
      title: '换货单',
      printBillType: 'CHD',
      totalAmt: '102.00',
      billQtyFormat: '2箱3瓶',
      itemWeightSumFormat: 0,
      printItemDetailModels: [COLA],
    },
  ],
}

test('the bills of a vehicle: its notice three times, money only for sales', () => {
  // The exchange shows no amounts although it has them, and names the cause 破损, which the sale
  // doesn't. Its missing print count leaves a blank line, and its weight of 0 drops the weight
  // line.
  expect(strip({ ...TRIP, billType: 'CXD', flags: on('invPriceFormat') })).toBe(`            鹭岛商贸
**************清单**************
客户：便民超市            仓库：
业务：
时间：
未审核
未审核
未审核
*************销售单*************
             第1次
1. 可口可乐 (500ml) (正常)
2箱3瓶
2元/瓶                  102.00元
--------------------------------
总数量：2箱3瓶    总金额：102.00
总重量：12kg         重量均价：0
*************换货单*************

1. 可口可乐 (500ml) (正常) (破损)
2箱3瓶
2元/瓶
--------------------------------
总数量：2箱3瓶
--------------------------------
销售：102.00元          退货：元
还货：                    换货：
折扣金额：            预收金额：
欠款金额：            实收金额：
单据时间：
打印时间：2024-05-17 08:00:00
********************************
谢谢惠顾`)
})

test('the bills of a visit: the small unit counts as a price, a price text does not', () => {
  // Keeps the lines with a quantity in bottles, a price per box or an amount alone at the right,
  // and drops the rest of the paper.
  const cards = (...items: string[]) =>
    strip({ ...TRIP, billType: 'DXD', flags: on(...items) })
      .split('\n')
      .filter((line) => /瓶|元\/箱|^ +\d/.test(line))
  // The switch for the price text brings no price: the amount stands beside the quantity and
  // without 元.
  expect(cards('priceFormat')).toEqual([
    '2箱3瓶                    102.00',
    '总数量：2箱3瓶    总金额：102.00',
    '2箱3瓶                    102.00',
    '总数量：2箱3瓶',
  ])
  // With the small unit the quantity becomes 51瓶 and the amount moves to a line of its own, now
  // with 元. The exchange still shows no money.
  expect(cards('invQtyFormat')).toEqual([
    '51瓶',
    '                        102.00元',
    '总数量：2箱3瓶    总金额：102.00',
    '51瓶',
    '总数量：2箱3瓶',
  ])
})

test("a salesman's day lists the visits where money moved, by their place", () => {
  // 甲店 has nothing to hand in, and its meetTotalAmt of 5 doesn't get it listed. 乙店 keeps number 2,
  // its place among all visits, not among the printed ones.
  const day = strip({
    billType: 'DAILY',
    flags: on('oldDaily'),
    power: { isPrintBalance: 'Y' },
    head: {
      visitPrintHeadResponses: [
        { customerName: '甲店', needHandPay: '0.00', meetTotalAmt: 5 },
        {
          customerName: '乙店',
          needHandPay: '3.00',
          salTotalAmt: '3.00',
          feeGoodsAmt: '可乐1瓶',
          arrearAmt: 7,
        },
      ],
    },
  })
  // The slice ends before the print time, so only the visits are compared.
  expect(day.slice(day.indexOf('拜访明细'), day.indexOf('打印时间'))).toBe(`拜访明细************
--------------------------------
2.门店：乙店  应上缴：3.00元
销售：3.00元  可乐1瓶
剩余欠款：7           剩余预收：
`)
})

// Each case gives a fragment that must occur in the paper. Its line breaks matter: they show that
// a text begins or ends a line, and "元\n-" that nothing stands between the amount and the rule.
test.each<[string, Partial<Receipt>, string]>([
  ['codes are printed as text', { flags: on('salBarCode') }, '\n大单位条码：6901\n-'],
  [
    'in a run of many bills only with the codes themselves',
    { flags: on('salBarCode'), isBatch: true },
    '元\n-',
  ],
  ['a returned order owes like a sale', { billType: 'XTY' }, '\n冲抵预收：            新增欠款：\n'],
  ['goods given back owe like a return', { billType: 'HHD' }, '\n新增预收：            冲抵欠款：\n'],
  ['a price alone stands at the left', { billType: 'CINV', flags: on('invPrice') }, '\n单价：2元/瓶\n-'],
  ['a list without number or title', { billType: 'DBD' }, `\n${' '.repeat(64)}\n${'*'.repeat(31)}\n`],
  [
    'a remark that prints twice',
    { billType: 'PKD', head: { billRemark: '急' }, flags: on('billRemark') },
    '备注：急\n打印时间：2024-05-17 08:00:00\n整单备注：急',
  ],
  [
    'a goods of which nothing was found',
    { billType: 'PKD', lines: [{ ...COLA, billQtyFormat: '' }] },
    '\n数量：0',
  ],
  ['who printed a summary', { billType: 'XSIHZ' }, '\n打印人：林晓峰\n'],
])('%s', (_, fields, expected) => {
  const lines = [{ ...COLA, salBarCode: '6901' }]
  // The untrimmed lines are searched, because some fragments include blanks, such as the 64 of an
  // empty heading. The bar code in the default goods gives way to a case's own lines.
  expect(linesOf({ lines, ...fields }).join('\n')).toContain(expected)
})

test('no column is out of line', () => {
  // Picks the lines that must reach both edges: text on either side of a gap, or a rule made of
  // one repeated sign. Centred and left-aligned lines have no fixed width.
  const widths = linesOf({ ...SALE, settings: { printspecs: '80' } })
    .filter((line) => /\S {2,}\S|^([*-])\1+$/.test(line))
    .map(textWidth)
  // Guards the filter, so that the check of the widths doesn't rest on one or two lines.
  expect(widths.length).toBeGreaterThan(5)
  expect(new Set(widths)).toEqual(new Set([46]))
})

test('what is sent is the same text as bytes, with seal and trace code below', () => {
  // In latin1 each byte becomes one character, so commands and raw data can be compared as
  // strings. The switches are emptied to leave out the bar codes.
  const bytesOf = (more: Partial<Receipt>) =>
    Buffer.from(compose(receipt({ ...SALE, flags: {}, os: 'iOS', ...more })).encode()).toString('latin1')
  const LEFT = '\x1ba\0'
  const plain = bytesOf({})
  // The commands for left alignment are taken out before decoding; what remains must be one reset,
  // ESC @, followed by the very text of the queue.
  const text = new TextDecoder('gbk').decode(Buffer.from(plain.replaceAll(LEFT, ''), 'latin1'))
  expect(text).toBe(`\x1b@${linesOf({ ...SALE, flags: {} }).join('\n')}`)

  // Eight pixels in one row, at four bytes each, make the 32 bytes. They fit into a single byte of
  // a one-bit picture.
  const seal = { data: new Uint8ClampedArray(32), width: 8, height: 1 }
  const power = {
    ...({ isTrace: 'Y', isPrintTraceQR: 'Y' } as const),
    ...{ enterpriseCode: 'E1', qualityEnterpriseCode: 'Q2', traceCustomerNo: 'C3' },
  }
  const pictures = { seal, power, serverOrigin: 'https://erp.example.com' }
  const link = 'https://erp.example.com/phoneViewIndex.html?a=E1&b=Q2&c=C3'
  // Splitting at the link proves that it is in the bytes letter for letter; without it, below
  // would be undefined.
  const [above, below] = bytesOf(pictures).split(link)
  // The seal comes first, centred, as a raster of one byte by one row whose eight dots are all
  // set, ff. The commands of the QR code follow after a reset of their own.
  expect(above).toMatch(/\n\n\n\x1b@\x1ba\x01\x1dv0\0\x01\0\x01\0\xff\n\n\n\x1b@\x1ba\x01\x1d\(k/)
  // What follows the link prints the stored symbol and then feeds three lines.
  expect(below).toBe('\x1d(k\x03\x001Q0\n\n\n')
  // The same seal for the other printer language, as a hex byte in a label of its own. A second
  // label opens after it.
  expect(bytesOf({ ...pictures, language: 'CPCL' })).toMatch(
    /\n! 0 200 200 210 1\nCENTER\nEG 1 1 204 0 ff\nFORM\nPRINT\n\n\n\n! 0 200 200 210 1\n/,
  )
})

// At error correction level M a QR symbol with 37 modules a side holds 84 bytes, and one more
// needs 41. With 10 dots to a module that is 410 dots instead of 370, so the narrow paper goes
// down to 9 while the wide one keeps 10.
test.each([
  [84, '58', 10],
  [85, '58', 9],
  [84, '80', 10],
  [85, '80', 10],
])('the code of a trace link of %i bytes fits on paper of %s mm', (length, printspecs, size) => {
  const serverOrigin = 'https://erp.example.com'
  const start = `${serverOrigin}/phoneViewIndex.html?a=E1&b=Q2&c=`
  // The customer number fills the link up to the exact length: the start has 56 characters, so 28
  // sevens make 84.
  const power = {
    ...({ isTrace: 'Y', isPrintTraceQR: 'Y' } as const),
    ...{ enterpriseCode: 'E1', qualityEnterpriseCode: 'Q2' },
    traceCustomerNo: '7'.repeat(length - start.length),
  }
  const printed = compose(receipt({ os: 'iOS', power, serverOrigin, settings: { printspecs } }))
  // This command sets the module size, which is sent as a raw byte and not as digits.
  expect(Buffer.from(printed.encode()).toString('latin1')).toContain(
    `\x1d(k\x03\x001C${String.fromCharCode(size)}`,
  )
})
