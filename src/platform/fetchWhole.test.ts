/*
 * Puts a stub in place of fetch and checks what fetchWhole asks the server for, how often and with
 * which cache mode. The module's map of files outlives each test, so every test needs file names
 * of its own; only the stub is reset in between.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchWhole } from './fetchWhole'

const answer = vi.fn<typeof fetch>()
vi.stubGlobal('fetch', answer)
beforeEach(() => void answer.mockReset())

/**
 * Made anew for each answer, since the body of a response can be read only once.
 */
const code = () => new Response('export {}', { headers: { 'content-type': 'text/javascript' } })
const page = () => new Response('<!doctype html>', { headers: { 'content-type': 'text/html' } })

test('a file comes once, also for two pages that ask at the same time', async () => {
  answer.mockImplementation(async () => code())
  await Promise.all([fetchWhole(['a.js', 'both.js']), fetchWhole(['b.js', 'both.js'])])
  await fetchWhole(['both.js'])
  expect(answer.mock.calls.map(([url]) => url)).toEqual(['/a.js', '/both.js', '/b.js'])
})

test('what the server does not know is asked for past what the browser has kept, and anew with each try', async () => {
  // Both count as missing, the refusal by its status and the page by its type, so one try uses up
  // both answers and fails.
  answer.mockResolvedValueOnce(new Response('', { status: 404 })).mockResolvedValueOnce(page())
  await expect(fetchWhole(['late.js'])).rejects.toThrow('/late.js')
  answer.mockResolvedValueOnce(page()).mockResolvedValueOnce(code())
  await fetchWhole(['late.js'])
  expect(answer.mock.calls.map(([, init]) => init?.cache)).toEqual([undefined, 'reload', undefined, 'reload'])
})

test('a request that stands still is given up, but not a slow one', async () => {
  vi.useFakeTimers()
  let push!: () => void
  answer.mockImplementation(async (_, init) => {
    const body = new ReadableStream({
      start(controller) {
        push = () => controller.enqueue(new Uint8Array(1))
        // The stub has to obey the signal itself; otherwise the pending read would never end.
        init!.signal!.addEventListener('abort', () => controller.error(new Error('given up')))
      },
    })
    return new Response(body, { headers: { 'content-type': 'text/javascript' } })
  })
  const end = vi.fn()
  void fetchWhole(['slow.js']).catch(end)
  // These are 40 seconds in all, but each piece starts the 15 seconds of patience anew.
  for (let i = 0; i < 4; i++) {
    await vi.advanceTimersByTimeAsync(10_000)
    push()
  }
  expect(end).not.toHaveBeenCalled()
  // The last piece came at 40 s, so patience ends at 55 s, within this step.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(end).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
