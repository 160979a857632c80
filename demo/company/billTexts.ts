import type { Company } from '../company.ts'
import { kindOf, SALES_ORDERS, statusText } from './billKinds.ts'
import { makerOf } from './billsMatching.ts'
import { openAmt, type Bill, type BillLine } from './book.ts'
import { feeFactsOf } from './fees.ts'
import { money } from './money.ts'
import { MEETS } from './orderMeets.ts'
import { isPaidOnline, openOnline } from './payment.ts'

/** The ways to sell. */
export const SALE_TYPES: Record<string, string> = {
  Z: '正常',
  S: '特价',
  L: '赠品',
  F: '陈列兑付',
  D: '兑奖',
}
/** What a line can say of its goods: suppliers know a way more. */
export const LINE_TYPES: Record<string, string> = { ...SALE_TYPES, T: '搭赠补货' }

const PRICE_RATIOS: Record<string, number> = { S: 0.9, L: 0 }
/** How much of its usual price goods cost when they are sold so. */
export const priceRatioOf = (saleType: string) => PRICE_RATIOS[saleType] ?? 1

export const nameOf = ({ staff }: Company, userID?: string) =>
  staff.find(({ id }) => id === userID)?.userName ?? ''
export const houseOf = ({ warehouses }: Company, id?: string) =>
  warehouses.find(({ warehouseID }) => warehouseID === id)

/** The order meeting that a goods was ordered at. */
export const meetOf = (line?: BillLine) =>
  MEETS.find(({ salOrderMeetID }) => salOrderMeetID === line?.salOrderMeetID)

/** "12大3小": the goods of several kinds, counted by the size of their units. */
export function countText(lines: readonly BillLine[]): string {
  const counted = [0, 0, 0]
  for (const { salUnitQty, midUnitQty, invUnitQty } of lines) {
    counted[0]! += salUnitQty
    counted[1]! += midUnitQty
    counted[2]! += invUnitQty
  }
  return counted.map((qty, at) => (money(qty) ? `${money(qty)}${'大中小'[at]}` : '')).join('') || '0'
}

/** To the client an order that is done has "D" and one that was called off "E". */
const shownStatus = ({ billType, billStatus }: Bill) =>
  (SALES_ORDERS as readonly string[]).includes(billType)
    ? { A: 'A', B: 'B', C: 'D', D: 'E' }[billStatus as 'A']
    : billStatus

/** What an order is brought in; the driver has a vehicle of his own where nobody has said. */
export const vehicleOf = ({ warehouses }: Company, { vehicleID, deliverUserID }: Bill) =>
  warehouses.find((house) =>
    vehicleID ? house.warehouseID === vehicleID : deliverUserID && house.salesmanID === deliverUserID,
  )

/** What a list and the page of a bill both show. */
export function headOf(company: Company, bill: Bill) {
  const { billNo, billType, date, time, userID, customerID, outWarehouseID, inWarehouseID, deliverUserID } =
    bill
  const [out, into] = [houseOf(company, outWarehouseID), houseOf(company, inWarehouseID)]
  // An exchange is named after the place where the goods come back.
  const house = billType === 'CHD' ? into : (out ?? into)
  const vehicle = vehicleOf(company, bill)
  const customerName = company.customers.find((customer) => customer.customerID === customerID)?.customerName
  const supplier = company.suppliers.find(({ supplierID }) => supplierID === bill.supplierID)
  const covered = bill.bills ?? [bill]
  return {
    billNo,
    billType,
    billTypeName: kindOf(bill).name,
    billStatus: shownStatus(bill),
    billStatusStr: statusText(bill),
    billDate: date,
    entryDateTime: `${date} ${time}`,
    entryUserName: nameOf(company, makerOf(bill)),
    customerID: customerID ?? bill.supplierID ?? '',
    customerName: customerName ?? supplier?.supplierName ?? '',
    salesmanID: userID,
    salesmanName: nameOf(company, userID),
    deliverUserName: nameOf(company, deliverUserID),
    vehicleID: vehicle?.warehouseID ?? '',
    vehicleName: vehicle?.driverNumber ?? '',
    warehouseID: house?.warehouseID ?? '',
    warehouseName: house?.warehouseName ?? '',
    outWarehouseID: out?.warehouseID ?? '',
    outWarehouseName: out?.warehouseName ?? '',
    inWarehouseID: into?.warehouseID ?? '',
    inWarehouseName: into?.warehouseName ?? '',
    billQtyFormat: countText(bill.lines),
    feeBillTypeName: bill.feeName ?? '',
    payType: bill.payType ?? '',
    remark: bill.remark,
    isPrintEd: bill.isPrinted ? 'Y' : 'N',
    // What was paid on a sale, or back on a return.
    totalAmt: bill.totalAmt,
    discountAmt: bill.discountAmt,
    payAmt: Math.abs(bill.payAmt),
    arrearAmt: Math.abs(bill.arrearAmt),
    arrearBalance: Math.max(0, openAmt(bill)),
    prePayAmt: Math.abs(bill.prePayAmt),
    ...feeFactsOf(bill, nameOf(company, userID)),
    zgfPayAmt: openOnline(company, covered),
    thirdPayStatus: isPaidOnline(company, covered) ? 'Y' : 'N',
  }
}
