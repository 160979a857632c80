import { listMenuRights } from '@/api/menus'
import { grantedMenus, isMenu, type MenuRight } from '@/domain/menuGroups'
import { readStored, writeStored } from '@/platform/storage'

const SALES_REPORT = 95

/** Notes with the user's menus whether he may see what a shop has bought. */
export function noteSalesRight(rights: readonly MenuRight[]) {
  const isAllowed = grantedMenus(rights).some(({ menuID }) => isMenu(menuID, SALES_REPORT))
  writeStored('isSaleReport', isAllowed)
  return isAllowed
}

/** A visit may begin before he has seen his menus. */
export const maySeeSales = async () =>
  readStored<boolean>('isSaleReport') ?? noteSalesRight(await listMenuRights())
