import type { BillRef } from '@/domain/bill/billMenu'
import { typeHas, type BillType } from '@/domain/bill/billType'
import { openBill } from '@/use/openBill'

/** Fees and orders count their states differently. */
export function isStruck({ billType, billStatus }: BillRef) {
  const isOrder = typeHas(billType, 'XSY') || typeHas(billType, 'XTY')
  return !isOrder && billStatus === (typeHas(billType, 'FYD') ? 'D' : 'C')
}

/** To a report these are bills like all others, whatever page they have of their own. */
const GENERAL: readonly BillType[] = ['DBD', 'PKD', 'TZD', 'ZHD', 'DH']

export interface ReportSource {
  /** Whose rights hold, in place of the menu that was entered. */
  menuID?: string
  /** The list of old bills, or that of the day's payments. */
  from?: 'history' | 'daily'
}

export const openReportBill = (
  bill: BillRef,
  { menuID, from, changed }: ReportSource & { changed(): void },
) => openBill(bill, { general: GENERAL, menuID, preName: from, isHistory: from === 'history', changed })
