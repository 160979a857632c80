import { rereadGoods, rereadPlans } from '@/api/saleEntry'
import { useCustomerBill } from '@/components/bill/entry/customerBill'
import { SALE_LINES } from '@/components/bill/saleLines'
import {
  billAmounts,
  isStockChecked,
  PARTS,
  withoutMaterials,
  type CompositeCart,
  type Part,
  type WarehouseSlot,
} from '@/domain/bill/compositeCart'
import type { LineKind } from '@/domain/bill/lineKind'
import { readPower } from '@/store/session'

/** The menu of a bill that is written during a visit; its customer is the visit's. */
export const VISIT = 83

/** Where the unfinished bill of a menu lies, and the drafts of its customers. */
export const compositeKeys = (menuID: number) =>
  menuID === VISIT
    ? { record: 'inStoreEntry', drafts: 'inStoreBillInfo', parts: PARTS }
    : { record: 'entryInfo', drafts: 'outStoreBillInfo', parts: PARTS }

export const slotFields = (slot: WarehouseSlot) =>
  ({
    warehouseID: `${slot}WarehouseID`,
    warehouseName: `${slot}WarehouseName`,
    isOverOut: `${slot}IsOverOut`,
    isOverInv: `${slot}IsOverInv`,
  }) as const

const kindOf = ({ billType }: Part): LineKind => SALE_LINES[billType]

/** The unfinished composite bill. */
export const useCompositeCart = (menuID: number) =>
  useCustomerBill<CompositeCart, Part>({
    ...compositeKeys(menuID),
    blank: { billType: 'XSD' },
    kindOf,
    housesOf(part) {
      const { slot, warehouse, billType } = part
      const own = { label: warehouse, missing: '请选择仓库', billType, fields: slotFields(slot) }
      // Goods leave one warehouse, and others come into another one.
      const into = {
        label: '入货仓库',
        missing: '请选择入仓仓库',
        billType,
        fields: slotFields('exchangeIn'),
      }
      return kindOf(part).isExchange ? [own, into] : [own]
    },
    isStockChecked,
    amountsOf: billAmounts,
    opened: (cart) => (readPower().isMaterialManage === 'Y' ? cart : withoutMaterials(cart)),
    emptied: withoutMaterials,
    reread: { goods: rereadGoods, plans: rereadPlans },
  })

export type CompositeBill = ReturnType<typeof useCompositeCart>
