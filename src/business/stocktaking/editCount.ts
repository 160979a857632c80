import type { CountLine } from '@/domain/stocktaking'
import { fetchOverlay } from '@/runtime/overlay'

interface Options {
  line: CountLine
  /** All lines of the count: none of their dates can be taken a second time. */
  lines: readonly CountLine[]
  warehouseID: string
}

/** Lets the user add to a count, or say of which production date the goods are; undefined when he closed it. */
export const editCount = (options: Options) =>
  fetchOverlay<CountLine>(() => import('./CountEditor.vue'), options)
