/*
 * Runs the uploads against a mocked hosted page and a mocked `sendFile`, with toasts spied on to
 * count what the user is told. Opening the page starts a fresh `handed` list, which fills as the
 * records are handed over. A test waits for them with `isHanded`, then answers by index through
 * `answer` or `store`. Time is fake, so pauses and timeouts take no real waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as feedback from '@/platform/feedback'
import { openHostedPage, type HostedPageOptions } from '@/platform/hostedPage'
import { compressImage, type LocalFile } from '@/platform/media'
import { networkType } from '@/platform/network'
import { sendFile } from '@/platform/sendFile'
import { uploadImg, useUploads } from './upload'

vi.mock('@/platform/hostedPage')
vi.mock('@/platform/network')
vi.mock('@/platform/sendFile')
vi.mock('@/platform/media', () => ({
  compressImage: vi.fn(async (file) => file),
  toDataUrl: async () => 'data:image/jpeg;base64,AA==',
}))
/**
 * Holds the handler registered last, that of the newest `useUploads`.
 */
let closePage = () => {}
vi.mock('@/runtime/page', () => ({ onUnload: (fn: () => void) => (closePage = fn) }))

const toast = vi.spyOn(feedback, 'toast')
const file = (name: string, type = 'image/jpeg', size = 1) =>
  ({ name, blob: { type, size }, url: '' }) as unknown as LocalFile
const photos = ['1.jpg', `it's "2".jpg`, '3.jpg'].map((name) => file(name))

/** The hosted upload page, newest opening: what it was handed, and its answers by the place of the file. */
let handed: { apiKey: string; fileName: string }[]
let page: HostedPageOptions
let load: 'onLoad' | 'onError'
/**
 * The key has a random part, so it is read back from the record that was handed over.
 */
const answer = (index: number, status: number, rest: object = {}) =>
  page.onMessage!({ type: 'upload', apiKey: handed[index]!.apiKey, status, ...rest })
const store = (index: number) => answer(index, 200, { data: { url: `/${handed[index]!.fileName}` } })
const isHanded = (count: number) => vi.waitFor(() => expect(handed).toHaveLength(count))

beforeEach(() => {
  vi.useFakeTimers()
  toast.mockClear()
  load = 'onLoad'
  vi.mocked(networkType).mockResolvedValue('wifi')
  vi.mocked(openHostedPage).mockImplementation((options) => {
    page = options
    handed = []
    queueMicrotask(() => options[load]!())
    return { call: (_, text) => !!handed.push(JSON.parse(text as string)), setShown() {}, close() {} }
  })
})
afterEach(() => vi.useRealTimers())

test('one failure among three is told once, and the next try gives exactly three addresses', async () => {
  const { uploadAll } = useUploads()
  const first = uploadAll(photos)
  // Attached before anything fails, so that the rejection is never left without a handler.
  const failed = expect(first).rejects.toThrow()
  await isHanded(3)
  store(0)
  answer(1, 500, { message: '上传失败' })
  answer(2, 500, { message: '上传失败' })
  await failed
  expect(toast.mock.calls).toEqual([['上传失败']])

  const second = uploadAll(photos)
  await isHanded(3)
  for (const index of [1, 2, 0]) {
    store(index)
    // Lets this address be added before the next upload finishes: the result follows the order of
    // finishing, 1, 2, 0.
    await vi.advanceTimersByTimeAsync(1)
  }
  expect(await second).toEqual([`/it's "2".jpg`, '/3.jpg', '/1.jpg'])
})

test('with three attempts only the last failure is told', async () => {
  const failed = expect(useUploads().uploadAll(photos.slice(0, 1), undefined, 3)).rejects.toThrow()
  for (const told of [0, 0, 1]) {
    await isHanded(1)
    answer(0, 500, { message: '上传失败' })
    await vi.advanceTimersByTimeAsync(1)
    expect(toast).toHaveBeenCalledTimes(told)
    // Passes the pause before the next attempt. Without it `isHanded(1)` would still be content
    // with the record of the failed one.
    await vi.advanceTimersByTimeAsync(800)
  }
  await failed
})

const NO_ANSWER = '当前网络异常，请检查网络确认正常后再重新上传'
/**
 * The limit itself, 104,960,000 bytes, still passes; one byte more is refused.
 */
const LIMIT = 102_500 * 1024
// The file is given by a function that runs inside the test, so what it changes in the mocks comes
// after `beforeEach`.
test.each<[string, string | undefined, () => LocalFile, (() => unknown)?]>([
  ['a broken picture', '图片压缩失败', () => (vi.mocked(compressImage).mockRejectedValueOnce(0), photos[0]!)],
  ['too large a video', '视频过大， 请压缩后上传', () => file('a.mp4', 'video/mp4', LIMIT + 1)],
  ['the largest video', undefined, () => file('a.mp4', 'video/mp4', LIMIT), () => store(0)],
  ['progress without an end', NO_ANSWER, () => photos[0]!, () => answer(0, 100, { data: { progress: 99 } })],
  ['an upload page out of reach', NO_ANSWER, () => ((load = 'onError'), photos[0]!)],
])('%s', async (_, message, given, then) => {
  const result = useUploads()
    .uploadAll([given()])
    .catch(() => 'failed')
  if (then) {
    await isHanded(1)
    then()
    // Progress of 99 settles nothing, so only the timeout after these 60 seconds ends that upload.
    await vi.advanceTimersByTimeAsync(60_000)
  }
  expect(await result).toEqual(message ? 'failed' : ['/a.mp4'])
  expect(toast.mock.calls).toEqual(message ? [[message]] : [])
})

test('closing the page gives the upload up without a word', async () => {
  const upload = expect(useUploads().uploadAll(photos)).rejects.toThrow('closed')
  // Wins the race in `uploadAll` with an error that is rethrown before any toast.
  closePage()
  await upload
  expect(toast).not.toHaveBeenCalled()
})

// Here `uploadImg` goes through `sendFile`. The file is a video, so the words for ERROR and 500
// speak of one; an error without words for the user is told as NO_ANSWER.
test.each([
  [200, '{"code":"SUCCESS","result":"/a.mp4"}', undefined],
  [200, '{"code":"ERROR"}', '视频过大，请压缩后上传'],
  [200, '', NO_ANSWER],
  [404, '', '系统出现404，请联系管理员'],
  [500, '', '视频格式错误，请稍后再试'],
])('the older way answers %i %s', async (status, text, message) => {
  vi.mocked(sendFile).mockResolvedValue({ status, text })
  expect(await uploadImg(file('a.mp4', 'video/mp4')).catch(() => 'failed')).toBe(
    message ? 'failed' : '/a.mp4',
  )
  expect(toast.mock.calls).toEqual(message ? [[message]] : [])
})
