import { ask, askByGet, get, post, ServerFailure, type Envelope } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import type { AdvanceRow, DebtRow } from '@/domain/settlement/collection'
import type { BillId } from './bills'
import { busy, busyWhole, ERP, firstPageBusy } from './calls'

/** "A": money that a customer pays in advance; "B": money for what he owes. */
export type CollectionKind = 'A' | 'B'

/** A bill that the money paid for, wholly or in part. */
export interface SettledBill {
  /** Its name. */
  billType?: string
  salesmanName?: string
  billNo: string
  entryDate?: string
  financialBrandName?: string
  payArrearAmt?: Figure
}

export interface SavedCollection {
  billNo: string
  billStatus?: string
  billStatusFormat?: string
  customerName?: string
  entryDateTime?: string
  salesmanName?: string
  financialBrandName?: string
  totalAmt?: Figure
  discountAmtTotalAmt?: Figure
  payTotalAmt?: Figure
  /** How it was paid, in words. */
  collectionInfo?: string
  remark?: string
  isPrintEd?: string
  arrearsList?: SettledBill[] | null
}

export const fetchCollection = (billNo: string, billType: CollectionKind) =>
  ask<SavedCollection>(
    `${ERP}settlementCustomer/selectArrearsDetailCustomer.html`,
    { billNo, billType },
    busy,
  )

/** The server wants "B" for both kinds. */
export const strikeCollection = ({ billNo }: Pick<BillId, 'billNo'>) =>
  askByGet(
    '/Account/salPayVue/salPayIsRedStrikMobile.html',
    { billNo, billType: 'B' },
    { ...busy, formEncoded: true, goodCode: 'success' },
  )

/** What is open on a bill under one financial brand. */
export interface OpenDebt {
  /** The number of the bill, spelt so. */
  soureBillNo: string
  billTypeName?: string
  billDate?: string
  customerName?: string
  financialBrandName?: string
  salesmanName?: string
  arrearStrikAmt?: Figure
  /** Still to be settled, and how much of it is settled now. */
  unCheckAmt?: Figure
  strikAmt?: Figure
  remark?: string
}

export const listOpenDebts = (query: object, paging: Paging) =>
  ask<OpenDebt[]>(
    `${ERP}mobile/enterSalPay/selectSalPayList.html`,
    { ...query, ...paging },
    { ...firstPageBusy(paging), keepsNull: true },
  )

/** Saves money that was collected for bills, or for a balance as a whole. */
export const saveCollection = (collection: object) =>
  post('/Account/salPayVueMobile/addAndRecordPayInfoForMobile.html', collection, {
    ...busy,
    formEncoded: true,
  })

const UNITS = `${ERP}settlementCustomer/`

/** Who settles for one shop or several. */
export interface PayingUnit {
  settlementCustomerId: string
  settlementCustomerName: string
}

export const fetchPayingUnit = (customerID: string) =>
  ask<PayingUnit>(`${ERP}pubcustomer/selectCustomerInfoById.html`, { id: customerID }, busy)

export const fetchUnitBalance = (settlementCustomerId: string) =>
  ask<{ arrearAmt?: Figure; customerPrePayAmt?: Figure }>(
    `${UNITS}selectCustomerArrearsAndBalanceMobile.html`,
    { settlementCustomerId },
    busy,
  )

/** A financial brand, with what a unit owes and has paid in advance under it. */
export interface UnitBrand {
  financialBrandID: string
  financialBrandName: string
  arrearAmt?: Figure
  prePayAmt?: Figure
}

export const listUnitBrands = (settlementCustomerId: string, { page: current, size }: Paging) =>
  ask<{ records?: UnitBrand[] }>(
    `${UNITS}selectFinanceBrandPreAndArrearListMobile.html`,
    { size, current, settlementCustomerId },
    busy,
  ).then(({ records }) => records ?? [])

/** What a unit has paid in advance, by financial brand. */
export const listAdvances = (settlementCustomerId: string) =>
  ask<AdvanceRow[]>(`${UNITS}selectCustomerBalanceMobile.html`, { settlementCustomerId }, busyWhole)

/** An open bill of a unit. */
export interface UnitDebt extends DebtRow {
  billNo: string
  /** The code, and the name. */
  billType: string
  billTypeFormat?: string
  entryDate?: string
  settlementCustomerName?: string
  salesmanName?: string
  financialBrandName?: string
  payArrearAmt?: Figure
}

const unitDebts = (path: string, query: object, options = busy) =>
  ask<{ data?: UnitDebt[] | null }>(UNITS + path, query, { ...options, keepsNull: true }).then(
    ({ data }) => data ?? [],
  )

export const listUnitDebts = (query: object, paging: Paging) =>
  unitDebts(
    'selectArrearsAllListMobile.html',
    { ...query, current: paging.page, size: paging.size },
    firstPageBusy(paging),
  )

/** The bills that the server would settle with these amounts. */
export const matchUnitDebts = (amounts: object) => unitDebts('autoSelectArrearsListMobile.html', amounts)

/** Answers the number of the new bill. */
export const saveUnitCollection = (collection: object) =>
  post<string>(`${UNITS}updateArrearsMobile.html`, collection, busy)

export interface UnitCollection {
  billNo: string
  settlementCustomerName?: string
  billStatus?: string
  billStatusFormat?: string
  entryDateTime?: string
  entryUserName?: string
  handleName?: string
  recordDateTime?: string
  recordUserName?: string
  /** What was taken from advances, by brand. */
  prepayTotalAmt?: Figure
  prepayList?: { financialBrandName?: string; prePayAmt?: Figure }[] | null
  payTotalAmt?: Figure
  payList?: { accountName?: string; payAmt?: Figure }[] | null
  discountAmtTotalAmt?: Figure
  arrearsList?: UnitSettledBill[] | null
  /** What was paid in advance, by brand. */
  payPreList?:
    | { financialBrandName?: string; payAmt?: Figure; discountAmt?: Figure; totalAmt?: Figure }[]
    | null
  remark?: string
  totalAmt?: Figure
  isPrintEd?: string
}
export interface UnitSettledBill {
  billNo: string
  /** The code, and the name. */
  billTypeFormat: string
  billType?: string
  entryDate?: string
  customerName?: string
  financialBrandName?: string
  payArrearAmt?: Figure
  thisPayAmt?: Figure
  billArrearBalance?: Figure
}

/** `billType`: its kind, where units have collections of their own. */
export const fetchUnitCollection = (bill: { billNo: string; billType?: CollectionKind | null }) =>
  ask<UnitCollection>(`${UNITS}selectArrearsDetail.html`, bill, busy)

export async function strikeUnitCollection(billNo: string): Promise<Envelope> {
  const options = { ...busy, goodCode: 'success' }
  const answer = await get(
    '/Account/salPayVue/salPayIsRedStrikNewMobile.html',
    { billNo, isWholeRed: 'N' },
    options,
  )
  if (answer.code !== options.goodCode) throw new ServerFailure(answer)
  return answer
}
