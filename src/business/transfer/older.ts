import type { WarehousePair } from '@/api/transfers'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { settledLine, type ClassicLine } from '@/domain/classic/line'
import { readPower } from '@/store/session'
import { headedBill } from '@/use/classic/headedBill'
import { transferPrices } from './line'

/** How a transfer on the older pages began. */
export interface OlderTransfer extends WarehousePair {
  outWarehouseName?: string
  outWarehouseType?: string
  outWarehouseTypeStr?: string
  inWarehouseName?: string
  inWarehouseType?: string
  inWarehouseTypeStr?: string
  /** More may leave the warehouse than lies there. */
  isOverOut?: string
  salesmanID?: string
  salesmanName?: string
  /** 1: into a vehicle, 2: back from one. */
  warehouseBilltype?: number
  isShowSale?: boolean
  isShowReturn?: boolean
  remark?: string
  /** 2: its lines come from a saved transfer, which it replaces when it has its number. */
  type?: number
  isEdit?: boolean
  cancelBillNo?: string
}

export const CART = 'allocationList'
export const olderTransfer = headedBill<OlderTransfer>(
  'allotInfo',
  [CART],
  ['warehouseBilltype', 'outWarehouseID', 'inWarehouseID'],
)

/** Between two depots the goods are told as on their way to a vehicle. */
export const kindOf = ({ warehouseBilltype }: OlderTransfer) =>
  CLASSIC_KINDS.transfer.find(({ way }) => way === warehouseBilltype) ?? CLASSIC_KINDS.transfer[0]!

/** A goods at the prices that it is moved at. */
export const movedLine = (goods: ClassicLine): ClassicLine =>
  settledLine({ ...goods, ...transferPrices(goods, readPower().enterpriseVersion), billType: 'DBD' })
