import { computed, onScopeDispose, ref } from 'vue'
import { ServerFailure } from '@/common/request'
import { isPhone } from '@/domain/phone'
import { toast } from '@/platform/feedback'

const FIRST = '发送验证码'
const SENDING = '正在发送'
const AGAIN = '重新发送'
const WAIT = 60

/**
 * The button that sends a verification code and then waits a minute before it sends another. `send` answers false
 * when there was nobody to send to; `isEager` changes the text before the answer is there.
 */
export function useCodeButton(send: () => Promise<unknown>, { isEager = false } = {}) {
  const text = ref(FIRST)
  const isSend = ref(false)
  const isReady = computed(() => !isSend.value && (text.value === FIRST || text.value === AGAIN))
  let isAsking = false
  let timer: ReturnType<typeof setInterval> | undefined

  function countDown() {
    const start = Date.now()
    text.value = SENDING
    isSend.value = true
    timer = setInterval(() => {
      // By the clock: timers rest while the app is in the background.
      const left = WAIT - Math.floor((Date.now() - start + 50) / 1000)
      text.value = left > 0 ? `${left}s后重发` : AGAIN
      if (left > 0) return
      clearInterval(timer)
      isSend.value = false
    }, 1000)
  }
  onScopeDispose(() => clearInterval(timer))

  /** `check` tells the user what is missing; while the button counts, a tap does nothing at all. */
  async function tap(check: () => unknown = () => true) {
    if (!isReady.value || isAsking || !check()) return
    isAsking = true
    if (isEager) text.value = SENDING
    try {
      if ((await send()) === false) text.value = FIRST
      else countDown()
    } catch (error) {
      text.value = error instanceof ServerFailure ? FIRST : AGAIN
    } finally {
      isAsking = false
    }
  }

  return { text, isSend, tap }
}

/** Tells the user what is wrong with the number before a code goes out. */
export function checkPhoneForCode(phone: string) {
  if (isPhone(phone)) return true
  toast(phone.length === 11 ? '请输入有效手机号' : '请输入正确手机号')
  return false
}
