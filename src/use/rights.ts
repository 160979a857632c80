import { askCostPriceRight, listButtonRights } from '@/api/menus'
import { hasMenuRights } from '@/domain/edition'
import { readStored, writeStored, removeStored } from '@/platform/storage'
import { readPower } from '@/store/session'

/** Notes the menu through which the user enters a function: the button rights are asked for it. */
export function noteMenu(menuID: string | number) {
  if (hasMenuRights(readPower())) writeStored('menuID', { id: menuID })
  else removeStored('menuID')
}

/**
 * The buttons that the user may use in a menu: their names for type 1, else their ids.
 * No menu means the one that was entered. Rejects when there was no answer: that doesn't mean "no rights".
 */
export async function getBtnPower(
  type?: number | string,
  menu?: string | number,
  billType = '',
): Promise<string[]> {
  const menuID = menu || readStored<{ id: string | number }>('menuID')?.id || ''
  const rights = await listButtonRights(menuID, billType)
  return rights
    .filter((right) => right.isEnabled === 'Y')
    .map((right) => (Number(type) === 1 ? right.buttonDesc : right.buttonID))
}

/** Whether a saved bill is printed: by a right of the menu, or in editions without such rights by a setting. */
export const printTypeAfterSave = (rights: readonly string[], right = '21') =>
  (hasMenuRights(readPower()) ? rights.includes(right) : readPower().isPrintPreview === 'Y') ? '1' : '0'

export type CostPriceCode =
  | 'isAllocateRecord'
  | 'isInventoryReport'
  | 'isItemDefine'
  | 'isPurchaseRecord'
  | 'isPurchaseReport'
  | 'isPurchaseReturn'
  | 'isSaleReport'

/** Whether the user may see cost prices on a kind of page. */
export async function getCostPricePower(code: CostPriceCode) {
  const answer = await askCostPriceRight(code).catch(() => undefined)
  const { allowCostPrice } = answer && hasMenuRights(readPower()) ? answer : readPower()
  return { allowCostPrice }
}
