import { post } from '@/common/request'
import { busy } from './calls'

/** Writes a bill at once, for goods that change hands at the counter. */
export const saveDirectBill = (bill: object) =>
  post('/Account/vehicleMobile/addBillingMobile.html', bill, { ...busy, formEncoded: true })
