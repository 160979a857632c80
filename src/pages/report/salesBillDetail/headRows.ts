import type { SavedBill } from '@/api/bills'
import { typeHas } from '@/domain/bill/billType'
import { viewOf } from './savedView'

type Row = readonly [left: string | false | undefined, right?: string | false]

const isFee = ({ billType = '' }: SavedBill) => typeHas(billType, 'FYD') || typeHas(billType, 'FHD')
const labelled = (label: string, text?: unknown) => !!text && `${label}：${text}`

/** Fees that no customer gets. */
const OWN_FEES = ['D', 'E', 'F', 'G']

export function numberRow(bill: SavedBill): Row {
  const { billNo, feeBillTypeName, customerName, billDate } = bill
  return isFee(bill)
    ? [feeBillTypeName && customerName ? `${billNo}(${feeBillTypeName})` : billNo]
    : [billNo, labelled('单据日期', billDate)]
}

/**
 * What stands under number and salesman; rows without a text are left out. `billType` as the page was opened with: a
 * bill of the online shop has none.
 */
export function furtherRows(bill: SavedBill, billType: string, period?: unknown): Row[] {
  const { warehouse } = viewOf(billType)
  const isSale = warehouse !== '仓库'
  const rows: Row[] = [
    [labelled('备注', bill.remark)],
    isFee(bill) ? [labelled('单据日期', bill.billDate), labelled('日期范围', period)] : [false],
    [`制单人：${bill.entryUserName ?? ''}`, `制单时间：${bill.entryDateTime ?? ''}`],
    bill.recordedUserName
      ? [`审核人：${bill.recordedUserName}`, `审核时间：${bill.recordedDateTime ?? ''}`]
      : [false],
    warehouse
      ? [`${warehouse}：${bill.warehouseName ?? ''}`, isSale && labelled('配送员', bill.deliverUserName)]
      : [false],
    [billType === 'FYD' && !OWN_FEES.includes(bill.payType ?? '') && `客户名称：${bill.customerName ?? ''}`],
  ]
  return rows.filter(([left, right]) => left || right)
}
