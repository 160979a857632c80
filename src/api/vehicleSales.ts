import { ask, post } from '@/common/request'
import type { ClassicLine } from '@/domain/classic/line'
import type { SavedRow } from '@/domain/classic/saved'
import type { BillId } from './bills'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'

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

/** A saved sale with what a copy of it begins with: its goods by cart, and who would sell them now from where. */
export interface SoldGoods {
  salDetailList?: SavedRow[] | null
  returnDetailList?: ClassicLine[] | null
  salChangeDetailList?: ClassicLine[] | null
  salBackDetailList?: ClassicLine[] | null
  customerID: string
  customerName?: string
  currentWarehouseID?: string
  currentWarehouseName?: string
  currentUserID?: string
  currentUserName?: string
  isOverInv?: YesNo
  isOverOut?: YesNo
}
export const fetchSoldGoods = ({ billType, billNo }: BillId) =>
  ask<SoldGoods>(`${ERP}billdetail/selectVehicleCapitalNew.html`, { billType, billNo }, busy)
