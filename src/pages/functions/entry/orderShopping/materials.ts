/*
 * Connects the material tabs of a bill with the shared handling of material lines. Rows are known
 * on the page by their keyValue, while the shared code works with positions, so each edit is
 * translated first. Lines are read from the cart when needed and written back through setLines,
 * which keeps the cart the only store.
 */
import type { CompositeBill, MaterialTab } from '@/business/compositeBill/cart'
import { changeRecycling, materialLines } from '@/components/material/materialLines'
import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { MaterialLine } from '@/domain/materials'
import { toast } from '@/platform/feedback'

export const isRecycled = ({ billType }: Pick<MaterialTab, 'billType'>) => billType === 'WLHS'

/** The display materials of the bill: what goes to the shop and what comes back, beside its goods. */
export function useMaterials(bill: CompositeBill) {
  const { cart, change, setLines, removeLine } = bill
  // Built anew for each call; the getters read the cart at the moment of use, so a list changed
  // meanwhile is seen.
  const listOf = (tab: MaterialTab) =>
    materialLines({
      isRecycled: isRecycled(tab),
      lines: () => cart.value[tab.list] ?? [],
      // Stamps the tab's type on each line, since lines may arrive without it or with another.
      set: (lines) =>
        setLines(
          tab,
          lines.map((line) => ({ ...line, billType: tab.billType })),
        ),
      head: () => cart.value,
    })

  // Gives -1 when no line has this key.
  const placeOf = (tab: MaterialTab, { keyValue }: MaterialLine) =>
    (cart.value[tab.list] ?? []).findIndex((line) => line.keyValue === keyValue)

  return {
    change: (tab: MaterialTab, line: MaterialLine) => listOf(tab).change(placeOf(tab, line), line),
    changeGoods: (tab: MaterialTab, line: MaterialLine) => listOf(tab).changeGoods(placeOf(tab, line)),
    remove(tab: MaterialTab, { keyValue }: { keyValue?: string }) {
      removeLine(tab, keyValue)
      toast('删除成功')
    },

    /** `tag` "search": the user wants to type. */
    add(tab: MaterialTab, tag: string) {
      const { customerID, customerName, materialRecoveryWarehouseID, materialRecoveryWarehouseName } =
        cart.value
      const { materialAttribute, materialAttributeName, convertType, convertTypeName } = cart.value
      // The customer goes along under both spellings, customerId and customerID.
      const asked = {
        ...{ warehouseID: materialRecoveryWarehouseID, warehouseName: materialRecoveryWarehouseName },
        ...{ customerId: customerID, customerID, customerName },
        ...{ materialAttribute, materialAttributeName, convertType, convertTypeName },
      }
      return listOf(tab).choose(asked, tag)
    },

    /** What is taken back, or for what. */
    async changeHead(next: CompositeCart) {
      const lines = cart.value.materialRecoveryItemList ?? []
      const changed = await changeRecycling(cart.value, next, lines, '物料回收信息')
      // Without a result the bill keeps its head and lines; otherwise both are written in one
      // change, so they never disagree.
      if (!changed) return
      const { materialAttribute, materialAttributeName, convertType, convertTypeName } = changed.head
      change({
        ...{ materialAttribute, materialAttributeName, convertType, convertTypeName },
        materialRecoveryItemList: [...changed.lines],
      })
    },
  }
}
