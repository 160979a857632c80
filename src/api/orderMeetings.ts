/*
 * Lists, adds and takes orders at order meetings, and reports the goods that are still owed from
 * them. Meetings and orders go through a call each, while both reports on owed goods share one
 * helper that sends the page and unwraps the rows.
 */
import { ask, post } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Figure } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import { busy, ERP, firstPageBusy, records } from './calls'

const MEETINGS = 'Account/salOrderMeetMange/'

/**
 * `records` gets the path without `ERP`, while the plain `ask` below has to put it in front.
 */
export const listMeetings = records<Choice>(`${MEETINGS}selectOrderMeet.html`)
export const addMeeting = (orderMeetName: string) =>
  ask(`${ERP}${MEETINGS}addOrderMeet.html`, { orderMeetName })

export interface SavedMeetingOrder {
  billNo: string
  billType: string
}

export const saveMeetingOrder = (order: object) =>
  post<SavedMeetingOrder>('/Account/salOrderMeetForMobile/addSalOrderMeetAndRecordForMobile.html', order, {
    ...busy,
    formEncoded: true,
  })

/** Goods that a customer has paid for at a meeting and that are still to come. */
export interface OwedRow {
  customerID: string
  customerName: string
  itemID: string
  itemName: string
  /** "L": a gift. */
  isLargess?: string
  salOrderMeetID: string
  salOrderMeetName: string
  onhandQtyStr: string
  onhandAmt?: Figure
}

/** A bill that added to them, or took from them. */
export interface OwedMove {
  sourceBillNoID: string
  billType: string
  billTypeName: string
  billDateTime: string
  sumDHDQty: string
  sumDHDAmt?: Figure
  customerName: string
  salesmanName: string
}

/**
 * Builds a paged list from a path. The page goes out as `current`, so page 2 of 20 rows sends
 * current 2 and size 20, and these win over fields of the same name in the query. An answer
 * without `records` gives an empty list.
 */
const owed =
  <R>(path: string) =>
  (query: object, { page, size }: Paging) =>
    ask<{ records?: R[] }>(
      `${ERP}mobileFreight/${path}`,
      { ...query, current: page, size },
      firstPageBusy({ page, size }),
    ).then((data) => data.records ?? [])

export const listOwedMeetingGoods = owed<OwedRow>('selectOrderGoodsSpareGoodsSItem')
export const listOwedMoves = owed<OwedMove>('selectOrderGoodsSpareGoodsSItemDetail')
