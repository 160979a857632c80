import { ask, post } from '@/common/request'
import { busy, ERP } from './calls'

export interface SavedSale {
  billNo: string
  billType: string
}

/** All that changes hands on one stop of a vehicle, as one bill. */
export const saveVehicleSale = (sale: object) =>
  post<SavedSale>('/Account/vehicleMobile/vehicleSubmitMobile.html', sale, { ...busy, formEncoded: true })

/** The goods to take off the vehicle, ready to be printed: a head, then a section for each kind of bill. */
export const fetchUnloadingList = (sale: object) =>
  ask<object[]>(`${ERP}print/selectVehiclesPrintDetailList.html`, sale, busy)
