import type { BillRow } from '@/api/billQuery'
import { typeHas } from '@/domain/bill/billType'
import { num } from '@/domain/bill/units'

const isOneOf = ({ billType }: BillRow, ...parts: string[]) => parts.some((part) => typeHas(billType, part))

export const isTransfer = ({ billType }: Pick<BillRow, 'billType'>) => billType === 'DBD'
export const isComposite = ({ billType }: BillRow) => billType === 'ZHD'
/** Posters, shelves and the like, which a shop has on loan. */
export const isMaterial = (bill: BillRow) => isOneOf(bill, 'WLTF', 'WLHS')

type Named = Pick<
  BillRow,
  'billType' | 'customerName' | 'feeBillTypeName' | 'warehouseName' | 'outWarehouseName' | 'inWarehouseName'
>

/** Who or what a bill is about, in lists and on its own page. */
export const nameOf = (bill: Named) =>
  isTransfer(bill)
    ? `${bill.outWarehouseName ?? ''}>>${bill.inWarehouseName ?? ''}`
    : bill.customerName || bill.feeBillTypeName || bill.warehouseName

/** The kind of a bill, where its tab doesn't tell it already. */
export const kindsOf = (bill: BillRow) =>
  [
    !isOneOf(bill, 'FYD', 'PKD', 'DHD') && bill.billTypeName,
    bill.customerName && bill.feeBillTypeName,
  ].filter(Boolean)

type Line = readonly [left?: string, right?: string]

/** When a bill was written, for which day, and by whom. */
export function dateLines(bill: BillRow): Line[] {
  const { billDate = '', entryDateTime, createTime, salesmanName, billStartEndDate } = bill
  const written = `制单时间：${entryDateTime || createTime || ''}`
  const day = `单据日期：${billDate}`
  if (isComposite(bill)) return [[billDate, `经手人：${salesmanName ?? ''}`]]
  if (isTransfer(bill)) return [[written, day]]
  if (isMaterial(bill)) {
    const way = isOneOf(bill, 'WLTF') ? '投放' : '回收'
    return [[written, `${way}数量:${bill.cashNun ?? ''}`], [day]]
  }
  if (isOneOf(bill, 'FYD', 'FHD'))
    return [[day, salesmanName], ...(billStartEndDate ? [[`日期范围：${billStartEndDate}`] as const] : [])]
  return [[written, salesmanName], [day]]
}

export const isPaidOnline = ({ thirdPayStatus, zgfPayAmt }: BillRow) =>
  thirdPayStatus === 'Y' && num(zgfPayAmt) === 0

/** How a sale or a return was paid. */
export function paidText(bill: BillRow) {
  if (!isOneOf(bill, 'XSD', 'XST', 'DHD')) return ''
  const { arrearAmt, arrearBalance } = bill
  const part = (label: string, amount: BillRow['payAmt'], more = '') =>
    num(amount) ? `${label}${amount}元${more}` : ''
  const open = num(arrearBalance ?? arrearAmt)
  const rest = open === 0 ? '(已清欠)' : open === num(arrearAmt) ? '' : `(未结${arrearBalance}元)`
  return [
    part(bill.billType === 'XST' ? '实付' : '实收', bill.payAmt),
    part('欠款', arrearAmt, rest),
    part('预收', bill.prePayAmt),
    part('折扣', bill.discountAmt),
  ]
    .filter(Boolean)
    .join(' ')
}

const SALE_KINDS: Record<string, string | undefined> = {
  A: '销',
  B: '退',
  C: '换',
  S: '升价',
  J: '降价',
  L: '赠',
  F: '兑付',
}
export const saleKinds = ({ isLargessList }: BillRow) =>
  (isLargessList ?? []).flatMap((kind) => SALE_KINDS[kind] ?? [])

/** What became of a visit-sale order, with the status whose basic colour it has. */
export function orderState({ billType, ...bill }: BillRow) {
  const { billOrderStatus = '', billOrderStatusStr, signOrderStatus = '', signOrderStatusStr } = bill
  if (billOrderStatus !== 'E')
    return { status: billOrderStatus && billOrderStatus <= 'D' ? 'A' : 'D', text: billOrderStatusStr }
  if (billType !== 'FX' && billType !== 'DH') return { status: 'B', text: '已签收' }
  return { status: 'AB'.includes(signOrderStatus) ? 'B' : 'D', text: signOrderStatusStr }
}

export function signedText({ signTotalAmt, arrearAmt }: BillRow) {
  const has = (value: unknown) => value !== undefined && value !== null && value !== ''
  if (!has(signTotalAmt)) return ''
  return `签收金额：￥${signTotalAmt}${has(arrearAmt) ? `(欠款：${arrearAmt})` : ''}`
}
