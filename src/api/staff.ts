/*
 * Reads and changes the files of users and departments, and lists the choices that fill them:
 * types, departments, vehicles, areas and brands. Each function sends one request and keeps no
 * state, so a caller that has changed something must ask again to see it. The two paged lists pass
 * their paging to `firstPageBusy`. Some of the endpoints are sent `formEncoded`, the rest go
 * without it, so the options belong to the path and can't be swapped freely.
 */
import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import { askString, busy, ERP, firstPageBusy } from './calls'

/** The files of users and departments. */

const form = { formEncoded: true }
/**
 * For form-encoded calls that also need the options of `busy`; `busy` is spread last, so its value
 * would win if both set the same option.
 */
const busyForm = { ...form, ...busy }
const USERS = `${ERP}mobileUserProfile/`

export interface UserRow {
  id: string
  value: string
  userName: string
  userTypeDesc?: string
  phone?: string
  isEnabled?: string
}

export interface UserQuery {
  keyWords: string
  isEnabled: string
  /**
   * Either a list of ids or the empty string, never an empty list by design of the type's second
   * form; `sysUserTypeID` works the same way.
   */
  departmentID: string[] | ''
  sysUserTypeID: string[] | ''
}

/**
 * The paging is spread as it is, so the fields go out as `page` and `size`, not as `current` like
 * in the stock reports.
 */
export const listUserFiles = (query: UserQuery, paging: Paging) =>
  ask<UserRow[]>(`${USERS}selectInvOutList`, { ...query, ...paging }, firstPageBusy(paging))

export interface UserFile {
  id?: string
  userID: string
  userName: string
  accountName: string
  /** "A" at the desk, "B" on the phone, "C" in the chat app. */
  accountType?: string
  sysUserTypeID?: string
  userTypeDesc?: string
  phone?: string
  /** JSON of a list when it comes, joined ids when it goes. */
  domainID?: string
  /** Names of the areas. */
  domainIDStr?: string
  departmentID?: string
  departmentName?: string
  warehouseID?: string
  warehouseName?: string
  isEnabled?: string
}

export const fetchUserFile = (userID: string) =>
  ask<UserFile>(
    '/Account/userDefineVue/selectUserByIDForNewMobile.html',
    { userID },
    { ...busyForm, keepsNull: true },
  )
export const enableUser = (id: string, isEnabled: 'Y' | 'N') =>
  ask(`${USERS}updateEnabled`, { isEnabled, id }, busy)
/** The one that a reset will give the account. */
export const fetchNewPassword = (id: string) => askString(`${USERS}selectNewPassword`, { id }, busy)
/**
 * Sends the `id` alone and no password, so what `fetchNewPassword` answered is for showing and
 * needn't be passed on.
 */
export const resetPassword = (id: string) => ask(`${USERS}resetPassword`, { id }, busy)

/**
 * `isPage` stands after the query and so overrides one given by the caller: the choices are asked
 * for without paging.
 */
export const listUserTypes = (query: object) =>
  ask<Choice[]>('/Account/userDefineVue/selectUserTypeForNewMobile.html', { ...query, isPage: 'N' }, form)
/**
 * Answers choices for a user's file, from a path that starts at `/Account/`; `listDepartmentFiles`
 * reads the department rows under `DEPARTMENTS` instead, page by page.
 */
export const listUserDepartments = (query: object) =>
  ask<Choice[]>(
    '/Account/departmentDefineVue/queryDepartmentForNewMobile.html',
    { ...query, isPage: 'N' },
    form,
  )

export const addUser = (user: object) =>
  ask('/Account/userDefineMobile/addUserForNewMobile.html', user, busyForm)
export const updateUser = (user: object) =>
  ask('/Account/userDefineMobile/updateUserForNewMobile.html', user, busyForm)

export interface UserVehicle {
  warehouseID: string
  warehouseName: string
  salesmanName?: string
}
export const listUserVehicles = (isAllVehicleWarehouse: 'Y' | 'N') =>
  ask<UserVehicle[]>(
    '/Account/wareHouseDefine/selectWarehouseForNewMobile.html',
    { isAllVehicleWarehouse },
    busyForm,
  )

/** What a user or a department can be given. */
export const listAssignableAreas = () =>
  ask<Choice[]>('/Account/domainDefine/getDomainListForNewMobile.html', {}, busy)
export const listAssignableBrands = () =>
  ask<Choice[]>(`${ERP}common/selectBrandComboList.html`, { isPage: 'N' }, busy)

/**
 * `ERP` comes before `Account/` here, unlike in the `/Account/` paths above, so the two prefixes
 * aren't interchangeable.
 */
const DEPARTMENTS = `${ERP}Account/departmentDefineVue/`

export interface DepartmentRow extends Choice {
  id: string
  departmentName: string
}
export const listDepartmentFiles = (query: { keyWords: string }, paging: Paging) =>
  ask<DepartmentRow[]>(
    `${DEPARTMENTS}selectDepartment.html`,
    { ...query, ...paging },
    { ...firstPageBusy(paging), keepsNull: true },
  )
export const deleteDepartment = (departmentID: string) =>
  ask(`${DEPARTMENTS}deleteDepartment.html`, { departmentID }, busy)

export interface DepartmentFile {
  brands?: { id: string; name: string }[] | null
  users?: { id: string; userName: string }[] | null
}
export const fetchDepartment = (departmentID: string) =>
  ask<DepartmentFile>(`${DEPARTMENTS}selectDepartmentUserAndBrands.html`, { departmentID }, busy)
export const addDepartment = (department: object) => ask(`${DEPARTMENTS}addDepartment.html`, department, busy)
export const updateDepartment = (department: object) =>
  ask(`${DEPARTMENTS}updateDepartment.html`, department, busy)
export const addMembers = (userID: string, departmentID: string) =>
  ask(`${DEPARTMENTS}userRelationDepartment.html`, { userID, departmentID }, busy)
/**
 * Takes no department, unlike `addMembers`: the request names only whom to remove.
 */
export const removeMembers = (userID: string) =>
  ask(`${DEPARTMENTS}removeUserRelationDepartment.html`, { userID }, busy)
