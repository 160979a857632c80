import { ask } from '@/common/request'
import type { Figure, Prices, Quantities, UnitNames } from '@/domain/bill/units'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'

export interface BillId {
  billNo: string
  billType: string
}

/** One goods of a saved bill, mostly in ready texts. */
export interface SavedLine extends UnitNames, Quantities, Prices {
  itemName: string
  itemSpec?: string
  itemMasterSpec?: string
  flavorDesc?: string
  causeDesc?: string
  remark?: string
  productionDate?: string
  batchName?: string
  /** The sale type: "Z" normal … */
  isLargess?: string
  isLargessFormat?: string
  /** In one character: "赠" for a gift. */
  saleTypeStr?: string
  qtyStr?: string
  priceStr?: string
  amt?: Figure
  diffPrice?: Figure
  salBarCode?: string
  midBarCode?: string
  invBarCode?: string
  /** What was delivered of an order. */
  isShowConsignStr?: unknown
  consignQtyStr?: string
  consignSalUnitQty?: Figure
  consignMidUnitQty?: Figure
  consignInvUnitQty?: Figure
  consignSalUnitPrice?: Figure
  consignMidUnitPrice?: Figure
  consignInvUnitPrice?: Figure
  consignTotalAmt?: Figure
  /** Stocktaking: in the books, counted, and the difference. */
  onhandQtyStr?: string
  realQtyStr?: string
  adjustQtyStr?: string
}

interface BrandAmount {
  financialBrandName: string
}

/** A collection that paid what was owed on the bill. */
export interface Clearing {
  billNo: string
  salesmanName?: string
  strikAmt?: Figure
  billDate?: string
  financialBrandDTOS?: (BrandAmount & { strikAmt?: Figure })[]
}

export interface Material {
  itemName: string
  materialName: string
  materialNum?: Figure
  materialUnitName?: string
}

/** A saved bill of any kind; each kind fills some of it. */
export interface SavedBill {
  billNo: string
  billType: string
  billStatus?: string
  billStatusStr?: string
  billDate?: string
  customerID?: string
  customerName?: string
  settlementCustomerName?: string
  salesmanID?: string
  salesmanName?: string
  remark?: string
  file?: { picUrl?: string }[]
  entryUserName?: string
  entryDateTime?: string
  recordedUserName?: string
  recordedDateTime?: string
  warehouseName?: string
  inWarehouseID?: string
  inWarehouseName?: string
  outWarehouseID?: string
  outWarehouseName?: string
  deliverUserName?: string
  feeBillTypeName?: string
  payType?: string
  /** A transfer from the main warehouse to a vehicle ("M") or back ("N"). */
  isOrderMove?: string
  /** The vehicle run that the bill belongs to. */
  vehicleNo?: string
  /** The composite bill that the bill is a part of. */
  synthesizeBillNo?: string
  /** What the customer may still pay online, and "Y" when he has. */
  zgfPayAmt?: Figure
  thirdPayStatus?: string
  isPrintEd?: YesNo
  billQtyFormat?: string
  consignAmt?: Figure
  consignQtyFormat?: string
  totalAmt?: Figure
  payAmt?: Figure
  payList?: { accountID?: string; accountName: string; payAmt?: Figure }[]
  arrearAmt?: Figure
  arrearAmtList?: (BrandAmount & { arrearStrikAmt?: Figure })[]
  /** What is still owed on it. */
  arrearBalance?: Figure
  prePayAmt?: Figure
  prePayAmtList?: (BrandAmount & { prePayStrikAmt?: Figure })[]
  discountAmt?: Figure
  strikeDetailList?: Clearing[] | null
  detailList?: SavedLine[] | null
  materialDetail?: Material[] | null
  /** Who would write a copy of it, and where he would take its goods from. */
  currentUserID?: string
  currentUserName?: string
  currentWarehouseID?: string
  currentWarehouseName?: string
  [field: string]: unknown
}

const DETAIL = 'billdetail/selectBillDetail.html'

/** `filterInvItem`: "Y" leaves out what the company doesn't stock. */
export const fetchBill = <B = SavedBill>(query: BillId & { filterInvItem?: YesNo }) =>
  ask<B>(ERP + DETAIL, query, busy)

/** All lines of a bill: its own page may leave out what the company doesn't stock. */
export const listSavedLines = <L>({ billNo, billType }: BillId) =>
  fetchBill<{ detailList?: L[] | null }>({ billNo, billType, filterInvItem: 'N' }).then(
    ({ detailList }) => detailList ?? [],
  )

