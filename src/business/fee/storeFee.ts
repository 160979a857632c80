import { listFeeTypes, type SavedFee } from '@/api/fees'
import { getAddDate, getNowFormatDate, type DateRange } from '@/domain/dates'
import { pause } from '@/platform/feedback'
import { useChoices } from '@/use/choices'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'

/** What all fees for shops have in common, whether they are paid in money, with debts or in goods. */

const MENU = 72

/** Where fees are noted that were sent and had no answer. Their forms are kept nowhere. */
export const UNANSWERED_FEES = 'unansweredFees'

export const useStoreFeeTypes = () => useChoices('费用类型', () => listFeeTypes(6003))

/** Since yesterday; a form that was emptied begins with today. */
export const usualPeriod = (isEmptied = false, now = new Date()): DateRange => [
  getAddDate(isEmptied ? 0 : -1, now),
  getNowFormatDate(now),
]

/** The days of a saved fee, "2024-05-01至2024-05-31". */
export function savedPeriod(text?: string): DateRange | undefined {
  const [start, end] = text?.split('至') ?? []
  return start && end ? [start, end] : undefined
}

interface StoreFee extends Omit<Parameters<typeof useSubmit<SavedFee>>[0], 'leave'> {
  payType(): 'A' | 'B' | 'C'
  /** So many pages close in the end, the one that prints included. */
  delta: number
}

/** Sends the fee once, and prints it for whoever may. */
export function useStoreFee({ payType, delta, ...page }: StoreFee) {
  const rights = askRights(MENU)
  return useSubmit<SavedFee>({
    ...page,
    async leave({ billNo, billType }) {
      await pause()
      const printType = await printTypeAfterSave(rights, '9')
      await navigateToPrint({ billNo, billType: billType + payType(), delta, printType })
    },
  })
}
