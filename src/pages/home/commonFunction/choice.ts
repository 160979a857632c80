import type { Shortcut } from '@/api/menus'
import { isMenu, type MenuTile } from '@/domain/menuGroups'

export const MOST = 8

const isSame = (a: MenuTile, b: MenuTile) => isMenu(a.menuID, Number(b.menuID))

/** The place of a menu in the choice, from 1; 0 when it is not chosen. Only a tile of the same group counts. */
export const placeOf = (choice: readonly Shortcut[], tile: MenuTile) =>
  choice.findIndex(
    (chosen) => isSame(chosen, tile) && Number(chosen.parentMenuID) === Number(tile.parentMenuID),
  ) + 1

const numbered = (choice: readonly Shortcut[]): Shortcut[] =>
  choice.map((chosen, at) => ({ ...chosen, asc: true, number: at + 1, index: at + 1 }))

export const add = (choice: readonly Shortcut[], tile: MenuTile) => numbered([...choice, tile])

export const remove = (choice: readonly Shortcut[], tile: MenuTile) =>
  numbered(choice.filter((chosen) => !isSame(chosen, tile)))
