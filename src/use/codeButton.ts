import { computed, onScopeDispose, ref } from 'vue'
import { ServerFailure } from '@/common/request'
import { isPhone } from '@/domain/phone'
import { toast } from '@/platform/feedback'

const WAIT = 60

interface Words {
  first: string
  sending: string
  left(seconds: number): string
  again: string
  /** What a tap says while the button counts; else it does nothing at all. */
  counting?: string
}
const WORDS: Words = {
  first: '发送验证码',
  sending: '正在发送',
  left: (seconds) => `${seconds}s后重发`,
  again: '重新发送',
}

/**
 * The button that sends a verification code and then waits a minute before it sends another. `send` answers false
 * when there was nobody to send to; `isEager` changes the text before the answer is there.
 */
export function useCodeButton(send: () => Promise<unknown>, { isEager = false, words = WORDS } = {}) {
  const text = ref(words.first)
  const isSend = ref(false)
  const isReady = computed(() => !isSend.value && [words.first, words.again].includes(text.value))
  let isAsking = false
  let timer: ReturnType<typeof setInterval> | undefined

  function countDown() {
    const start = Date.now()
    text.value = words.sending
    isSend.value = true
    timer = setInterval(() => {
      // By the clock: timers rest while the app is in the background.
      const left = WAIT - Math.floor((Date.now() - start + 50) / 1000)
      text.value = left > 0 ? words.left(left) : words.again
      if (left > 0) return
      clearInterval(timer)
      isSend.value = false
    }, 1000)
  }
  onScopeDispose(() => clearInterval(timer))

  /** `check` tells the user what is missing. */
  async function tap(check: () => unknown = () => true) {
    if (isAsking || (!isReady.value && !words.counting) || !check()) return
    if (!isReady.value) return toast(words.counting!)
    isAsking = true
    if (isEager) text.value = words.sending
    try {
      if ((await send()) === false) text.value = words.first
      else countDown()
    } catch (error) {
      text.value = error instanceof ServerFailure ? words.first : words.again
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
