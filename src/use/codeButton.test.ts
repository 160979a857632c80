/*
 * Drives the code button through sending, its minute of waiting and failed sendings, then checks
 * the words for wrong phone numbers. Timers and clock are both faked, because the button ticks by
 * an interval but counts by the clock; a test can therefore move one without the other.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { ServerFailure } from '@/common/request'
import { toastText } from '@/platform/feedback'
import { checkPhoneForCode, useCodeButton } from './codeButton'

const send = vi.fn<() => Promise<unknown>>()
let button: ReturnType<typeof useCodeButton>
/**
 * The button clears its timer when its scope ends, so it has to be created inside one.
 */
const scope = effectScope()

beforeEach(() => {
  vi.useFakeTimers()
  send.mockReset().mockResolvedValue(undefined)
  button = scope.run(() => useCodeButton(send))!
})
afterEach(() => void vi.useRealTimers())

test('a sent code is followed by a minute without another', async () => {
  // Two quick taps are one message.
  await Promise.all([button.tap(), button.tap()])
  const check = vi.fn()
  const shown: Record<number, string> = {}
  for (let second = 0; second <= 60; second++) {
    shown[second] = button.text.value
    // A tap during the countdown must end before `check` runs, or the user would be told of
    // missing input for nothing.
    if (second < 60) await button.tap(check)
    await vi.advanceTimersByTimeAsync(1000)
  }
  // The text is noted before the clock moves on. After one second 60 - 1 leaves 59; after sixty
  // nothing is left and the button is ready.
  expect(shown).toMatchObject({ 0: '正在发送', 1: '59s后重发', 59: '1s后重发', 60: '重新发送' })
  expect(send).toHaveBeenCalledTimes(1)
  expect(check).not.toHaveBeenCalled()

  await button.tap()
  expect(send).toHaveBeenCalledTimes(2)
})

test('the minute goes on while the app sleeps', async () => {
  await button.tap()
  vi.setSystemTime(Date.now() + 90_000)
  // A single tick sees 91 seconds gone, so the countdown ends at once instead of going on from 59.
  await vi.advanceTimersByTimeAsync(1000)
  expect([button.text.value, button.isSend.value]).toEqual(['重新发送', false])
})

test.each([
  ['refused', new ServerFailure({ code: 1, data: undefined }), '发送验证码'],
  ['lost', new Error('time-out'), '重新发送'],
])('a code that was %s can be asked for again at once', async (_, error, text) => {
  send.mockRejectedValueOnce(error)
  await button.tap()
  expect(button.text.value).toBe(text)
  await button.tap()
  expect(button.text.value).toBe('正在发送')
})

test.each([
  ['', '请输入正确手机号'],
  ['1380000000', '请输入正确手机号'],
  ['23800000001', '请输入有效手机号'],
  ['1380000000a', '请输入有效手机号'],
  ['13800000001', ''],
])('the number "%s" is answered with "%s"', (phone, problem) => {
  // Emptied first, since a valid number shows no toast and an older text would remain.
  toastText.value = ''
  expect(checkPhoneForCode(phone)).toBe(!problem)
  expect(toastText.value).toBe(problem)
})
