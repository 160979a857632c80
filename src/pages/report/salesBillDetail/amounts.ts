import type { SavedBill } from '@/api/bills'
import { num } from '@/domain/bill/units'

/** All that was owed has been collected since. */
export const isCleared = ({ arrearBalance, strikeDetailList }: SavedBill) =>
  num(arrearBalance) === 0 && !!strikeDetailList?.length
