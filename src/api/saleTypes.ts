import { ask } from '@/common/request'
import type { Figure, Prices } from '@/domain/bill/units'
import { ERP } from './calls'

/** A way to sell a goods or to take it back, with the prices that go with it. */
export interface SaleType extends Prices {
  value: string
  text: string
  isLargess: string
  isLargessFormat: string
  priceRatio?: Figure
  uniqueKey?: string
}

export const listSaleTypes = (itemID: string, customerID: string) =>
  ask<SaleType[]>(`${ERP}saleMobile/selectIsLargessListApp`, { itemID, customerID })

export const listReturnTypes = (itemID: string, customerID: string) =>
  ask<SaleType[]>(`${ERP}saleMobile/selectReturnIsLargessListApp`, {
    billSource: 'A',
    billType: 'XST',
    isShowGiveaway: 'Y',
    itemID,
    customerID,
  })

/** Why goods come back or are exchanged. */
export interface Cause {
  value: string
  text: string
  causeID: string
  causeDesc: string
}

export const listCauses = () => ask<Cause[]>(`${ERP}mobile/enterSearch/selectReturnCaseList.html`)
