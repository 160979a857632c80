import type { Choice } from '@/domain/choice'

/** What the files of customers are filtered by; the first is usual. */
export const STATES: readonly Choice[] = [
  { value: 'Y', text: '正常' },
  { value: 'N', text: '作废' },
  { value: '', text: '全部' },
]
/** Whether a price plan belongs to the customer. */
export const ASSIGNMENTS: readonly Choice[] = [
  { value: '', text: '全部' },
  { value: 'Y', text: '已对应' },
  { value: 'N', text: '未对应' },
]
export const REVIEWS: readonly Choice[] = [
  { value: '', text: '全部' },
  { value: 'Y', text: '已审核' },
  { value: 'N', text: '未审核' },
]
