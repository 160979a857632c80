import dayjs from 'dayjs'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal, type UserCall } from '../route.ts'
import { BILL_KINDS, isUndone, kindOf, standing } from './billKinds.ts'
import { houseOf, nameOf } from './billTexts.ts'
import type { Bill, BillType, Visit } from './book.ts'
import { salesIn } from './figures.ts'
import { postedMaterials } from './materialBills.ts'
import type { MaterialLine } from './materials.ts'
import { money, sum } from './money.ts'
import { postedLines } from './postedLines.ts'
import {
  amountsOf,
  amountText,
  copyText,
  dueFor,
  isGratis,
  phoneOf,
  printedHead,
  printedLines,
  qtySum,
  sumsOf,
  waysOf,
} from './printing.ts'

/*
 * Receipts that hold several bills. Each bill is a row with its goods in a list of their own.
 */

type Part = Pick<Bill, 'billType' | 'lines'>

/** The sums of several bills; what is still to be settled among them has a line of its own. */
function sumsOfAll(bills: readonly Bill[]) {
  const { due, discount, paid, owed, advanced } = sumsOf(bills)
  const open = money(due - discount - paid - owed + advanced)
  return {
    ...amountsOf(bills),
    ...waysOf(bills),
    openAmt: open > 0 ? amountText(open) : '',
    openRefundAmt: open < 0 ? amountText(-open) : '',
  }
}

/** Where the sum below them is 0, the goods have no prices either. */
const NO_MONEY = { priceFormat: '', totalAmt: '' }

const section = ({ billType, lines }: Part) => ({
  title: BILL_KINDS[billType].name,
  printBillType: billType,
  billQtyFormat: qtySum(lines),
  totalAmt: amountText(Math.abs(dueFor({ billType, lines }))),
  printItemDetailModels: printedLines(lines).map((line) => ({
    ...line,
    ...(isGratis({ billType }) && NO_MONEY),
  })),
})

/** A bill within a bill: its goods or its display materials. */
function sectionOf(company: Company, bill: Bill) {
  const materials = company.materials.facts.get(bill.billNo)
  if (!materials) return section(bill)
  return printedMaterials(company, { ...materials, isRecycled: bill.billType === 'WLHS' })
}

/** The parts of a composite bill, and the display materials that were written with it. */
const partsOf = ({ materials }: Company, bill: Bill) => [
  ...standing(bill.bills ?? []),
  ...materials.writtenWith(bill),
]

/** A composite bill: its head, then its parts. */
export function printedComposite(company: Company, bill: Bill) {
  const parts = partsOf(company, bill)
  return [
    { ...printedHead(company, bill), ...sumsOfAll(parts) },
    ...parts.map((part) => sectionOf(company, part)),
  ]
}

/** The same as a receipt for each part. */
export const printedApart = (company: Company, bill: Bill) =>
  partsOf(company, bill).map((part) => ({ ...printedHead(company, part), ...sectionOf(company, part) }))

const sumOf = (bills: readonly Bill[], type: BillType) =>
  amountsOf(bills.filter(({ billType }) => billType === type)).totalAmt
const qtyOf = (bills: readonly Bill[], type: BillType) =>
  qtySum(bills.flatMap(({ billType, lines }) => (billType === type ? lines : []))) || '0'

const qtySums = (bills: readonly Bill[]) => ({
  returnMeetQtyFormat: qtyOf(bills, 'HHD'),
  exchangeQtyFormat: qtyOf(bills, 'CHD'),
})
/** Here debts, advances and money are told as they have changed. */
function tripSums(bills: readonly Bill[]) {
  const { paid, owed, advanced } = sumsOf(bills)
  return {
    ...sumsOfAll(bills),
    ...{ payAmt: amountText(paid), arrearAmt: amountText(owed), prePayAmt: amountText(advanced) },
    ...qtySums(bills),
    saleTotalAmt: sumOf(bills, 'XSD'),
    returnTotalAmt: sumOf(bills, 'XST'),
  }
}

