import { records } from './masterRecords'

/** Vehicles are warehouses too. */
export const listVehicles = records('common/selectWarehouseInfoComboList.html', { warehouseType: 'C' })
