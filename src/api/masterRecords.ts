import { records } from './calls'

export const listUsers = records('common/selectUserInfoComboListWithPage.html')

export const listDepartments = records('common/selectDepartmentInfoComboList.html')

/** Vehicles are warehouses too. */
export const listVehicles = records('common/selectWarehouseInfoComboList.html', { warehouseType: 'C' })

interface Refusal {
  msg: string
  level?: number | string
  name?: string
}

/** The answer to new records: with code 1 none was added, and the list tells why. */
export interface Refusals {
  code: number | string
  errorList?: Refusal[]
}

/** Empty when the records were added. */
export function refusalsOf({ code, errorList }: Refusals): Refusal[] {
  if (Number(code) !== 1) return []
  return errorList?.length ? errorList : [{ msg: '添加失败' }]
}
