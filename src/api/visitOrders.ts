import { ask, askByGet, post } from '@/common/request'
import type { BillLine } from '@/domain/bill/line'
import type { SavedPlan } from '@/domain/bill/plans'
import type { Figure, Prices, Quantities, UnitNames } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import type { BillId, Clearing } from './bills'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'
import { listCategoriesAt, rereadGoodsAt, searchOffers } from './saleEntry'

/** Orders taken on a visit, and orders of goods that customers have paid for at an order meeting. */
const ORDERS = 'mobileSalOrderPromotion/'

export const listVisitCategories = listCategoriesAt(`${ORDERS}selectItemTypeList`)
export const listVisitOffers = searchOffers(`${ORDERS}selectItemList`, `${ORDERS}selectPromotionItemListAPP`)
export const rereadVisitGoods = rereadGoodsAt(`${ORDERS}selectItemList`)

export interface SavedOrder {
  billNo: string
  billType: string
}

/** Saves a new order; one that the server has already is written anew. */
const saveTo = (newPath: string, oldPath: string) => (order: object, isEdit: boolean) =>
  post<SavedOrder>(ERP + ORDERS + (isEdit ? oldPath : newPath), order, busy)

export const saveVisitOrder = saveTo('saveOrderPromotion', 'updateOrderPromotion')
export const saveBackOrder = saveTo('saveSalOrderMeetBackRecorded', 'updateSalOrderMeetBackRecorded')

/** Whether the stock of a warehouse may fall below zero. */
export const fetchWarehouseSwitches = (warehouseID: string) =>
  askByGet<{ isOverInv: YesNo; isOverOut: YesNo }>(
    `${ERP}mobileDropDownList/selectInvWareHouseById/${encodeURIComponent(warehouseID)}`,
  )

export interface PaymentType {
  id: string
  paymentDesc: string
}

export const listPaymentTypes = () =>
  ask<{ records?: PaymentType[] }>(`${ERP}payment/selectPaymentTypePage`, {}, busy).then(
    (data) => data.records ?? [],
  )

/** What a customer has to get or to give back: owed goods, lent goods, and what agreements promise him. */
export interface ReturnKinds {
  orDocument?: YesNo
  brDocument?: YesNo
  pdDocument?: YesNo
}

export const fetchReturnKinds = (customerID: string) =>
  ask<ReturnKinds>(`${ERP}moblieReturnOrder/selectReturnOrderType`, { customerID })

/** A promotion of a saved order. */
export interface OrderedPlan extends SavedPlan {
  /** The sets that have left the warehouse. */
  outGroupCount?: Figure
  detail?: BillLine[] | null
}

/** The lines of one kind: "XS" sold, "XT" given back, "XH" exchanged, "DH" owed. */
export interface OrderGroup {
  billPromotionType: string
  billPromotionTypeStr?: string
  itemNumber?: Figure
  sumTotalAmt?: Figure
  itemDetail?: (BillLine | OrderedPlan)[] | null
}

export interface OrderDetail extends BillId {
  id: string
  customerID: string
  customerName?: string
  customerArrearBalance?: Figure
  customerPrePayAmt?: Figure
  warehouseID?: string
  warehouseName?: string
  warehouseIsOverOut?: string
  warehouseIsOverInv?: string
  salesmanName?: string
  createTime?: string
  billDate?: string
  /** "A" to be approved … "E" signed for, "F" void. */
  billOrderStatus?: string
  billOrderStatusStr?: string
  signOrderStatus?: string
  signOrderStatusStr?: string
  signTime?: string
  signTotalAmt?: Figure
  isLargessList?: string[] | null
  annexDetail?: { picUrl?: string }[] | null
  deliverUserName?: string
  vehicleName?: string
  paymentTypeDesc?: string
  wmsDriver?: string
  wmsDriverPhone?: string
  wmsCarNumber?: string
  isSyncWms?: YesNo
  isPrintEd?: YesNo
  payAmt?: Figure
  arrearAmt?: Figure
  /** Still open; spelt so by the server. */
  arrearbalance?: Figure
  prePayAmt?: Figure
  discountAmt?: Figure
  strikeDetailList?: Clearing[] | null
  remark?: string
  /** The visit on which it was taken. */
  shopSalesBillNo?: string
  totalAmt?: Figure
  itemDetail?: OrderGroup[] | null
}

export const fetchVisitOrder = (id: BillId) => ask<OrderDetail>(`${ERP}${ORDERS}selectBillDetail`, id, busy)

/** One step back on the way of orders: their approval, their leaving the warehouse, the loading, the signing. */
const revoke =
  (path: string) =>
  (...billNos: string[]) =>
    ask(`${ERP}${ORDERS}${path}`, { billNos }, busy)
export const revokeApproval = revoke('updateBatchReverseCheck')
export const revokeOutbound = revoke('updateBatchRevocationOutWarehouse')
export const revokeSigning = revoke('updateBatchRevocationSign')
export const revokeLoading = (billNo: string) =>
  ask(`${ERP}${ORDERS}revocationLoad`, { billNo, isCheckLoading: 'N' }, busy)

/** The warehouse system hears of the orders, or is to forget them. */
export const syncToWarehouse = (...billNos: string[]) =>
  ask(`${ERP}wmsapi/addVisitSaleSyncListForApp`, { billNos, billType: 'FX' }, busy)

export const takeFromWarehouse = (...billNos: string[]) =>
  askByGet(`${ERP}wmsapi/orderCancelBatch`, { billNos, billType: 'FX' }, busy)

/** The four prices of a goods for a customer, with the server's names for them. */
export type GoodsPrices = Partial<
  Record<`${'class' | 'standard' | 'min' | 'onlineClass'}Price${'' | 'Str'}`, string | number>
>

export const fetchGoodsPrices = (query: { customerID: string; itemID: string; billNo: string }) =>
  ask<GoodsPrices>(`${ERP}${ORDERS}selectVisitSalPrice`, query, busy)

export interface OrderedLine extends UnitNames, Quantities, Prices {
  billPromotionType: string
  billDate: string
  salesmanName?: string
}

/** What a customer has ordered of a goods, the latest first. */
export const listOrderedLines = (query: { customerID: string; itemID: string }, { page, size }: Paging) =>
  ask<{ records?: OrderedLine[] }>(
    `${ERP}${ORDERS}selectVisitSalReceipt`,
    { current: page, size, ...query },
    busy,
  ).then((data) => data.records ?? [])
