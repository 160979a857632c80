import { ask } from '@/common/request'
import type { MenuRight, MenuTile } from '@/domain/menuGroups'
import { ERP } from './calls'
import type { YesNo } from './enterprise'

export const listMenuRights = () => ask<MenuRight[]>('/erpnew/c/wkxgl31jfc/getUserMenuAuth.html')

export interface ButtonRight {
  buttonID: string | number
  buttonDesc: string
  isEnabled?: YesNo
}

export const listButtonRights = (menuID: string | number, billType: string) =>
  ask<ButtonRight[]>(`${ERP}userDefineVue/selectButtonsByMenu.html`, { menuID, billType })

export const askCostPriceRight = (code: string) =>
  ask<{ allowCostPrice?: YesNo }>(`${ERP}common/getUserAllowCostPrice.html`, { code }, { formEncoded: true })

export interface VehicleWarehouse {
  warehouseID: string
  warehouseName: string
  /** Whether stock may fall below zero. */
  isOverOut?: YesNo
  isOverInv?: YesNo
}

/** The vehicle warehouse of the user; an empty list when there is none. */
export const findVehicleWarehouse = (options = { showLoading: false }) =>
  ask<VehicleWarehouse | []>(`${ERP}mobile/enterSearch/selectVehicleWarehouse.html`, {}, options)

/** A chosen menu as it was saved, with its place in the choice. */
export type Shortcut = MenuTile & { asc?: boolean; number?: number; index?: number }

export const listShortcuts = () => ask<Shortcut[]>(`${ERP}sys/user/selectUserMenuAuth`)

export const saveShortcuts = (shortcuts: Shortcut[]) =>
  ask(`${ERP}sys/user/addUserMenuAuth`, { menuContent: JSON.stringify(shortcuts) })

/** How many comments on the user's visits are not read yet. */
export const countUnreadComments = (salesmanID: string) =>
  ask<number>(`${ERP}notReadComment.html`, { beginDate: '', endDate: '', salesmanID })
