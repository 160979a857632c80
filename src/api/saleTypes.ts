/*
 * Asks for the types that a sale or a return of a goods to one customer can have, and for the list
 * of causes, one request each.
 */
import { ask } from '@/common/request'
import type { Cause, SaleType } from '@/domain/bill/lineKind'
import { ERP } from './calls'

export const listSaleTypes = (itemID: string, customerID: string) =>
  ask<SaleType[]>(`${ERP}saleMobile/selectIsLargessListApp`, { itemID, customerID })

/**
 * The bill source, bill type and giveaway flag are fixed; only the goods and the customer vary.
 */
export const listReturnTypes = (itemID: string, customerID: string) =>
  ask<SaleType[]>(`${ERP}saleMobile/selectReturnIsLargessListApp`, {
    billSource: 'A',
    billType: 'XST',
    isShowGiveaway: 'Y',
    itemID,
    customerID,
  })

export const listCauses = () => ask<Cause[]>(`${ERP}mobile/enterSearch/selectReturnCaseList.html`)
