import { useUnansweredIn } from './unanswered'

/** What was sent for an order without an answer. */
export const unansweredOrder = (billNo: string) => useUnansweredIn('unansweredReceipts', () => billNo)
