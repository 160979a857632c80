import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { MovedLine } from '@/domain/bill/movedLine'
import type { SavedPlan } from '@/domain/bill/plans'
import type { Figure } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import type { YesNo } from './enterprise'
import { busy, ERP, firstPageBusy } from './calls'

/** What the keeper deals with: goods that go out ("CK"), come in ("RK") or lie on a vehicle ("ZC"). */
const BILLS = `${ERP}mobileInvOutInHead/`
const LOADINGS = `${ERP}mobileInvLoadingHead/`

/** The order that a bill was written for. */
export interface SourceBill {
  sourceBillNo: string
  sourceBillType: string
  sourceBillTypeStr?: string
}

/** A bill in a list. The server words times and quantities. */
export interface WarehouseBill extends SourceBill {
  billNo: string
  billStatus?: string
  billStatusStr?: string
  customerID: string
  customerName: string
  address?: string
  phoneNumber?: string
  longitude?: Figure
  latitude?: Figure
  salesmanName?: string
  warehouseName?: string
  vehicleName?: string
  outInTime?: string
  remark?: string
  billQtyStr?: string
  billSalQty?: Figure
  billMidQty?: Figure
  billInvQty?: Figure
  /** In kilograms and cubic metres. */
  weight?: Figure
  volume?: Figure
}

const listAs =
  <R>(path: string) =>
  (query: object, paging: Paging) =>
    ask<{ records?: R[] }>(
      path,
      { ...query, current: paging.page, size: paging.size },
      firstPageBusy(paging),
    ).then((data) => data.records ?? [])

export const listOutbound = listAs<WarehouseBill>(`${BILLS}selectInvOutList`)
export const listInbound = listAs<WarehouseBill>(`${BILLS}selectInvInList`)

/** A customer with the bills that a vehicle could bring him. */
export interface Stop extends Choice {
  value: string
  address?: string
  phoneNumber?: string
  longitude?: Figure
  latitude?: Figure
  children: readonly WarehouseBill[]
  /** Its place on the way, from 1 on, once the user has set the order. */
  lineNum?: number
}

export interface StopRow extends Stop, Pick<WarehouseBill, 'billSalQty' | 'billMidQty' | 'billInvQty'> {
  sumBillQty?: string
  billNum?: Figure
  weight?: Figure
  volume?: Figure
}

export const listDeliveryStops = listAs<StopRow>(`${BILLS}selectInvOutListGroupCustomer`)

/** The goods of a promotion stand together, with the quantities of all sets. */
export interface WarehousePlan extends SavedPlan {
  outGroupCount?: Figure
  inGroupCount?: Figure
  billPromotionType?: string
  billPromotionTypeStr?: string
  detail?: MovedLine[] | null
}

export interface WarehouseBillDetail extends WarehouseBill {
  billType: string
  outInUserName?: string
  /** Whether the stock of the warehouse may fall below zero. */
  isOverOut?: YesNo
  detail?: (MovedLine | WarehousePlan)[] | null
}

export const fetchWarehouseBill = (id: { billNo: string; billType: string }) =>
  ask<WarehouseBillDetail>(`${BILLS}selectBillDetail`, id, busy)

const takeOut = (exitWarehouseType: 1 | 2, billNos: readonly string[], more?: object) =>
  ask(`${BILLS}mobileBatchOutWarehouse`, { exitWarehouseType, billNos, ...more }, busy)

/** With the quantities that stand on the bills. */
export const issueBills = (billNos: readonly string[]) => takeOut(2, billNos)

/** Who brings the goods, from where, and in what; several assistants are joined by commas. */
export type LoadingRun = Record<
  `${'warehouse' | 'deliverUser' | 'vehicle' | 'assistedUser'}${'ID' | 'Name'}`,
  string | number
>
export const loadBills = (billNos: readonly string[], run: LoadingRun) => takeOut(1, billNos, run)

/** Where goods are put that come in. */
export interface Receiving {
  warehouseID: string | number
  warehouseName: string
  remark: string
}

export const receiveBills = (billNos: readonly string[], receiving: Receiving) =>
  ask(`${BILLS}mobileBatchInWarehouse`, { billNos, ...receiving }, busy)

/** One bill with what was really moved, row by row. */
export const issueBill = (bill: { billNo: string; billDate: string; detailList: object[] }) =>
  ask(`${BILLS}mobileSingleOutWarehouse`, bill, busy)
export const receiveBill = (bill: { billNo: string; detailList: object[] } & Receiving) =>
  ask(`${BILLS}mobileAloneInWarehouse`, bill, busy)

export const listReceivingWarehouses = () =>
  ask<Choice[]>(`${ERP}mobile/enterSearch/selectWarehouseList.html`, {
    ...{ current: 1, size: 20 },
    ...{ isEnabled: 'Y', isPage: 'N' },
  })

/** What was put on a vehicle at one time. */
export interface Loading {
  billNo: string
  warehouseName?: string
  loadTime?: string
  billQtyStr?: string
  loadUserName?: string
  vehicleName?: string
  assistedUserName?: string
  weightStr?: string
  volumeStr?: string
  relationDescription?: string
}

export const listLoadings = listAs<Loading>(`${LOADINGS}selectLoadingList`)

export interface LoadedBill extends SourceBill {
  customerName: string
  salesmanName?: string
  outBillNo: string
  warehouseName?: string
  billQtyStr?: string
  weightStr?: string
  volumeStr?: string
}

export const fetchLoading = (id: { billNo: string; billType: string }) =>
  ask<Loading & { detail?: LoadedBill[] | null }>(`${LOADINGS}selectBillDetail`, id, busy)
