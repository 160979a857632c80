/*
 * Joins a countdown button for codes with a check of the phone number. Both the check and the
 * sending read the number through phoneNow when they run, so an edit made in between counts.
 */
import { sendContactCode } from '@/api/freight'
import { isPhone } from '@/domain/phone'
import { showLoading, toast } from '@/platform/feedback'
import { useCodeButton } from '@/use/codeButton'

const first = '获取验证码'
const left = (seconds: number) => `${seconds}秒重新获取`
const words = { first, left, sending: left(60), again: first, counting: '倒计时结束后再发送' }

/** The button that sends a code to whom the other side will call. */
export function useContactCode(phoneNow: () => string) {
  const button = useCodeButton(
    async () => {
      const closeLoading = showLoading('正在获取验证码')
      // The loading sign closes on failure too, but a rejection leaves the function here, so the
      // toast below tells of success only.
      await sendContactCode(phoneNow()).finally(closeLoading)
      toast('验证码已发送')
    },
    { words },
  )
  const check = () => {
    const phone = phoneNow()
    if (!isPhone(phone)) toast(phone ? '请正确填写手机号' : '请填写手机号')
    return isPhone(phone)
  }
  return { text: button.text, send: () => button.tap(check) }
}
