/*
 * Sums up and lists purchase bills, and fetches the company's own ways to buy.
 */
import { ask } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import type { BillRow } from './billQuery'
import { ERP, records } from './calls'

/**
 * Only the start of a path: the sums add "Sum.html" to it and the list "CollectList.html", so a
 * change here moves both.
 */
const HEADS = 'purreport/selectPurBillHeader'

export interface PurchaseSums {
  /** How many kinds of goods were bought. */
  itemNum?: Figure
  totalAmt?: Figure
}
export const sumPurchases = (query: object) =>
  ask<PurchaseSums>(`${ERP}${HEADS}Sum.html`, { ...query, isPage: 'N' })
export const listPurchaseBills = records<BillRow & { recordedUserName?: string }>(`${HEADS}CollectList.html`)

interface Forms {
  records?: Choice[]
}
/** The company's own ways to buy. */
export async function listPurchaseForms() {
  const all = { current: -1, size: 999 }
  const data = await ask<Forms & { pageData?: Forms }>(`${ERP}dropDown/selectPurReturnCauseForVue`, all)
  // The rows lie either under `pageData` or directly in the answer. Once `pageData` is there it
  // alone counts, even if it has no `records`; the result is then empty.
  return (data.pageData ?? data).records ?? []
}
