import { listBillParts, rereadGoods, rereadPlans } from '@/api/saleEntry'
import { useCustomerBill, type House } from '@/components/bill/entry/customerBill'
import { SALE_LINES } from '@/components/bill/saleLines'
import {
  billAmounts,
  isStockChecked,
  MATERIAL_PARTS,
  NEW_CART,
  PARTS,
  withoutMaterials,
  type CompositeCart,
  type MaterialPart,
  type Part,
  type WarehouseSlot,
} from '@/domain/bill/compositeCart'
import type { LineKind } from '@/domain/bill/lineKind'
import { linesOf, type BillPart } from '@/domain/bill/parts'
import { toast } from '@/platform/feedback'
import { readPower } from '@/store/session'

/** The menu of a bill that is written during a visit; its customer is the visit's. */
export const VISIT = 83

/** Where the unfinished bill of a menu lies, and the drafts of its customers. */
export const compositeKeys = (menuID: number) =>
  menuID === VISIT
    ? { record: 'inStoreEntry', drafts: 'inStoreBillInfo', parts: PARTS, extras: MATERIAL_PARTS }
    : { record: 'entryInfo', drafts: 'outStoreBillInfo', parts: PARTS, extras: MATERIAL_PARTS }

/**
 * Which parts a menu has. Without an answer it has them all: what is in the cart can be worked on. `isCertain`: it fails
 * then, as nothing may be left to chance.
 */
export async function askParts(menuID: number, isCertain = false) {
  const allowed = await listBillParts(menuID).catch((error: unknown) => {
    if (isCertain) throw error
  })
  return ({ billType }: BillPart) =>
    !allowed?.length || allowed.some((each) => each.businessType === billType && each.isSelected === 'Y')
}

/** What the menu has no tab for would be saved unseen. */
export const leftOutText = (
  parts: readonly BillPart[],
  result: '相关商品未复制' | '相关商品已移除' | '单据未红冲',
) => `${parts.map(({ text }) => text).join('、')}未开通，${result}`

/** The buttons that send a bill, each with its right: as a draft ("A"), or for good. */
export const SAVE_BUTTONS = [
  { text: '结账并分享', right: '25', status: 'B', isShared: true },
  { text: '结账', right: '23', status: 'B', isShared: false },
  { text: '保存并分享', right: '26', status: 'A', isShared: true },
  { text: '保存', right: '12', status: 'A', isShared: false },
] as const

/** Takes lines that the menu has no tab for out of an unfinished bill, and says so. */
export function leaveOut({ cart, change }: CompositeBill, isAllowed: (part: BillPart) => boolean) {
  const left = [...PARTS, ...MATERIAL_PARTS].filter(
    (part) => linesOf(cart.value, part).length && !isAllowed(part),
  )
  if (!left.length) return
  change(Object.fromEntries(left.map(({ list }) => [list, []])))
  toast(leftOutText(left, '相关商品已移除'))
}

export const slotFields = (slot: WarehouseSlot) =>
  ({
    warehouseID: `${slot}WarehouseID`,
    warehouseName: `${slot}WarehouseName`,
    isOverOut: `${slot}IsOverOut`,
    isOverInv: `${slot}IsOverInv`,
  }) as const

/** What is sold may bring display materials. */
const SOLD: LineKind = { ...SALE_LINES.XSD, hasMaterials: true }
export const managesMaterials = () => readPower().isMaterialManage === 'Y'
export const lineKinds = (): Record<Part['billType'], LineKind> =>
  managesMaterials() ? { ...SALE_LINES, XSD: SOLD } : SALE_LINES

const houseOf = ({ slot, warehouse, billType }: Part | MaterialPart): House => ({
  ...{ label: warehouse, missing: '请选择仓库', billType },
  fields: slotFields(slot),
})
/** The tabs for display materials. */
export const MATERIAL_TABS = MATERIAL_PARTS.map((part) => ({ ...part, noun: '物料', house: houseOf(part) }))
export type MaterialTab = (typeof MATERIAL_TABS)[number]

/** The unfinished composite bill. */
export function useCompositeCart(menuID: number) {
  const kinds = lineKinds()
  return useCustomerBill<CompositeCart, Part>({
    ...compositeKeys(menuID),
    blank: NEW_CART,
    kindOf: ({ billType }) => kinds[billType],
    housesOf(part) {
      const own = houseOf(part)
      // Goods leave one warehouse, and others come into another one.
      const into = {
        label: '入货仓库',
        missing: '请选择入仓仓库',
        billType: part.billType,
        fields: slotFields('exchangeIn'),
      }
      return kinds[part.billType].isExchange ? [own, into] : [own]
    },
    isStockChecked,
    amountsOf: billAmounts,
    opened: (cart) => (managesMaterials() ? cart : withoutMaterials(cart)),
    // The remark of a copied bill was about its lines.
    emptied: ({ remark: _, ...cart }) => cart,
    reread: { goods: rereadGoods, plans: rereadPlans },
  })
}

export type CompositeBill = ReturnType<typeof useCompositeCart>
