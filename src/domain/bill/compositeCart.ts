import { toFixedRe } from '@/domain/rounding'
import { numbered, type BillLine } from './line'
import { markShortages } from './shortage'
import { num, UNITS, type Figure } from './units'

/** A place in the record for one warehouse: its fields begin with this word. */
export type WarehouseSlot = 'sale' | 'return' | 'exchange' | 'exchangeIn' | 'orderMeetBack'

/** The parts of a composite bill, in the order of their tabs. */
export const PARTS = [
  { text: '销售', billType: 'XSD', slot: 'sale', list: 'saleItemList', warehouse: '出货仓库' },
  { text: '退货', billType: 'XST', slot: 'return', list: 'returnItemList', warehouse: '入货仓库' },
  { text: '换货', billType: 'CHD', slot: 'exchange', list: 'exchangeItemList', warehouse: '出货仓库' },
  {
    text: '还货',
    billType: 'HHD',
    slot: 'orderMeetBack',
    list: 'orderMeetBackItemList',
    warehouse: '出货仓库',
  },
] as const satisfies readonly { slot: WarehouseSlot; [field: string]: string }[]

export type Part = (typeof PARTS)[number]
type PartList = Part['list']

type SlotFields = {
  [S in WarehouseSlot as `${S}WarehouseID` | `${S}WarehouseName` | `${S}IsOverOut` | `${S}IsOverInv`]?: string
}

/** The unfinished composite bill as it lies in the storage; its fields are also those of the save. */
export interface CompositeCart extends SlotFields, Partial<Record<PartList, BillLine[]>> {
  customerID?: string
  customerName?: string
  billType?: string
  /** The open visit's bill number. */
  vehicleNo?: string
  saleTotalAmt?: number
  returnTotalAmt?: number
  totalAmtAll?: number
  totalAmt?: number
  materialAmtAll?: number
  totalAmtAllSum?: number
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
  [field: string]: unknown
}

export const linesOf = (cart: CompositeCart, part: Part) => cart[part.list] ?? []
export const isEmptyCart = (cart: CompositeCart) => PARTS.every((part) => linesOf(cart, part).length === 0)
/** Goods lent to a customer for display; only some enterprises keep account of them. */
export const withoutMaterials = (cart: CompositeCart): CompositeCart => ({
  ...cart,
  materialRecoveryItemList: [],
  materialPutItemList: [],
})
export const emptied = (cart: CompositeCart): CompositeCart => ({
  ...withoutMaterials(cart),
  ...Object.fromEntries(PARTS.map((part) => [part.list, []])),
})

/** Goods beyond the stock matter where they leave a warehouse that must not go below zero. */
export const isStockChecked = (cart: CompositeCart, part: Part) =>
  part.billType !== 'XST' && cart[`${part.slot}IsOverOut`] !== 'Y'

/** The part's lines, numbered, and marked where the stock is short. */
export function countedLines(cart: CompositeCart, part: Part): BillLine[] {
  const isChecked = isStockChecked(cart, part)
  return numbered(markShortages(linesOf(cart, part), (line) => isChecked && !line.planID))
}

export type UnitSums = Record<'sal' | 'mid' | 'inv', number>

export interface PartTotal {
  amount: number
  sums: UnitSums
}

/** A promotion-set line counts its price for each set and the goods of its members. */
export function totalOf(lines: readonly BillLine[]): PartTotal {
  let amount = 0
  const sums: UnitSums = { sal: 0, mid: 0, inv: 0 }
  for (const line of lines) {
    const members = line.planID ? ((line.itemList as BillLine[] | undefined) ?? []) : [line]
    amount += num(line.totalAmt) * (line.planID ? num(line.qty as Figure) : 1)
    for (const member of members) for (const unit of UNITS) sums[unit.sum] += num(member[unit.qty])
  }
  for (const unit of UNITS) sums[unit.sum] = toFixedRe(sums[unit.sum])
  return { amount: toFixedRe(amount), sums }
}

/** The amounts of the whole bill, as the record holds them. */
export function billAmounts(cart: CompositeCart) {
  const saleTotalAmt = totalOf(cart.saleItemList ?? []).amount
  const returnTotalAmt = totalOf(cart.returnItemList ?? []).amount
  const totalAmtAll = toFixedRe(saleTotalAmt - returnTotalAmt)
  return {
    saleTotalAmt,
    returnTotalAmt,
    totalAmtAll,
    totalAmt: Math.abs(totalAmtAll),
    // Display materials add theirs here.
    materialAmtAll: 0,
    totalAmtAllSum: totalAmtAll,
  }
}

/** "2大1中3小" */
export const sumsText = ({ sal, mid, inv }: UnitSums) =>
  [sal && `${sal}大`, mid && `${mid}中`, inv && `${inv}小`].filter(Boolean).join('')
