import type { Company } from '../company.ts'
import { headOf, SALE_TYPES } from './billTexts.ts'
import { ACCOUNTS, smallestUnits, type Bill, type BillLine } from './book.ts'
import { qtyText, type Goods } from './goods.ts'
import { sum } from './money.ts'
import { MEETS } from './orderMeets.ts'

/*
 * What the server hands over for a receipt. Amounts, quantities and prices are texts, ready to be printed.
 */

const copies = new WeakMap<Bill, number>()
const copiesOf = (bill: Bill) => copies.get(bill) ?? (bill.isPrinted ? 1 : 0)

export function countCopy(bill: Bill) {
  copies.set(bill, copiesOf(bill) + 1)
  bill.isPrinted = true
}

export const amountText = (amount: number) => amount.toFixed(2)

const UNITS = ['sal', 'mid', 'inv'] as const

/** "40.00元/箱" for each unit that the goods have. */
const unitPrices = ({ goods, prices = goods }: BillLine) =>
  UNITS.map((unit) => {
    const name = goods[`${unit}UnitName`]
    return name && `${amountText(prices[`${unit}UnitPrice`])}元/${name}`
  })

/** In the units in which they were sold. */
function soldQty({ goods, ...line }: BillLine) {
  const parts = UNITS.map((unit) => [line[`${unit}UnitQty`], goods[`${unit}UnitName`]] as const)
  return parts.map(([qty, name]) => (qty ? `${qty}${name}` : '')).join('')
}

const inSmallest = (goods: Goods, qty: number) => `${qty}${goods.invUnitName || goods.salUnitName}`

function printedLine(line: BillLine) {
  const { goods, isLargess, totalAmt, causeDesc, remark, productionDate, flavorDesc } = line
  const { itemName, itemSpec, salBarCode, midBarCode, invBarCode } = goods
  const prices = unitPrices(line)
  const [salPriceFormat, midPriceFormat, invPriceFormat] = prices
  return {
    itemName: flavorDesc ? `${itemName}${flavorDesc}` : itemName,
    itemSpec,
    ...{ salBarCode, midBarCode, invBarCode },
    priceTypeDesc: (isLargess !== 'Z' && SALE_TYPES[isLargess]) || '',
    causeDesc: causeDesc ?? '',
    salOrderMeetName:
      MEETS.find((meet) => meet.salOrderMeetID === line.salOrderMeetID)?.salOrderMeetName ?? '',
    billQtyFormat: soldQty(line),
    invQtyFormat: inSmallest(goods, smallestUnits(line)),
    onhandQtyFormat: qtyText(goods, line.bookQty ?? 0),
    priceFormat: UNITS.flatMap((unit, at) => (line[`${unit}UnitQty`] ? [prices[at]] : [])).join(' '),
    ...{ salPriceFormat, midPriceFormat, invPriceFormat },
    totalAmt: amountText(totalAmt),
    productionDate: productionDate ?? '',
    remark: remark ?? '',
  }
}

/** "12箱3瓶" over different goods. */
export function qtySum(lines: readonly BillLine[]) {
  const sums = new Map<string, number>()
  for (const { goods, ...line } of lines)
    for (const unit of UNITS) {
      const qty = line[`${unit}UnitQty`]
      const name = goods[`${unit}UnitName`]
      if (qty) sums.set(name, sum([sums.get(name) ?? 0, qty], Number))
    }
  return [...sums].map(([name, qty]) => `${qty}${name}`).join('')
}

export const printedLines = (lines: readonly BillLine[]) =>
  lines.map((line, at) => ({
    lineNum: at + 1,
    ...printedLine(line),
    // The sums of the bill stand in its first line.
    ...(at === 0 && { billQtySumFormat: qtySum(lines) }),
  }))

export const copyText = (bill: Bill) => `第${copiesOf(bill) + 1}次打印`

export function printedHead(company: Company, bill: Bill) {
  const { billTypeName, billStatusStr, customerName, salesmanName, ...head } = headOf(company, bill)
  const { warehouseName, outWarehouseName, inWarehouseName } = head
  const accounts = new Set(bill.postings.flatMap(({ field, id }) => (field === 'payAmt' ? [id] : [])))
  const accountName = ACCOUNTS.filter(({ value }) => accounts.has(value))
    .map(({ text }) => text)
    .join('、')
  return {
    billNo: bill.billNo,
    billStatus: billStatusStr,
    title: billTypeName,
    appPrintCount: copyText(bill),
    customerName,
    salesmanName,
    salesmanPhone: phoneOf(company, bill.userID),
    boss: company.staff[0]!.userName,
    bossPhone: company.staff[0]!.phone,
    billDate: `${bill.date} ${bill.time}`,
    billRemark: bill.remark,
    billQtyFormat: qtySum(bill.lines),
    ...{ warehouseName, outWarehouseName, inWarehouseName },
    payType: bill.paymentType ?? '',
    ...{ accountName, payMethod: accountName },
    ...amountsOf([bill]),
  }
}

export const phoneOf = ({ staff }: Company, userID: string) =>
  staff.find(({ id }) => id === userID)?.phone ?? ''

/** All amounts without a sign: their labels tell which way they go. */
export function amountsOf(bills: readonly Bill[]) {
  const total = (amountIn: (bill: Bill) => number) => amountText(Math.abs(sum(bills, amountIn)))
  return {
    totalAmt: total(dueFor),
    discountAmt: total((bill) => sign(bill) * bill.discountAmt),
    payAmt: total(({ payAmt }) => payAmt),
    arrearAmt: total(({ arrearAmt }) => arrearAmt),
    prePayAmt: total(({ prePayAmt }) => prePayAmt),
    returnOffsetAmt: amountText(0),
    offsetSalAmt: amountText(0),
    prizeAmt: amountText(0),
  }
}
const sign = ({ billType }: Pick<Bill, 'billType'>) => (billType === 'XST' ? -1 : 1)

/** What is paid for some lines of a bill; below 0 the customer gets it. Exchanged and owed goods carry no money. */
export function dueFor({ billType, lines }: Pick<Bill, 'billType' | 'lines'>) {
  if (billType === 'CHD' || billType === 'HHD') return 0
  const ways = { XS: 1, XT: -1, XH: 0 }
  return sign({ billType }) * sum(lines, ({ part = 'XS', totalAmt }) => ways[part] * totalAmt)
}

/** Money from a customer, then the bills that it paid for. */
export const printedCollection = (company: Company, bill: Bill) => [
  { ...printedHead(company, bill), totalAmt: amountText(bill.totalAmt) },
  ...bill.clearings.map(({ bill: paid, amount }) => {
    const { billTypeName, customerName } = headOf(company, paid)
    return { billNo: paid.billNo, billTypeName, customerName, totalAmt: amountText(amount) }
  }),
]

/** A fee has no goods, or those that it is paid with. */
export const printedFee = (company: Company, bill: Bill) => ({
  ...printedHead(company, bill),
  feeName: bill.feeName ?? '',
  totalAmt: amountText(bill.totalAmt),
})