/** The same for a copy in an entry page of the older kind; refused where the user may not copy it there. */
export async function listCopiedLines<L>(bill: BillId & { payType?: string }) {
  await checkCopy(bill)
  return listSavedLines<L>(bill)
}

/** A bill of the company's online shop has a number only. */
export const fetchMallBill = ({ billType: _, ...query }: BillId & { filterInvItem?: YesNo }) =>
  ask<SavedBill>(`${ERP}single/mall/${DETAIL}`, query, busy)

/** The bills of one vehicle run. */
export const listRunBills = <R>(vehicleNo: string) =>
  ask<R[]>(`${ERP}customervisit/selectHeadOrderByVehicleNo.html`, { vehicleNo }, busy)

export const addRemark = ({ billNo, billType }: BillId, remark: string) =>
  ask(`${ERP}billdetail/updateBillRemark.html`, { billNo, billType, remark }, busy)

export const addPictures = ({ billNo, billType }: BillId, accessoryList: string[]) =>
  ask(`${ERP}billdetail/updateAccessory.html`, { billNo, billType, accessoryList }, busy)

/** What undoes a bill or moves it on: each call answers when the books have changed. */
const change = (path: string, goodCode?: string) => (body: object) =>
  ask(`/Account/${path}.html`, body, { ...busy, formEncoded: true, goodCode })

const byNumber = (path: string) => {
  const send = change(path)
  return ({ billNo }: BillId) => send({ billNo })
}
const byNumberAndType = (path: string) => {
  const send = change(path)
  return ({ billNo, billType }: BillId) => send({ billNo, billType })
}

export const strikeTransfer = byNumber('invWarehouseMobile/updateRedStrik')
export const voidTransfer = byNumber('invWarehouseMobile/cancelInvMove')
export const strikePurchase = byNumber('purchaseInStockMobile/updateRed')
export const voidPurchase = byNumber('purchaseInStockMobile/cancelPurchaseInStock')
export const strikePurchaseReturn = byNumber('purchaseReturnStockMobile/updateRed')
export const voidPurchaseReturn = byNumber('purchaseReturnStockMobile/cancelPurchaseReturnStockMobile')
export const voidOrder = byNumberAndType('salOrderMobile/updateCancelOrder')
export const strikeMeetOrder = byNumberAndType('salOrderItemForMobile/updateRedStrikForMobile')
export const revokeDelivery = byNumberAndType('salOrderMobile/updateCancelDeliveryOrder')
export const strikeDelivery = byNumberAndType('salOrderMobile/updateRedStrikOrder')

/** Besides the number it wants what the bill was asked with. */
export const strikeFee: (query: BillId & { filterInvItem?: YesNo }) => Promise<unknown> = change(
  'feebillForVue/customerFeeForVue/isRedStrikForFeeForVue',
  'success',
)

/** Takes one order, or several with commas between their numbers, on the vehicle of the deliverer. */
export const takeOrder = ({ billNo }: Pick<BillId, 'billNo'>, deliverer: object) =>
  change('salOrderForMobile/updateDeliveryOrderForMobile')({ ...deliverer, billNo })

/** Delivered for cash or on credit, or refused by the customer. */
const DELIVERIES = {
  cash: { arrearPayType: 1, operationType: 'Y' },
  credit: { arrearPayType: 2, operationType: 'Y' },
  refused: { arrearPayType: 'N', operationType: 'N' },
}
export const deliverOrder = ({ billNo, billType }: BillId, way: keyof typeof DELIVERIES) =>
  change('salOrderMobile/updateReceiptDeliveryOrder')({ billType, billNo, ...DELIVERIES[way] })

/** Refused where the user may not copy the bill into an entry page of the older kind. */
export const checkCopy = ({ billType, billNo, payType = '' }: BillId & { payType?: string }) =>
  ask(`${ERP}billdetail/selectCapitalStatus.html`, { billType, billNo, payType }, busy)

/**
 * The menu whose entry page takes a copy of the bill; refused where the user may not copy it. Sales tell how they
 * were paid, if only by an empty text.
 */
export const fetchCopyMenu = ({ billType, billNo, payType }: BillId & { payType?: string }) =>
  ask<{ menuID?: number | string }>(
    `${ERP}billdetail/selectCopyPermission.html`,
    { billType, billNo, payType },
    busy,
  ).then(({ menuID }) => Number(menuID))
