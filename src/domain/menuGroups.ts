import { menuTable, type Menu } from './menuTable'

/** A right as the server grants it; ids come as numbers or texts. */
export interface MenuRight {
  menuID: string | number
  isSelected?: string
  menuURL?: string
  parentMenuID?: string | number
}

/** A menu the user may open: what the client knows, with the server's fields laid over it. */
export type MenuTile = Omit<Menu, 'menuID'> & MenuRight

export interface MenuGroup {
  title: string
  tiles: MenuTile[]
}

const TITLES = ['档案', '操作', '查询', '报表', '商城']

export const isMenu = (menuID: string | number | undefined, id: number) => Number(menuID) === id

/** The menus that the user may open, in the server's order. A right without a page, or unknown here, gives none. */
export function grantedMenus(rights: readonly MenuRight[]): MenuTile[] {
  return rights
    .filter((right) => right.isSelected === 'Y' && right.menuURL)
    .flatMap((right) =>
      menuTable
        .filter((menu) => isMenu(right.menuID, Number(menu.menuID)))
        .map((menu) => ({ ...menu, ...right })),
    )
}

/** The groups that have something to show; the mall only for its users. */
export function groupMenus(tiles: readonly MenuTile[], isMall: boolean): MenuGroup[] {
  return TITLES.map((title, index) => ({
    title,
    tiles: tiles.filter((tile) => Number(tile.parentMenuID) === index + 1),
  })).filter((group) => group.tiles.length > 0 && (group.title !== '商城' || isMall))
}

/** Orders of the former kind are taken away by exactly "N". */
export const withoutOldOrders = (tiles: readonly MenuTile[], isOrderNew?: string) =>
  tiles.filter((tile) => isOrderNew !== 'N' || !(isMenu(tile.menuID, 30) || isMenu(tile.menuID, 50)))

/** Display materials are given by exactly "Y". */
export const withoutMaterials = (tiles: readonly MenuTile[], isMaterialManage?: string) =>
  tiles.filter((tile) => isMaterialManage === 'Y' || !(isMenu(tile.menuID, 61) || isMenu(tile.menuID, 62)))