/** The bills of a vehicle at one customer's. */
export function printedRun(company: Company, run: Bill) {
  const bills = standing(run.bills ?? [])
  return [
    { ...printedHead(company, run), ...tripSums(bills), warehouseName: houseNameOf(company, bills) },
    ...bills.map((bill) => ({ appPrintCount: copyText(bill), ...section(bill) })),
  ]
}

const houseNameOf = (company: Company, [first]: readonly Bill[]) =>
  houseOf(company, first?.outWarehouseID ?? first?.inWarehouseID)?.warehouseName ?? ''

function visitHead(company: Company, { date, beginTime, endTime, customerID, userID }: Visit) {
  const stay = (endTime ? dayjs(`${date} ${endTime}`) : now()).diff(`${date} ${beginTime}`, 'minute')
  return {
    customerName: company.customerWith(customerID).customerName,
    salesmanName: nameOf(company, userID),
    salesmanPhone: phoneOf(company, userID),
    inDateTime: `${date} ${beginTime}`,
    outDateTime: endTime && `${date} ${endTime}`,
    stayDateTime: `${stay}分钟`,
  }
}

/** All bills of a visit that has ended or still goes on. */
export function printedVisit({ company, body }: UserCall) {
  const visit = company.openVisits.withNumber(body.billNo)
  if (!visit) throw new Refusal('没有找到该拜访')
  const { billNo, date } = visit
  const bills = company.book
    .between(date, date)
    .filter((bill) => bill.visitNo === billNo && !isUndone(bill))
    .filter((bill) => bill.lines.length || company.materials.facts.has(bill.billNo))
  // Orders are paid when they are brought.
  const orders = bills.filter((bill) => !kindOf(bill).booked)
  const ordered = Math.abs(sumsOf(orders.filter((order) => !kindOf(order).isFree)).due)
  return [
    {
      ...visitHead(company, visit),
      ...{ billNo, title: '拜访单据', billDate: date },
      warehouseName: houseNameOf(company, bills),
      ...tripSums(bills.filter((bill) => !orders.includes(bill))),
      orderedAmt: ordered ? amountText(ordered) : '',
    },
    ...bills.map((bill) => sectionOf(company, bill)),
  ]
}

/** A visit in a report, with what its bills come to. */
export function visitRecord(company: Company, visit: Visit, bills: readonly Bill[]) {
  const fees = bills.filter(({ billType }) => billType === 'FYD')
  const [feeCashAmt, needHandPay] = [-sum(fees, ({ payAmt }) => payAmt), sum(bills, ({ payAmt }) => payAmt)]
  const { arrearAmt, prePayAmt } = company.book.balanceOf(visit.customerID)
  return {
    ...visitHead(company, visit),
    ...qtySums(bills),
    title: '拜访记录',
    salTotalAmt: sumOf(bills, 'XSD'),
    salReturnTotalAmt: sumOf(bills, 'XST'),
    meetTotalAmt: sumOf(bills, 'DHD'),
    feeCashAmt: amountText(feeCashAmt),
    needHandPay: amountText(needHandPay),
    payTotalAmt: amountText(needHandPay + feeCashAmt),
    ...{ arrearAmt: amountText(arrearAmt), prePayAmt: amountText(prePayAmt) },
    offsetDistance: `${visit.distance}米`,
    isdeal: salesIn(bills).length ? '是' : '否',
  }
}

const CART_PARTS = [
  ['XSD', 'saleItemList'],
  ['XST', 'returnItemList'],
  ['CHD', 'exchangeItemList'],
  ['HHD', 'orderMeetBackItemList'],
] as const
type CartParts = readonly (readonly [billType: BillType, list: string])[]

