/*
 * Takes a bill through useSubmit with the question, the page hooks and the uploads mocked: from
 * check and question through upload and send to saved and leave, or back to 'editing' after a
 * failure. The shared page object keeps unanswered between attempts, as a draft would, while each
 * useSubmit call starts with a state of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { NotSent, SessionLost } from '@/common/request'
import { onAppEvent } from '@/runtime/appEvents'
import { confirm } from '@/runtime/modal'
import { onUnload } from '@/runtime/page'
import { useSubmit } from './submit'

vi.mock('@/runtime/modal')
vi.mock('@/runtime/page')
const storePhotos = vi.hoisted(() => vi.fn(async (_photos: object[]): Promise<string[]> => []))
vi.mock('./upload', () => ({ useUploads: () => ({ storePhotos }) }))

const BILL = '幸福里 ￥12'
const page = {
  check: vi.fn(),
  describe: () => BILL,
  unanswered: ref<string>(),
  send: vi.fn(),
  saved: vi.fn(),
  leave: vi.fn(),
}

beforeEach(() => {
  // Brings storePhotos back to its empty list; undefined there would count as a failed upload, and
  // nothing would be sent. The ref is no mock and is emptied by hand.
  vi.resetAllMocks()
  page.unanswered.value = undefined
  vi.mocked(confirm).mockResolvedValue(true)
  page.send.mockResolvedValue({ code: 0, data: { ZHD: '1' } })
})

test('a bill is sent once, however often the button is tapped', async () => {
  const { submit, state } = useSubmit(page)
  // The first call sets 'asking' before it awaits anything, so the second finds the state changed.
  await Promise.all([submit(), submit()])
  await submit()
  expect(page.send).toHaveBeenCalledTimes(1)
  expect(page.saved).toHaveBeenCalledBefore(page.leave)
  expect(state.value).toBe('saved')
})

test.each([
  ['page has closed', () => vi.mocked(onUnload).mock.calls[0]![0](false)],
  ['bill has lost its lines', () => page.check.mockReturnValue('请添加商品')],
])('nothing is sent when the %s before the user answers', async (_, end) => {
  // The end comes while the question is open, after the first check has passed, so the yes meets
  // isClosed or a second check.
  vi.mocked(confirm).mockImplementation(async () => {
    end()
    return true
  })
  await useSubmit(page).submit()
  expect(page.send).not.toHaveBeenCalled()
})

const REFUSAL = { code: 'B1', data: null }
// The last value is what unanswered holds after two attempts. NotSent and SessionLost count as
// refusals and leave no note; { message: '502' } has no code and counts as a lost answer.
test.each([
  ['a refusal', () => page.send.mockResolvedValue(REFUSAL), undefined],
  ['no network', () => page.send.mockRejectedValue(new NotSent()), undefined],
  ['the end of the session', () => page.send.mockRejectedValue(new SessionLost(true)), undefined],
  ['a lost answer', () => page.send.mockRejectedValue(new Error('timeout')), BILL],
  ['an answer that is not the server’s', () => page.send.mockResolvedValue({ message: '502' }), BILL],
  // The first attempt may have taken the last of the stock.
  [
    'a refusal that follows a lost answer',
    () => page.send.mockRejectedValueOnce(new Error()).mockResolvedValue(REFUSAL),
    BILL,
  ],
])('after %s the bill stays and can be sent again', async (_, fail, unanswered) => {
  fail()
  await useSubmit(page).submit()
  await useSubmit(page).submit()
  expect(page.unanswered.value).toBe(unanswered)
  expect(page.saved).not.toHaveBeenCalled()

  page.send.mockResolvedValue({ code: 0, data: {} })
  // Drops the calls of the failed attempts but keeps the yes, so calls[0] below is the first
  // question of the third attempt.
  vi.mocked(confirm).mockClear()
  const { submit, state } = useSubmit(page)
  await submit()
  const [{ text }] = vi.mocked(confirm).mock.calls[0]!
  expect(text.includes(BILL)).toBe(!!unanswered)
  expect(state.value).toBe('saved')
})

// Only a refusal that came from the server renews the pages; NotSent is a refusal too, but nothing
// can have changed there.
test.each([
  ['a save', () => {}, 1],
  ['a lost answer', () => page.send.mockRejectedValue(new Error('timeout')), 1],
  ['a refusal, as a colleague may have been quicker', () => page.send.mockResolvedValue(REFUSAL), 1],
  ['a bill that never left the phone', () => page.send.mockRejectedValue(new NotSent()), 0],
])('pages that show bills read them anew after %s', async (_, end, times) => {
  const renewed = vi.fn()
  onAppEvent('updateSign', renewed)
  end()
  await useSubmit(page).submit()
  expect(renewed).toHaveBeenCalledTimes(times)
})

test('a failed upload sends nothing, and the next attempt sends what is chosen then', async () => {
  const { submit, state, photos } = useSubmit(page)
  photos.value = [{}, {}] as typeof photos.value
  storePhotos.mockRejectedValueOnce(new Error())
  await submit()
  expect([state.value, page.send.mock.calls.length]).toEqual(['editing', 0])

  // The photos live in this useSubmit, so it is used again. One is left, and a single 'url' shows
  // that the failed pair wasn't kept.
  photos.value = photos.value.slice(1)
  storePhotos.mockImplementation(async (files: object[]) => files.map(() => 'url'))
  await submit()
  expect(page.send).toHaveBeenCalledWith(['url'])
})
