import type { BillLine } from './line'
import { amountsOf, linesOf } from './parts'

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

export const isEmptyCart = (cart: CompositeCart) => PARTS.every((part) => linesOf(cart, part).length === 0)
/** Goods lent to a customer for display; only some enterprises keep account of them. */
export const withoutMaterials = (cart: CompositeCart): CompositeCart => ({
  ...cart,
  materialRecoveryItemList: [],
  materialPutItemList: [],
})

/** Goods beyond the stock matter where they leave a warehouse that must not go below zero. */
export const isStockChecked = (cart: CompositeCart, part: Part) =>
  part.billType !== 'XST' && cart[`${part.slot}IsOverOut`] !== 'Y'

/** The amounts of the whole bill, as the record holds them. */
export function billAmounts(cart: CompositeCart) {
  const amounts = amountsOf(cart.saleItemList ?? [], cart.returnItemList ?? [])
  // Display materials add theirs here.
  return { ...amounts, materialAmtAll: 0, totalAmtAllSum: amounts.totalAmtAll }
}
