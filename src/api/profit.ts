import { ask } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import { askString, busy, ERP } from './calls'

/** An item of the profit statement, with what it is made of. */
export interface ProfitItem {
  /** The same item can stand in several places. */
  id: string | number
  label: string
  money?: Figure
  explain?: string
  /** Whether the owner decides if it counts, and whether it does. */
  isUp?: string
  isShow?: string
  children?: ProfitItem[]
  /** Given by the client. */
  lineNum?: number
}

const PROFIT = `${ERP}EnterpriseProfit/`

/** It comes as a text, and goes back as one. */
export async function fetchProfit(beginDate: string, endDate: string): Promise<ProfitItem[]> {
  const query = { beginDate, endDate, dateType: '0', check: 'N' }
  return JSON.parse((await askString(`${PROFIT}selectEnterpriseProfit.html`, query, busy)) || '[]')
}

/** Keeps which items count. */
export const saveProfitItems = (items: readonly ProfitItem[]) =>
  ask(`${PROFIT}insertEnterpriseProfit.html`, { templateContext: JSON.stringify(items) }, busy)
