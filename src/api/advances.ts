import { post } from '@/common/request'
import { busy, ERP } from './calls'

/** Saves what a unit pays in advance under several financial brands; answers the number of the new bill. */
export const saveUnitAdvance = (advance: object) =>
  post<string>(`${ERP}settlementCustomer/payPreAmtMobile.html`, advance, busy)

/** Saves what a customer pays in advance under one financial brand. */
export const saveAdvance = (advance: object) =>
  post('/Account/salPayVueMobile/addAndRecordPrePayForMobile.html', advance, { ...busy, formEncoded: true })