/** What is to be taken off a vehicle for the customer, before it is sold. */
export function printedUnloading(call: UserCall) {
  const [head, ...sections] = printedCart(call, [...CART_PARTS.slice(0, 3), ['HHD', 'returnMeetItemList']])
  const { saleTotalAmt, returnTotalAmt } = call.body
  const qtyOf = (billType: BillType) =>
    sections.flatMap((each) =>
      'printBillType' in each && each.printBillType === billType ? each.billQtyFormat : [],
    )[0] ?? '0'
  return [
    {
      ...head,
      title: '车销卸货清单',
      unRemark: '此单据仅供卸货使用，不作为结算凭证',
      warehouseName: houseOf(call.company, call.body.warehouseID)?.warehouseName ?? '',
      saleTotalAmt: amountText(Number(saleTotalAmt ?? 0)),
      returnTotalAmt: amountText(Number(returnTotalAmt ?? 0)),
      exchangeQtyFormat: qtyOf('CHD'),
      returnMeetQtyFormat: qtyOf('HHD'),
    },
    ...sections,
  ]
}

/** Display materials that go to the shop or come back with the bill. */
interface MovedMaterials {
  lines: readonly MaterialLine[]
  convertType: unknown
  isRecycled: boolean
}
const isForGoods = ({ convertType }: MovedMaterials) => convertType === 'ConvertType_B'

function printedMaterials({ materials }: Company, moved: MovedMaterials) {
  const { lines, isRecycled } = moved
  const hasMoney = !isForGoods(moved)
  return {
    title: isRecycled ? '物料回收' : '物料投放',
    printBillType: isRecycled ? 'WLHS' : 'WLTF',
    billQtyFormat: String(sum(lines, ({ invQty }) => invQty)),
    totalAmt: hasMoney ? amountText(sum(lines, ({ totalAmt }) => totalAmt)) : '',
    printItemDetailModels: lines.map((line, at) => {
      const { materialName, unitName } = materials.with(line.materialID)
      return {
        ...{ lineNum: at + 1, itemName: materialName, itemSpec: unitName, remark: line.remark },
        ...{
          billQtyFormat: `${line.invQty}${unitName}`,
          priceFormat: hasMoney ? `${line.invPrice}元` : '',
        },
        totalAmt: hasMoney ? amountText(line.totalAmt) : line.convertContent,
      }
    }),
  }
}

/** What the shop pays for them; below 0 it gets its deposit back. */
const depositOf = (moved: MovedMaterials) =>
  isForGoods(moved) ? 0 : (moved.isRecycled ? -1 : 1) * sum(moved.lines, ({ totalAmt }) => totalAmt)

/** A bill that lies in a cart: nothing of it is kept. */
export function printedCart({ company, user, body }: UserCall, lists: CartParts = CART_PARTS) {
  const parts = lists
    .map(([billType, list]): Part => ({
      billType,
      lines: postedLines(company, body[list], BILL_KINDS[billType].name),
    }))
    .filter(({ lines }) => lines.length)
  const materialsIn = (list: UserCall['body'][] = [], isRecycled: boolean): MovedMaterials[] =>
    list.map((bill) => ({
      lines: postedMaterials(bill, isRecycled),
      convertType: bill.convertType,
      isRecycled,
    }))
  const materials = [
    ...materialsIn(body.materialPutList, false),
    ...materialsIn(body.materialRecoveryList, true),
  ]
  if (!parts.length && !materials.length) throw new Refusal('请添加商品')
  const total = sum(parts, dueFor) + sum(materials, depositOf)
  return [
    {
      customerName: company.customerWith(body.customerID).customerName,
      salesmanName: user.userName,
      salesmanPhone: user.phone,
      billDate: company.today,
      billRemark: String(body.remark ?? ''),
      ...{ totalName: total < 0 ? '应付金额' : '合计金额', totalAmt: amountText(Math.abs(total)) },
    },
    ...parts.map(section),
    ...materials.map((moved) => printedMaterials(company, moved)),
  ]
}
