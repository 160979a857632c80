import type { ByBillType } from '../../bill/billType'
import { MODEL_ONLY } from '../layout'
import { BILLS } from './bills'
import { printCards, type Print } from './rows'
import { VISITS } from './visits'

/** The built-in layouts, for bill types that the enterprise has no model for. */
export const RECEIPTS: ByBillType<Print | undefined> = {
  ...MODEL_ONLY,
  ...BILLS,
  ...VISITS,
  /** Labels for goods: name, size and bar code. */
  SPDA(printer, receipt) {
    printCards(printer, receipt, ['^{0}', '^{1}', '^{2}', '#3{2?}', ''], receipt.lines)
  },
}
