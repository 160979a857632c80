import { quotedIds } from '@/domain/quotedIds'
import { readFilter, type FilterAnswer, type ReadFilter } from '@/domain/reportFilter'

/** Transfers that somebody has written, unlike those that come from orders and returns. */
const WRITTEN = 'N'

/** What the report is asked with when it opens. Who comes from the work-bench looks at written transfers. */
export function firstFilter(isWorkBench: boolean) {
  const types = isWorkBench ? [WRITTEN] : []
  const chosen = { isOrderMove: types, ...(isWorkBench && { moveType: 'A' }) }
  return { fields: { isOrderMove: quotedIds(types), moveType: isWorkBench ? 'A' : '' }, chosen }
}

/** The filter page names the ticked ways itself; without one all are meant. */
export const readMoveFilter =
  (isWorkBench: boolean) =>
  ({ isOrderMove, ...others }: FilterAnswer): ReadFilter => {
    const read = readFilter(others)
    const first = firstFilter(isWorkBench)
    const { selected = [], submitText = '', word } = isOrderMove ?? {}
    const types = [...selected]
    return {
      ...read,
      fields: { ...first.fields, ...read.fields, isOrderMove: quotedIds(types) },
      chosen: { ...first.chosen, ...read.chosen, isOrderMove: types },
      summary: read.summary + (word ? `${submitText}：${word}； ` : ''),
    }
  }
