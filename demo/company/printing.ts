import type { Company } from '../company.ts'
import { Refusal, type UserCall } from '../route.ts'
import { BILL_KINDS, statusText } from './billKinds.ts'
import { ACCOUNTS, smallestUnits, type Bill, type BillLine } from './book.ts'
import { qtyText, type Goods } from './goods.ts'
import { sum } from './money.ts'
import { MEETS } from './orderMeets.ts'
import { postedLines } from './postedLines.ts'

/*
 * What the server hands over for a receipt. Amounts, quantities and prices are texts, ready to be printed.
 */

const copies = new WeakMap<Bill, number>()
const copiesOf = (bill: Bill) => copies.get(bill) ?? (bill.isPrinted ? 1 : 0)

export function countCopy(bill: Bill) {
  copies.set(bill, copiesOf(bill) + 1)
  bill.isPrinted = true
}

const amountText = (amount: number) => amount.toFixed(2)
const PRICE_TYPES: Record<string, string> = { S: '特价', L: '赠品', F: '陈列兑付', D: '兑奖' }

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
    priceTypeDesc: PRICE_TYPES[isLargess] ?? '',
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
function qtySum(lines: readonly BillLine[]) {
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

export function printedHead(company: Company, bill: Bill) {
  const { customerID, supplierID, userID, outWarehouseID, inWarehouseID } = bill
  const house = (id?: string) =>
    company.warehouses.find(({ warehouseID }) => warehouseID === id)?.warehouseName
  const salesman = company.staff.find(({ id }) => id === userID)
  const customer = company.customers.find((each) => each.customerID === customerID)
  const supplier = company.suppliers.find((each) => each.supplierID === supplierID)
  const accounts = new Set(bill.postings.flatMap(({ field, id }) => (field === 'payAmt' ? [id] : [])))
  return {
    billNo: bill.billNo,
    billStatus: statusText(bill),
    title: BILL_KINDS[bill.billType].name,
    appPrintCount: `第${copiesOf(bill) + 1}次打印`,
    customerName: customer?.customerName ?? supplier?.supplierName ?? '',
    salesmanName: salesman?.userName ?? '',
    salesmanPhone: salesman?.phone ?? '',
    boss: company.staff[0]!.userName,
    bossPhone: company.staff[0]!.phone,
    billDate: `${bill.date} ${bill.time}`,
    billRemark: bill.remark,
    billQtyFormat: qtySum(bill.lines),
    warehouseName: house(outWarehouseID) ?? house(inWarehouseID) ?? '',
    outWarehouseName: house(outWarehouseID) ?? '',
    inWarehouseName: house(inWarehouseID) ?? '',
    accountName: ACCOUNTS.filter(({ value }) => accounts.has(value))
      .map(({ text }) => text)
      .join('、'),
    ...amountsOf([bill]),
  }
}

/** All amounts without a sign: their labels tell which way they go. */
function amountsOf(bills: readonly Bill[]) {
  const total = (amountIn: (bill: Bill) => number) => amountText(Math.abs(sum(bills, amountIn)))
  return {
    totalAmt: total((bill) => sign(bill) * sum(bill.lines, (line) => line.totalAmt)),
    discountAmt: total((bill) => sign(bill) * bill.discountAmt),
    payAmt: total(({ payAmt }) => payAmt),
    arrearAmt: total(({ arrearAmt }) => arrearAmt),
    prePayAmt: total(({ prePayAmt }) => prePayAmt),
    returnOffsetAmt: amountText(0),
    offsetSalAmt: amountText(0),
  }
}
const sign = ({ billType }: Pick<Bill, 'billType'>) => (billType === 'XST' ? -1 : 1)

type Part = Pick<Bill, 'billType' | 'lines'>

/** A bill within another one, with its goods. */
const section = ({ billType, lines }: Part) => ({
  title: BILL_KINDS[billType].name,
  printBillType: billType,
  billQtyFormat: qtySum(lines),
  totalAmt: amountText(sum(lines, ({ totalAmt }) => totalAmt)),
  printItemDetailModels: printedLines(lines),
})

/** A composite bill: its head, then its parts. */
export function printedComposite(company: Company, bill: Bill) {
  const parts = bill.bills ?? []
  return [{ ...printedHead(company, bill), ...amountsOf(parts) }, ...parts.map(section)]
}

/** What was written on one visit so far. */
export function printedVisit({ company, user, body }: UserCall) {
  const { today, openVisits } = company
  const bills = company.book
    .between(today, today)
    .filter(({ visitNo, lines }) => visitNo === body.billNo && lines.length)
  const customerID = bills[0]?.customerID ?? openVisits.of(user)?.customerID
  return [
    {
      billNo: body.billNo,
      customerName: customerID ? company.customerWith(customerID).customerName : '',
      salesmanName: user.userName,
      salesmanPhone: user.phone,
      billDate: today,
      ...amountsOf(bills),
    },
    ...bills.map(section),
  ]
}

const CART_PARTS = [
  ['XSD', 'saleItemList'],
  ['XST', 'returnItemList'],
  ['CHD', 'exchangeItemList'],
  ['HHD', 'orderMeetBackItemList'],
] as const

/** A composite bill that lies in a cart: nothing of it is kept. */
export function printedCart({ company, user, body }: UserCall) {
  const parts = CART_PARTS.map(([billType, list]): Part => ({
    billType,
    lines: postedLines(company, body[list], BILL_KINDS[billType].name),
  })).filter(({ lines }) => lines.length)
  if (!parts.length) throw new Refusal('请添加商品')
  const total = sum(parts, (part) => sign(part) * sum(part.lines, (line) => line.totalAmt))
  return [
    {
      customerName: company.customerWith(body.customerID).customerName,
      salesmanName: user.userName,
      salesmanPhone: user.phone,
      billDate: company.today,
      billRemark: String(body.remark ?? ''),
      totalAmt: amountText(Math.abs(total)),
    },
    ...parts.map(section),
  ]
}
