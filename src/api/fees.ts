import { ask, post } from '@/common/request'
import type { Choice } from '@/domain/choice'
import { busy, ERP } from './calls'
import { fetchCustomerBalance } from './customerFile'

const all = { isPage: 'N' }

/** The fees that are booked under an account of expenses. */
export const listFeeTypes = (id: string | number) =>
  ask<Choice[]>(`${ERP}common/selectChildAccountListById.html`, { ...all, id })

/** The accounts that fees are paid from. */
export const listPayingAccounts = () =>
  ask<Choice[]>(`${ERP}common/selectCashAndBankAccountList.html`, all, busy)

/** Vehicles by their number plates. */
export const listFeeVehicles = async (): Promise<Choice[]> => {
  const vehicles = await ask<{ warehouseID: string; warehouseName: string; licenseNum: string }[]>(
    `${ERP}mobile/enterSearch/selectVehicleList.html`,
    all,
    busy,
  )
  return vehicles.map((vehicle) => ({ ...vehicle, value: vehicle.warehouseID, text: vehicle.licenseNum }))
}

/** What a customer owes under a financial brand. */
export const fetchBrandDebt = async (customerID: string, financialBrandID: string) =>
  (await fetchCustomerBalance(customerID, financialBrandID)).customerArrearAmt || 0

const FEES = '/Account/feebillMobile/customerFeeMobile/'
const form = { ...busy, formEncoded: true }

export interface SavedFee {
  billNo: string
  billType: string
}

/** What a customer gets for shelves and promotions. */
export const saveStoreFee = (fee: object) => post<SavedFee>(`${FEES}addFeeBillMobile.html`, fee, form)

/** What the company pays for itself: staff, vehicles, warehouses. */
export const saveOwnFee = (fee: object) => post(`${FEES}addFeeBillOfType.html`, fee, form)
