import dayjs from 'dayjs'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal, type UserCall } from '../route.ts'
import { BILL_KINDS, isUndone } from './billKinds.ts'
import { houseOf, nameOf } from './billTexts.ts'
import type { Bill, BillType, Visit } from './book.ts'
import { salesIn } from './figures.ts'
import { postedMaterials } from './materialBills.ts'
import type { MaterialLine } from './materials.ts'
import { sum } from './money.ts'
import { postedLines } from './postedLines.ts'
import {
  amountsOf,
  amountText,
  copyText,
  dueFor,
  phoneOf,
  printedHead,
  printedLines,
  qtySum,
} from './printing.ts'

/*
 * Receipts that hold several bills. Each bill is a row with its goods in a list of their own.
 */

type Part = Pick<Bill, 'billType' | 'lines'>

const section = ({ billType, lines }: Part) => ({
  title: BILL_KINDS[billType].name,
  printBillType: billType,
  billQtyFormat: qtySum(lines),
  totalAmt: amountText(Math.abs(dueFor({ billType, lines }))),
  printItemDetailModels: printedLines(lines),
})

/** A composite bill: its head, then its parts, and the display materials that were written with it. */
export function printedComposite(company: Company, bill: Bill) {
  const parts = bill.bills ?? []
  return [
    { ...printedHead(company, bill), ...amountsOf(parts) },
    ...parts.map(section),
    ...company.materials
      .writtenWith(bill)
      .map(({ billType, facts }) =>
        printedMaterials(company, facts.lines, facts.convertType, billType === 'WLHS'),
      ),
  ]
}

/** The same as a receipt for each part. */
export const printedApart = (company: Company, { bills = [] }: Bill) =>
  bills.map((bill) => ({ ...printedHead(company, bill), ...section(bill) }))

const sumOf = (bills: readonly Bill[], type: BillType) =>
  amountsOf(bills.filter(({ billType }) => billType === type)).totalAmt
const qtyOf = (bills: readonly Bill[], type: BillType) =>
  qtySum(bills.flatMap(({ billType, lines }) => (billType === type ? lines : []))) || '0'

const qtySums = (bills: readonly Bill[]) => ({
  returnMeetQtyFormat: qtyOf(bills, 'HHD'),
  exchangeQtyFormat: qtyOf(bills, 'CHD'),
})
const tripSums = (bills: readonly Bill[]) => ({
  ...amountsOf(bills),
  ...qtySums(bills),
  saleTotalAmt: sumOf(bills, 'XSD'),
  returnTotalAmt: sumOf(bills, 'XST'),
})

/** The bills of a vehicle at one customer's. */
export function printedRun(company: Company, run: Bill) {
  const bills = run.bills ?? []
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
    .filter((bill) => bill.visitNo === billNo && bill.lines.length && !isUndone(bill))
  return [
    {
      ...visitHead(company, visit),
      ...{ billNo, title: '拜访单据', billDate: date },
      warehouseName: houseNameOf(company, bills),
      // Nobody pays for the goods that a fee was paid with.
      ...tripSums(bills.filter(({ billType }) => billType !== 'FYD')),
    },
    ...bills.map(section),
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
function printedMaterials(
  { materials }: Company,
  lines: readonly MaterialLine[],
  convertType: unknown,
  isRecycled: boolean,
) {
  const isForGoods = convertType === 'ConvertType_B'
  return {
    title: isRecycled ? '物料回收' : '物料投放',
    printBillType: isRecycled ? 'WLHS' : 'WLTF',
    billQtyFormat: String(sum(lines, ({ invQty }) => invQty)),
    totalAmt: isForGoods ? '' : amountText(sum(lines, ({ totalAmt }) => totalAmt)),
    printItemDetailModels: lines.map((line, at) => {
      const { materialName, unitName } = materials.with(line.materialID)
      return {
        ...{ lineNum: at + 1, itemName: materialName, itemSpec: unitName, remark: line.remark },
        ...{
          billQtyFormat: `${line.invQty}${unitName}`,
          priceFormat: isForGoods ? '' : `${line.invPrice}元`,
        },
        totalAmt: isForGoods ? line.convertContent : amountText(line.totalAmt),
      }
    }),
  }
}

/** A bill that lies in a cart: nothing of it is kept. */
export function printedCart({ company, user, body }: UserCall, lists: CartParts = CART_PARTS) {
  const parts = lists
    .map(([billType, list]): Part => ({
      billType,
      lines: postedLines(company, body[list], BILL_KINDS[billType].name),
    }))
    .filter(({ lines }) => lines.length)
  const materials = [
    ...(body.materialPutList ?? []).map((bill: UserCall['body']) =>
      printedMaterials(company, postedMaterials(bill, false), bill.convertType, false),
    ),
    ...(body.materialRecoveryList ?? []).map((bill: UserCall['body']) =>
      printedMaterials(company, postedMaterials(bill, true), bill.convertType, true),
    ),
  ]
  if (!parts.length && !materials.length) throw new Refusal('请添加商品')
  const total = sum(parts, dueFor) + Number(body.materialAmtAll ?? 0)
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
    ...materials,
  ]
}
