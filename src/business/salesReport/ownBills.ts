import { readPower, readUser, readUserType } from '@/store/session'
import type { Choice } from '@/domain/choice'

/**
 * Who may see his own sales only, in the history (1) and in the summary of goods (2): then the report is about him,
 * whatever else is chosen.
 */
export function ownSalesman(mode: number): Choice[] | undefined {
  const user = readUser()
  const isLimited = mode > 0 && readUserType() !== '001' && readPower().isQueryOwnBillForZH === 'Y'
  return isLimited && user ? [{ value: user.id, text: user.userName }] : undefined
}
