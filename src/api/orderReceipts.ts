import { ask, post } from '@/common/request'
import type { BillLine } from '@/domain/bill/line'
import type { Figure } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import type { BillId } from './bills'
import { askString, busy, ERP, firstPageBusy } from './calls'
import type { YesNo } from './enterprise'
import type { OrderDetail, OrderedPlan } from './visitOrders'

const ORDERS = `${ERP}mobileSalOrderPromotion/`

/** A state of visit-sale orders as a tab: "A" to be approved, "B" approved. */
export interface OrderTab {
  name: string
  code: string
  /** Its place, from 1 on. */
  sort: number
}

/** The tabs in the order that the user has given them. */
export async function listOrderTabs(): Promise<OrderTab[]> {
  const text = await askString(`${ERP}mobile/bill/selectNewUserMenu.html`, { type: 'D' }, busy)
  const tabs: OrderTab[] = JSON.parse(text)
  return tabs.sort((a, b) => a.sort - b.sort)
}

export const saveOrderTabs = (tabs: readonly OrderTab[]) =>
  ask(`${ERP}mobile/bill/insertUserMenu.html`, { type: 'D', menu: JSON.stringify(tabs) })

/** How many orders the query finds in each state. */
export const countVisitOrders = (query: object) =>
  ask<Record<string, Figure>>(`${ORDERS}selectOrderPromotionCount`, { ...query, type: 'D' })

export interface OrderRow extends BillId {
  customerName: string
  totalAmt?: Figure
  createTime?: string
  isSyncWms?: YesNo
}

/** Who delivers, with which vehicle, and who helps; several ids and names are joined by commas. */
export interface Delivery {
  deliverUserID: string
  deliverUserName: string
  vehicleID: string
  vehicleName: string
  assistedUserID: string
  assistedUserName: string
}

/** An order that waits to be delivered. */
export interface WaitingOrder extends BillId, Partial<Delivery> {
  billTypeStr?: string
  totalAmt?: Figure
  customerID: string
  customerName: string
  phoneNumber?: string
  address?: string
  latitude?: number | string
  longitude?: number | string
  /** How far away the customer is, worded by the server. */
  distanceStr?: string
  /** What has left the warehouse, in words. */
  outWarehouseQtyStr?: string
}

const listAs =
  <R>() =>
  (query: object, paging: Paging) =>
    ask<{ records?: R[] }>(
      `${ORDERS}selectOrderPromotionPage`,
      { ...query, current: paging.page, size: paging.size },
      firstPageBusy(paging),
    ).then((data) => data.records ?? [])
export const listVisitOrders = listAs<OrderRow>()
export const listWaitingOrders = listAs<WaitingOrder>()

/** An operation on several bills at once. */
const many =
  <M extends object = object>(path: string) =>
  (billNos: readonly string[], more?: M) =>
    ask(ERP + path, { billNos, ...more }, busy)
export const approveOrders = many('mobileInvOutInHead/mobileUpdateBatchCheck')
/** `isPayAmt`: "1" paid in cash, "2" on account. */
export const signOrders = many<{ isPayAmt: '1' | '2' }>('mobileInvOutInHead/mobileBatchSignIn')
export const refuseOrders = many('mobileSalOrderPromotion/mobileBatchRefuseSignIn')

export const saveDeliverers = (billNo: readonly string[], delivery: Delivery) =>
  ask(`${ORDERS}updateDeliverDetail`, { billNo, ...delivery }, busy)

/** An order at the customer's door; its lines tell what has left the warehouse. */
export interface DeliveredOrder extends Omit<OrderDetail, 'itemDetail'>, Partial<Delivery> {
  /** Whether the stock of the vehicle may fall below zero. */
  vehicleIsOverOut?: YesNo
  itemDetail?: { itemDetail?: (BillLine | OrderedPlan)[] | null }[] | null
}

export const fetchDeliveredOrder = (id: BillId) => ask<DeliveredOrder>(`${ORDERS}selectBillDetail`, id, busy)

export const signOrder = (receipt: object) => post(`${ORDERS}signOrderPromotion`, receipt, busy)
