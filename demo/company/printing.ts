import type { Company } from '../company.ts'
import { kindOf } from './billKinds.ts'
import { headOf, LINE_TYPES } from './billTexts.ts'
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

/** On the paper of an order, what comes back stands among what is sold. */
const PART_TEXTS = { XS: '', XT: '退货', XH: '换货' }

const inSmallest = (goods: Goods, qty: number) => `${qty}${goods.invUnitName || goods.salUnitName}`

function printedLine(line: BillLine) {
  const { goods, isLargess, totalAmt, causeDesc, remark, productionDate, flavorDesc, part = 'XS' } = line
  const { itemName, itemSpec, salBarCode, midBarCode, invBarCode } = goods
  const prices = unitPrices(line)
  const [salPriceFormat, midPriceFormat, invPriceFormat] = prices
  return {
    itemName: flavorDesc ? `${itemName}${flavorDesc}` : itemName,
    itemSpec,
    ...{ salBarCode, midBarCode, invBarCode },
    priceTypeDesc: [PART_TEXTS[part], isLargess !== 'Z' && LINE_TYPES[isLargess]].filter(Boolean).join(' '),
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
    // Alone a bill also tells what its goods are worth when nobody pays for them.
    ...(bill.lines.length && { totalAmt: amountText(Math.abs(worthOf(bill))) }),
    ...offsetOf(company, bill),
    ...waysOf([bill]),
  }
}

export const phoneOf = ({ staff }: Company, userID: string) =>
  staff.find(({ id }) => id === userID)?.phone ?? ''

/** What some bills come to and how they were settled. Below 0 the customer gets it, owes less or has used it. */
export function sumsOf(bills: readonly Bill[]) {
  return {
    due: sum(bills, dueOf),
    discount: sum(bills, (bill) => sign(bill) * bill.discountAmt),
    paid: sum(bills, ({ payAmt }) => payAmt),
    owed: sum(bills, ({ arrearAmt }) => arrearAmt),
    advanced: sum(bills, ({ prePayAmt }) => prePayAmt),
  }
}

/** All amounts without a sign: their labels tell which way they go. */
export function amountsOf(bills: readonly Bill[]) {
  const { due, discount, paid, owed, advanced } = sumsOf(bills)
  const unsigned = (amount: number) => amountText(Math.abs(amount))
  return {
    ...{ totalAmt: unsigned(due), discountAmt: unsigned(discount) },
    ...{ payAmt: unsigned(paid), arrearAmt: unsigned(owed), prePayAmt: unsigned(advanced) },
    prizeAmt: amountText(sum(bills, ({ prizeAmt = 0 }) => prizeAmt)),
  }
}

/** The same for papers that have a line for each way, and none where nothing went that way. Together they add up. */
export function waysOf(bills: readonly Bill[]) {
  const { due, discount, paid, owed, advanced } = sumsOf(bills)
  const shown = (amount: number) => (amount > 0 ? amountText(amount) : '')
  return {
    totalName: due < 0 ? '应付金额' : '合计金额',
    reducedAmt: shown(Math.abs(discount)),
    ...{ receivedAmt: shown(paid), handedOutAmt: shown(-paid) },
    ...{ newArrearAmt: shown(owed), clearedArrearAmt: shown(-owed) },
    ...{ newAdvanceAmt: shown(advanced), usedAdvanceAmt: shown(-advanced) },
    usedPrizeAmt: shown(sum(bills, ({ prizeAmt = 0 }) => prizeAmt)),
  }
}

/** A sale and a return that were settled as one: each has paid for a part of the other. */
function offsetOf({ book }: Company, { coverNo, billType }: Bill) {
  const { bills = [], openBillNo } = book.billWith(coverNo) ?? {}
  const [sale, back] = (['XSD', 'XST'] as const).map((type) => bills.find((each) => each.billType === type))
  const isOne = !!sale && !!back && !openBillNo && !(sale.postings.length && back.postings.length)
  const offset = isOne ? Math.min(dueFor(sale), -dueFor(back)) : 0
  const [returnOffset, saleOffset] = (['XSD', 'XST'] as const).map((type) => (billType === type ? offset : 0))
  return {
    returnOffsetAmt: amountText(returnOffset!),
    offsetSalAmt: amountText(saleOffset!),
    offsetAmt: returnOffset || saleOffset ? amountText(offset) : '',
  }
}

const sign = ({ billType }: Pick<Bill, 'billType'>) => (billType === 'XST' ? -1 : 1)

const WAYS = { XS: 1, XT: -1, XH: 0 }
/** What some lines of a bill are worth; below 0 the customer gives them back. */
const worthOf = ({ billType, lines }: Pick<Bill, 'billType' | 'lines'>) =>
  sign({ billType }) * sum(lines, ({ part = 'XS', totalAmt }) => WAYS[part] * totalAmt)

/** Whether goods change hands for nothing. Orders tell what they are worth. */
export function isGratis({ billType }: Pick<Bill, 'billType'>) {
  const { isFree, booked } = kindOf({ billType })
  return !!isFree && !!booked
}

/** What is paid for them; below 0 the customer gets it. */
export const dueFor = (bill: Pick<Bill, 'billType' | 'lines'>) => (isGratis(bill) ? 0 : worthOf(bill))

/** What is paid for a bill; for display materials that is their deposit. */
function dueOf(bill: Bill) {
  if (bill.billType === 'WLTF') return bill.totalAmt
  return bill.billType === 'WLHS' ? -bill.totalAmt : dueFor(bill)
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
