/*
 * Reads one warehouse record from the server, and sends new or changed ones back. The three calls
 * share one path prefix; reading passes `busyWhole`, while adding and updating pass `busy`.
 */
import { ask } from '@/common/request'
import { busy, busyWhole, ERP } from './calls'

const FILE = `${ERP}wareHouseDefineVue/`

export interface WarehouseFile {
  id: string
  warehouseName: string
  warehouseType?: string
  warehouseTypeStr?: string
  driverNumber?: string
  volume?: string
  loadWeight?: string
  oilWear?: string
  /** Whose vehicle it is. */
  salesmanID?: string
  salesmanName?: string
  phone?: string
  warehouseAddr?: string
  longitude?: string
  latitude?: string
  newLocation?: string
  isEnabled?: string
  /** May more be ordered, and may more leave it, than lies there? */
  isOverInv?: string
  isOverOut?: string
  remark?: string
}

/**
 * The `id` that was asked for is laid over the answer, so the record carries it whatever the
 * server sent under that name.
 */
export const fetchWarehouse = (id: string) =>
  ask<WarehouseFile>(`${FILE}wareHouseDetail.html`, { id }, busyWhole).then((file) => ({ ...file, id }))
export const addWarehouse = (warehouse: object) => ask(`${FILE}addWareHouse.html`, warehouse, busy)
export const updateWarehouse = (warehouse: object) => ask(`${FILE}updateWareHouse.html`, warehouse, busy)
