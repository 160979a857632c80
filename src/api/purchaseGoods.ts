/*
 * Fetches what is needed to enter a purchase or a return to a supplier: goods, categories, ways to
 * buy, causes of returns and earlier purchases. Purchases and returns have the same pair of lists,
 * built by the same helpers from two different path prefixes.
 */
import { ask } from '@/common/request'
import type { Goods } from '@/domain/bill/line'
import type { Cause, HistoryLine, HistoryQuery, SaleType } from '@/domain/bill/lineKind'
import { busy, ERP } from './calls'
import { listCategoriesAt, searchPage } from './saleEntry'

/**
 * Without `ERP`, since the helpers for goods and categories take it this way; direct calls to
 * `ask` add it themselves.
 */
const PURCHASE = 'mobilePurReceive/'
const RETURN = 'mobilePurReturn/'

export const listPurchaseGoods = searchPage<Goods>(`${PURCHASE}selectItemList`)
export const listReturnGoods = searchPage<Goods>(`${RETURN}selectItemList`)
export const listPurchaseCategories = listCategoriesAt(`${PURCHASE}selectItemTypeList`)
export const listReturnCategories = listCategoriesAt(`${RETURN}selectItemTypeList`)

/** The ways to buy a goods from a supplier: normal, as a gift … */
export const listPurchaseTypes = (itemID: string, customerID: string) =>
  ask<SaleType[]>(`${ERP}${PURCHASE}getPurReceiveTypeList`, { itemID, customerID })

/** Why goods go back to a supplier. */
export const listPurchaseReturnCauses = () =>
  ask<Cause[]>(`${ERP}genSalSynthesizeHead/selectReturnCaseList`, {})

export const countPurchases = (query: HistoryQuery) =>
  ask<Record<string, string | number>>(`${ERP}${PURCHASE}selectPurHistoryCount`, query, busy)

/**
 * `size` and `current` come after the query and so replace any that it carries. Without `records`
 * the result is an empty list.
 */
export const listPurchases = (query: HistoryQuery) =>
  ask<{ records?: HistoryLine[] }>(
    `${ERP}${PURCHASE}selectItemHistoryPage`,
    { ...query, size: -1, current: 1 },
    busy,
  ).then((data) => data.records ?? [])
