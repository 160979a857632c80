/*
 * Grants rights against the real menuTable, then groups and filters the tiles. The ids in the
 * tests must therefore be ones that the table has, except where an unknown one is wanted.
 */
import { expect, test } from 'vitest'
import { grantedMenus, groupMenus, withoutMaterials, withoutOldOrders, type MenuRight } from './menuGroups'

const right = (menuID: number | string, parentMenuID: string, more: Partial<MenuRight> = {}): MenuRight => ({
  menuID,
  parentMenuID,
  isSelected: 'Y',
  menuURL: `/page${menuID}`,
  ...more,
})
/**
 * Ids keep the type that the server sent, so they are made numbers before they are compared.
 */
const ids = (tiles: readonly { menuID: string | number }[]) => tiles.map((tile) => Number(tile.menuID))

test('menus are granted ones with a page that the client knows, in the order of the server', () => {
  // Only the first two pass: 6 isn't selected, 7 has no page and 99 isn't in the table.
  const tiles = grantedMenus([
    right(24, '2'),
    right('13', '2'),
    right(6, '1', { isSelected: 'N' }),
    right(7, '1', { menuURL: '' }),
    right(99, '1'),
  ])
  expect(ids(tiles)).toEqual([24, 13])
  // The description comes from the client's table; address and id are the server's, which is why
  // the id stays a text.
  expect(tiles[1]).toMatchObject({ menuDesc: '订单', menuURL: '/page13', menuID: '13' })
})

test('groups without menus are left out, the mall also for who has none', () => {
  // Parent 5 is the fifth title, the mall. Parent 9 has no title, so 24 shows up in no group.
  const tiles = grantedMenus([right(6, '1'), right(43, '5'), right(24, '9')])
  expect(groupMenus(tiles, true).map((group) => group.title)).toEqual(['档案', '商城'])
  expect(groupMenus(tiles, false).map((group) => group.title)).toEqual(['档案'])
})

test('former orders go by exactly "N", display materials stay by exactly "Y"', () => {
  const tiles = grantedMenus([30, 50, 61, 62, 24].map((id) => right(id, '2')))
  expect(ids(withoutOldOrders(tiles, undefined))).toHaveLength(5)
  expect(ids(withoutOldOrders(tiles, 'N'))).toEqual([61, 62, 24])
  // A missing flag takes the materials away, whereas it leaves the former orders in place.
  expect(ids(withoutMaterials(tiles, undefined))).toEqual([30, 50, 24])
  expect(ids(withoutMaterials(tiles, 'Y'))).toHaveLength(5)
})
