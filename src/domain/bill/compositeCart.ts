import { depositsOf } from '../lineMaterials'
import { FOR_MONEY, materialSums, NEW_RECYCLING, type MaterialLine, type RecyclingHead } from '../materials'
import { toFixedRe } from '../rounding'
import type { BillType } from './billType'
import type { BillLine } from './line'
import { amountsOf, linesOf, unitCounts } from './parts'
import { isPlanLine } from './plans'

/** A place in the record for one warehouse: its fields begin with this word. */
export type WarehouseSlot =
  | 'sale'
  | 'return'
  | 'exchange'
  | 'exchangeIn'
  | 'orderMeetBack'
  | 'materialRecovery'
  | 'materialPut'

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
] as const satisfies readonly { slot: WarehouseSlot; billType: BillType; [field: string]: string }[]

export type Part = (typeof PARTS)[number]
type PartList = Part['list']

/** Display materials that come back from the shop, or go to it, beside the goods. Their tabs are the last ones. */
export const MATERIAL_PARTS = [
  {
    text: '物料回收',
    billType: 'WLHS',
    slot: 'materialRecovery',
    list: 'materialRecoveryItemList',
    warehouse: '入货仓库',
  },
  {
    text: '物料投放',
    billType: 'WLTF',
    slot: 'materialPut',
    list: 'materialPutItemList',
    warehouse: '出货仓库',
  },
] as const satisfies readonly { slot: WarehouseSlot; billType: BillType; [field: string]: string }[]
export type MaterialPart = (typeof MATERIAL_PARTS)[number]

type SlotFields = {
  [S in WarehouseSlot as `${S}WarehouseID` | `${S}WarehouseName` | `${S}IsOverOut` | `${S}IsOverInv`]?: string
}

/** The unfinished composite bill as it lies in the storage; its fields are also those of the save. */
export interface CompositeCart
  extends
    SlotFields,
    RecyclingHead,
    Partial<Record<PartList, BillLine[]>>,
    Partial<Record<MaterialPart['list'], MaterialLine[]>> {
  customerID?: string
  customerName?: string
  billType?: string
  /** Of the bill that this one was copied from. */
  remark?: string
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

/** What a new bill begins with: packaging comes back for money. */
export const NEW_CART: CompositeCart = { billType: 'XSD', ...NEW_RECYCLING }

export const isEmptyCart = (cart: CompositeCart) =>
  [...PARTS, ...MATERIAL_PARTS].every((part) => linesOf(cart, part).length === 0)
/** Only some enterprises keep account of display materials. */
export const withoutMaterials = (cart: CompositeCart): CompositeCart => ({
  ...cart,
  materialRecoveryItemList: [],
  materialPutItemList: [],
})

/** Goods beyond the stock matter where they leave a warehouse that must not go below zero. */
export const isStockChecked = (cart: CompositeCart, part: Part) =>
  part.billType !== 'XST' && cart[`${part.slot}IsOverOut`] !== 'Y'

/** What the goods that are sold bring along and what comes back for them, those of promotions included. */
const depositsWithSales = ({ saleItemList = [] }: CompositeCart) =>
  depositsOf([...saleItemList, ...saleItemList.flatMap((line) => (isPlanLine(line) && line.itemList) || [])])

export const hasMaterials = (cart: CompositeCart) =>
  depositsWithSales(cart).hasAny || MATERIAL_PARTS.some((part) => linesOf(cart, part).length)

/** The amounts of the whole bill and what it holds, as they stand in the record. */
export function billAmounts(cart: CompositeCart) {
  const { materialRecoveryItemList = [], materialPutItemList = [] } = cart
  const amounts = amountsOf(cart.saleItemList ?? [], cart.returnItemList ?? [])
  const { placed, refunded } = depositsWithSales(cart)
  const paidBack = materialRecoveryItemList.filter(({ convertType }) => convertType === FOR_MONEY)
  const materialAmtAll = toFixedRe(
    placed +
      materialSums(materialPutItemList, false).totalAmt -
      refunded -
      materialSums(paidBack, true).totalAmt,
  )
  const totalAmtAllSum = toFixedRe(amounts.totalAmtAll + materialAmtAll)
  return { ...unitCounts(cart, PARTS), ...amounts, materialAmtAll, totalAmtAllSum }
}
