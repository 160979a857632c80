import { countLines, type CountLine } from '@/domain/stocktaking'
import { readStored } from '@/platform/storage'
import { useKeptBill } from '@/use/keptBill'
import { keepCount, nextCount, type OwnCount } from './saving'

/** The count of one warehouse; each user has one. */
export interface CountSheet extends OwnCount {
  warehouseID?: string
  isOverOut?: string
  isOverInv?: string
  /** Lines that the goods list hasn't handed over yet. */
  counting?: readonly CountLine[]
  /** "functions": a new count; "report": one that the server had already. */
  from?: 'functions' | 'report'
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
}

const KEY = 'invInfo'

export const readSheet = () => readStored<CountSheet>(KEY) ?? {}
export const keepSheet = (sheet: CountSheet) => keepCount(KEY, sheet)

/** What was counted, also in a goods list that the phone has closed. */
export const linesOf = ({ counting, list = [] }: CountSheet) => counting ?? list

/**
 * On the sheet goods are corrected; the goods list only adds to them, and alone knows what it hasn't handed over yet.
 */
const settled = ({ counting: _, ...sheet }: CountSheet): CountSheet => ({
  ...sheet,
  list: countLines((sheet.list ?? []).map((line) => (line.isNotEdit ? line : { ...line, isNotEdit: true }))),
})

/** The count on screen; every change is kept. */
export function useSheet() {
  const { bill: sheet, ...kept } = useKeptBill<CountSheet>({
    ...{ record: KEY, read: () => readStored(KEY), keep: keepSheet, list: 'list', blank: {} },
    ...{ counted: settled, next: nextCount },
  })
  return { ...kept, sheet }
}
