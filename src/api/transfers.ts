import { ask, post } from '@/common/request'
import type { DateStock, TransferGoods } from '@/business/transfer/line'
import type { Choice } from '@/domain/choice'
import type { Quantities } from '@/domain/bill/units'
import type { BillId } from './bills'
import { busy, ERP, records } from './calls'
import { searchPage } from './saleEntry'

const MOVE = 'mobileInvMoveHead/'
const GOODS = `${MOVE}meetItemList`

/** The warehouse that gives the goods, and the one that gets them. */
export interface WarehousePair {
  outWarehouseID?: string
  inWarehouseID?: string
}

/** The goods that can be moved, with what lies in both warehouses of the query. */
export const listTransferGoods = searchPage<TransferGoods>(GOODS)

type Found<R> = { itemSearchList?: R[] | null }
const findAll = <R>(query: object) =>
  ask<Found<R>>(ERP + GOODS, { billType: 'DBD', isPage: 'N', ...query }, busy).then(
    (data) => data.itemSearchList ?? [],
  )

/** The goods of lines, as they stand in other warehouses. */
export const rereadTransferGoods = (
  query: WarehousePair & { invMoveItemIDList: readonly string[]; filterInvItem: string },
) => findAll<TransferGoods>(query)

/** What to move at once: "all" that lies there, or what was sold ("XSD") or came back ("XST"). */
export interface QuickQuery extends WarehousePair {
  searchType: string
  /** The side whose stock, sales or returns are meant. */
  warehouseType: 'out' | 'in'
  beginDate?: string
  endDate?: string
  isLargessList?: readonly Choice['value'][]
  causeIDList?: readonly Choice['value'][]
}
export const listQuickGoods = (query: QuickQuery) => findAll<TransferGoods & Quantities>(query)

/** What lies there of each production date of one goods. */
export const listTransferDates = (query: WarehousePair & { itemID: string }) =>
  ask<{ dateResponseList?: DateStock[] | null }>(`${ERP}${MOVE}productionDateList`, query).then(
    (data) => data.dateResponseList ?? [],
  )

export const listTransferSaleTypes = () => ask<Choice[]>(`${ERP}${MOVE}selectSaleType`, {})

/** Whether goods can go the other way. The answer has to be read: nothing is said of a refusal. */
export const judgeSwap = (swapped: WarehousePair & { outWarehouseName?: string; inWarehouseName?: string }) =>
  post(`${ERP}${MOVE}exchangeWarehouseEstimate`, swapped, busy)

/** What the server has to say when these warehouses had a transfer already. */
export const fetchRepetition = ({ outWarehouseID, inWarehouseID }: WarehousePair) =>
  ask<unknown>(
    `${ERP}${MOVE}isRepetitionWarehouse`,
    { inWarehouseID, outWarehouseID },
    { ...busy, formEncoded: true },
  ).then((text) => (typeof text === 'string' ? text : ''))

/** `isEdit`: the server has the transfer already. */
export const saveTransfer = (transfer: object, isEdit?: boolean) =>
  post<BillId>(`${ERP}${MOVE}${isEdit ? 'updateInvMove' : 'saveInvMove'}`, transfer, busy)

export interface SavedTransfer extends WarehousePair {
  id: string
  billNo: string
  outWarehouseName?: string
  inWarehouseName?: string
  remark?: string | null
  detail?: (TransferGoods & Quantities)[] | null
}

/** A saved transfer as its entry page takes it. */
export const fetchTransferForm = ({ billType, billNo }: BillId) =>
  ask<SavedTransfer>(`${ERP}${MOVE}selectInvMoveDetailEnter`, { billType, billNo }, busy)

/** A transfer in the list of those that the office looks over. */
export interface TransferRow {
  billNo: string
  billType: string
  billTypeName?: string
  billStatus: string
  billStatusName?: string
  outWarehouseName?: string
  inWarehouseName?: string
  salesmanName?: string
  /** Who approved it. */
  recordedUserName?: string
  billQtyStr?: string
  billDate?: string
  remark?: string
}

/** How many there are of each kind: "count1" to "count5". */
export const countTransfers = (query: object) =>
  ask<Record<string, number>>(`${ERP}invMove/selectInvMoveCount.html`, query)

export const listTransfers = records<TransferRow>('invMove/selectInvMoveList.html')

/** Posts a saved transfer, between these warehouses. */
export const approveTransfer = (approval: WarehousePair & { billNo: string }) =>
  ask('/Account/invWarehouseMobile/updateRecord.html', approval, { ...busy, formEncoded: true })

/** Saves a transfer of the older pages: as a draft or posted, a new one or one that the server has already. */
export const saveOlderTransfer = (
  transfer: object,
  { isPosted, isEdit }: { isPosted: boolean; isEdit?: boolean },
) =>
  post<BillId>(
    `/Account/invWarehouseMobile/${isEdit ? 'update' : 'add'}${isPosted ? 'Record' : ''}InvMoveForMobile.html`,
    transfer,
    { ...busy, formEncoded: true },
  )

/** What the server has to say when goods go back to the depot a second time; a failure says nothing. */
export const fetchReturnTip = ({ outWarehouseID, salesmanID }: WarehousePair & { salesmanID?: string }) =>
  post(
    '/Account/InvMoveVue/selectIsEnterDetailUp.html',
    { salesmanID, warehouseID: outWarehouseID },
    { ...busy, formEncoded: true, goodCode: 'success' },
  ).then(({ code, message = '' }) => (code === 'success' ? message : ''))
