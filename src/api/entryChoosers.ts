import { ask } from '@/common/request'
import type { ChooserSheet } from '@/domain/filterCriteria'
import type { Paging } from '@/domain/paging'
import { busy, ERP, firstPageBusy, records } from './calls'
import type { YesNo } from './enterprise'

export interface Shop {
  id: string
  customerName: string
  image?: string
  /** The customer's category. */
  classifyName?: string
  address?: string
  labelArr?: string[] | null
  /** Empty for a shop that nobody has visited yet. */
  lastVisitTime?: string
  lastVisitDays?: number | string
  /** Whether it has been visited today. */
  isVisit?: YesNo
  /** Every how many days it is to be visited. */
  numberVisit?: number | string
  /** How long it has bought nothing, worded by the server. */
  noSalesDays?: string
  /** How far away it is, worded by the server. */
  distanceStr?: string
  latitude?: number | string
  longitude?: number | string
  islastArrears?: YesNo
  /** What it may still owe, when `islastArrears` says so. */
  arrears?: number | string
  /** Whether bills of it are open. */
  isHasArrears?: YesNo
}

export const listShops = records<Shop>('mobile/selectCustomerListNew.html')

/** The shops that order-meeting goods can come back from. */
export const listShopsForBackOrder = records<Shop>('mobile/selectCustomerListForBackOrder.html')

type SettlementUnit = Omit<Shop, 'id' | 'customerName'> & {
  settlementCustomerId: string
  settlementCustomerName: string
}

/** The accounts against which debts and advances are booked. */
export async function listSettlementUnits(query: object, paging: Paging): Promise<Shop[]> {
  const { records } = await ask<{ records?: SettlementUnit[] }>(
    `${ERP}settlementCustomer/selectHasArrearsCustomerList.html`,
    { ...query, ...paging },
    firstPageBusy(paging),
  )
  return (records ?? []).map((unit) => ({
    ...unit,
    id: unit.settlementCustomerId,
    customerName: unit.settlementCustomerName,
  }))
}

/** The place of a shop as the Amap app counts. */
export const convertPlace = (place: Pick<Shop, 'latitude' | 'longitude'>) =>
  ask<typeof place>(`${ERP}common/convertCoordinate.html`, { convertType: 1, ...place }, busy)

export interface Warehouse {
  value: string
  text: string
  /** "A" to "E". */
  warehouseType?: string
  warehouseTypeStr?: string
  /** "Y" while a stocktaking holds it. */
  isFreeze?: YesNo
  /** Whether stock may fall below zero. */
  isOverOut?: YesNo
  isOverInv?: YesNo
}

export const listWarehouses = records<Warehouse>('mobile/enterSearch/selectWarehouseList.html')

/** For bills written during a visit. */
export const listVisitWarehouses = records<Warehouse>('mobile/enterSearch/selectWarehouseListNew.html')

/** The same records as choices of a sheet. */
export const customerSheet: ChooserSheet = {
  title: '选择客户',
  url: `${ERP}mobile/selectCustomerList.html`,
  queryForm: { searchType: 3 },
  valueKey: 'id',
  textKey: 'customerName',
}
export const warehouseSheet = (isVisit: boolean, billType = 'XSD'): ChooserSheet => ({
  title: '选择仓库',
  url: `${ERP}mobile/enterSearch/${isVisit ? 'selectWarehouseListNew' : 'selectWarehouseList'}.html`,
  queryForm: { billType, isEnabled: 'Y' },
})
