import { ask } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import type { BillId } from './bills'
import { busy, ERP, records } from './calls'

const ORDERS = 'salOrderManage/'

/** A sales order on its way to the customer. */
export interface OrderRow extends BillId {
  billTypeName: string
  billTypeShortName: string
  billStatus: string
  billStatusName: string
  isMallOrder?: string
  customerName?: string
  salesmanName?: string
  warehouseName?: string
  totalAmt?: Figure
  /** What was delivered. */
  consignAmt?: Figure
  billDate?: string
  deliverUserName?: string
  vehicleName?: string
  remark?: string
}

/** How many orders there are in each state, and what those of the query come to. */
export type OrderCounts = Partial<
  Record<'dispatchCount' | 'deliveryCount' | 'accomplishCount' | 'allCount' | 'count', number> &
    Record<'totalAmt' | 'consignAmt', Figure>
>

export const countOrders = (query: object) => ask<OrderCounts>(`${ERP}${ORDERS}selectOrderCount.html`, query)

export const listOrders: (query: object, paging: Paging) => Promise<OrderRow[]> = records<OrderRow>(
  `${ORDERS}selectOrderList.html`,
)

/** The vehicles that a deliverer always drives. */
export const listVehiclesOf = (salesmanID: Choice['value']) =>
  ask<Choice[] | null>(`${ERP}${ORDERS}selectUserWarehouseList.html`, { salesmanID }, busy).then(
    (vehicles) => vehicles ?? [],
  )

/** Who brings an order, and in what. */
export const assignOrder = ({ billType, billNo }: BillId, deliverer: Choice, vehicle: Choice) =>
  ask(
    '/Account/salOrderMobile/updateDeliveryOrder.html',
    {
      ...{ billType, billNo },
      deliverUserID: deliverer.value,
      deliverUserName: deliverer.text,
      warehouseID: vehicle.value,
      warehouseName: vehicle.text,
    },
    { formEncoded: true },
  )
