import { computed, ref } from 'vue'
import { renewing } from '@/common/request'
import { toast } from '@/platform/feedback'
import { onBackPress, useLock, usePage } from '@/runtime/page'

interface Sending<A> {
  /** What the user reads after a good answer; the server may have said it. */
  success?: string | ((answer: A) => string)
  /** How long he may read it before the page closes. */
  pause?: number
  /** How many pages close then. With 0 the page stays, and may send again. */
  back?: number
  /** Goes elsewhere in place of closing pages. What was sent stays locked until the next page stands. */
  leave?(): unknown
  /** At once after a good answer: tells the opener, reads the record anew. */
  done?(answer: A): unknown
}

/**
 * Sends what has no draft: a form, or an operation on a bill. From the tap until the answer, and for good when the
 * page is about to close, a second tap sends nothing, and nobody can leave in another way.
 */
export function useSend<A = unknown>(usual: Sending<A> = {}) {
  const page = usePage()
  const state = ref<'ready' | 'sending' | 'leaving' | 'left'>('ready')
  onBackPress(() => state.value === 'sending' || state.value === 'leaving')
  useLock(() => state.value === 'leaving')

  /**
   * `call` answers false when there is nothing to send after all. Tells whether it worked; otherwise the user has
   * been told why not. `own`: what is different this time.
   */
  async function send(call: () => Promise<A | false>, own: Sending<A> = {}): Promise<boolean> {
    const {
      success = '保存成功',
      pause = 1200,
      back = 1,
      leave = () => page.close(back),
      done,
    } = { ...usual, ...own }
    if (state.value !== 'ready') return false
    state.value = 'sending'
    try {
      const answer = await call()
      if (answer === false) return false
      const text = typeof success === 'function' ? success(answer) : success
      if (text) toast(text)
      if (back > 0) {
        state.value = 'leaving'
        setTimeout(async () => {
          await leave()
          state.value = 'left'
        }, pause)
      }
      await renewing(() => done?.(answer))
      return true
    } catch {
      return false
    } finally {
      if (state.value === 'sending') state.value = 'ready'
    }
  }
  return { isBusy: computed(() => state.value !== 'ready'), send }
}
