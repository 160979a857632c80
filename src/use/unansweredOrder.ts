import { emitAppEvent } from '@/runtime/appEvents'
import { onUnload } from '@/runtime/page'
import { useUnansweredIn } from './unanswered'

/** What was sent for an order without an answer. */
export const unansweredOrder = (billNo: string) => useUnansweredIn('unansweredReceipts', () => billNo)

/**
 * The same for the page that sends it. Nobody may deliver it or sign for it again before the list has been
 * read anew.
 */
export function useUnansweredOrder(billNo: string) {
  const unanswered = unansweredOrder(billNo)
  onUnload(() => {
    if (unanswered.value) emitAppEvent('updateSign', { msg: '页面更新' })
  })
  return unanswered
}
