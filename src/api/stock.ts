import { ask } from '@/common/request'
import type { BillRef } from '@/domain/bill/billMenu'
import type { Figure } from '@/domain/bill/units'
import type { DateRange } from '@/domain/dates'
import type { Paging } from '@/domain/paging'
import { busy, ERP, firstPageBusy, records } from './calls'

/** What lies in the warehouses, and what came and went. The server words all quantities, each with its units. */
const REPORT = 'invreport/select'
const whole =
  <A>(path: string) =>
  (query: object) =>
    ask<A>(`${ERP}${REPORT}${path}.html`, { ...query, isPage: 'N' })

/** What lay of a goods before and after some days, and what came and went. */
export interface StockChange {
  itemName: string
  productionDate?: string
  onhandQty: string | number
  betweenInQty: string | number
  betweenOutQty: string | number
  onhandNowQty: string | number
}
export const listStockChanges = async (query: object, paging: Paging) => {
  const path = `${ERP}invItemMaster/queryInvItemChange.html`
  const answer = ask<{ data?: StockChange[] }>(path, { ...query, ...paging }, firstPageBusy(paging))
  return (await answer).data ?? []
}

/** A goods in one warehouse or in several. */
export interface StockRow {
  itemID: string
  itemName: string
  itemSpec?: string
  productionDate?: string
  warehouseID?: string
  warehouseName?: string
  onhandQtyFormat?: string
  /** Waiting orders hold so much of it, and the rest can be sold. */
  orderLoadQtyFormat?: string
  availableQtyFormat?: string
}
export const listStock = records<StockRow>(`${REPORT}InvItemMasterByWarehouse.html`)

export interface StockSums {
  haveStockQty?: number
  notHaveStockQty?: number
  onhandSalAmt?: Figure
  onhandCostAmt?: Figure
  orderLoadQtyStr?: string
  availableQtyStr?: string
}
export const sumStock = whole<StockSums>('MasterSumByParam')

/** One goods in one warehouse. */
export interface HouseStock extends StockRow {
  costSubtotalFormat?: string
  salUnitName?: string
  midUnitName?: string
  invUnitName?: string
  salConversion?: Figure
  midConversion?: Figure
}
export const listHouseStock = (query: object) =>
  ask<HouseStock[]>(`${ERP}${REPORT}InvItemMasterDetailByWarehouse.html`, query, busy)

export interface GoodsCost {
  costPriceStr?: string
  onhandQtySumFormat?: string
  orderLoadQtySumFormat?: string
  costPriceSumFormat?: Figure
}
export const fetchGoodsCost = (itemID: string) =>
  ask<GoodsCost>(`${ERP}${REPORT}InvItemMasterCost.html`, { itemID }, busy)

/** What came and went of one goods in one warehouse. */
export interface HouseChange {
  beginDate: string
  beginOnhandQtyFormat: string
  inOnhandQtyFormat: string
  outOnhandQtyFormat: string
  endDate: string
  endOnhandQtyFormat: string
}
export async function listHouseChanges(query: object, paging: Paging): Promise<HouseChange[]> {
  const path = `${ERP}${REPORT}InvItemChange.html`
  // One record, or a list of them.
  return [await ask<HouseChange | HouseChange[]>(path, { ...query, ...paging }, busy)].flat()
}

/** Goods that came into a warehouse or left it, with the bill that tells why. */
export interface StockMovement extends Omit<BillRef, 'billType' | 'billTypeName'> {
  customerName?: string
  transType: string
  transTypeName: string
  transTypeFormat: string
  /** "O" out, "I" in. */
  ioType: 'O' | 'I'
  ioTypeFormat: string
  changeQty: number
  changeQtyFormat: string
  changeInvQtyFormat: string
  outWarehouseName?: string
  inWarehouseName?: string
  dateTime: string
  sourceBillNoID: string
}
export const listHouseMovements = records<StockMovement>(`${REPORT}InvItemTransDetail.html`)
export const listGoodsMovements = records<StockMovement>(`${REPORT}InAndOutItemDetail.html`)

/** An order that holds goods in a warehouse. */
export interface HoldingOrder {
  billTypeFormat: string
  billNo: string
  entryDate: string
  orderLoadQtyFormat?: string
}
export const listHoldingOrders = records<HoldingOrder>(`${REPORT}OrderLoadDetail.html`)

/** What came of a goods, and what went. */
export interface GoodsTraffic {
  itemID: string
  itemName: string
  invOnhandQtyFormat?: string
  outOnhandQtyFormat?: string
}
export const listTraffic = records<GoodsTraffic>(`${REPORT}InAndOutItemCollect.html`)
export const sumTraffic = whole<{ outItemQty?: number; invItemQty?: number }>('InAndOutSum')

export const listMovementTypes = () =>
  ask<{ value: string; text: string }[]>(`${ERP}${REPORT}InAndOutType.html`)

/** As the reports are asked with a period. */
export const periodFields = ([beginDate, endDate]: DateRange) => ({ beginDate, endDate })
