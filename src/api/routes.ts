/*
 * Manages routes, the shops on them and the users they are assigned to. Two helpers build nearly
 * all the calls: one for lists that come page by page, one for changes, with the types of query
 * and body fixed for each path. Nothing is kept here between calls, so after a change a list has
 * to be fetched again to show it.
 */
import { ask } from '@/common/request'
import type { Paging } from '@/domain/paging'
import { busy, ERP, firstPageBusy } from './calls'

const ROUTES = `${ERP}mobile/pubLine/`

/** A round of shops, which its salesmen visit in turn. */
export interface ShopRoute {
  id: string
  lineName: string
}

export interface PlannedRoute extends ShopRoute {
  customerCount: number
  userCount: number
  /** Whose route it is. */
  userList?: { userID: string; userName: string }[]
}

/** A shop's place on a route. */
export interface RouteStop {
  id: string
  customerID: string
  customerName: string
}

export interface RouteUser {
  userID: string
  salesmanName: string
  lineCount: number
  userLineList?: ShopRoute[]
}

/**
 * Callers get this wrapper as it came, not the bare rows, and have to allow for a missing `data`
 * or `total`.
 */
interface Page<R> {
  data?: R[]
  /** On all pages. */
  total?: number
}

/**
 * The query is spread after the paging, so a `page` or `size` in it would win. `firstPageBusy`
 * still goes by the paging that was passed in.
 */
const paged =
  <R, Q extends object>(path: string) =>
  (query: Q, paging: Paging) =>
    ask<Page<R>>(ROUTES + path, { ...paging, ...query }, firstPageBusy(paging))

/**
 * Changes use the `busy` options unless others are given; those replace them altogether and aren't
 * merged.
 */
const change =
  <B extends object>(path: string, options: { showLoading?: boolean } = busy) =>
  (body: B) =>
    ask(ROUTES + path, body, options)

export const listRoutes = paged<PlannedRoute, { keyWords: string }>('selectLineList.html')
export const addRoute = change<{ lineName: string }>('addPubLine.html')
export const renameRoute = change<ShopRoute>('updatePubLine.html')
export const deleteRoute = change<{ id: string }>('deleteLine.html')

export const listRouteStops = paged<RouteStop, { lineID: string }>('selectCustomerListByLine.html')
export const addStops = change<{ lineID: string; customerList: object[] }>('addCustomerToLine.html')
export const removeStop = change<{ id: string }>('deleteLineCustomerById.html')
export const clearRoute = change<{ lineID: string }>('removeLineCustomer.html')

/** `oldID` takes the place of `insertID`; the stops between move up by one. */
export interface StopMove {
  oldID: string
  insertID: string
  customerID: string
  lineID: string
}
/**
 * The empty options keep the default `busy` from applying, so moving a stop is the one change here
 * sent without it.
 */
export const moveStop = change<StopMove>('updateCustomerSeqnoVue.html', {})

export const listRouteUsers = paged<RouteUser, { lineList: unknown[]; userList: unknown[] }>(
  'selectLineRelationUserList.html',
)
/**
 * Not paged, unlike the other lists here: the answer is the array itself, without `data` and
 * `total` around it.
 */
export const listRoutesOf = (userID: string) =>
  ask<ShopRoute[]>(`${ROUTES}selectUserLine.html`, { userID }, busy)
export const listFreeRoutes = paged<PlannedRoute, { userID: string }>('selectUserLineUnHaven.html')
/**
 * Takes several routes for one user at once, by their ids, whereas the call below takes away a
 * single one.
 */
export const assignRoutes = change<{ userID: string; lineList: string[] }>('insertLineToUser.html')
export const unassignRoute = change<{ userID: string; lineID: string }>('removeUserForLine.html')
