/*
 * Runs `useBill` against a server that is nothing but the variable `billStatus`: `load` reads it,
 * and an operation's `run` changes it. The page, the modal and the feedback are mocked, so the
 * tests judge an operation by the bill left in `value`, by what `emit` told the opener and by
 * whether `close` was called. Each test begins with status "B" on the server.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ServerFailure } from '@/common/request'
import { toast } from '@/platform/feedback'
import { onAppEvent } from '@/runtime/appEvents'
import { confirm } from '@/runtime/modal'
import { usePage } from '@/runtime/page'
import { useBill, type Operation } from './bill'

vi.mock('@/platform/feedback')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/page')

const emit = vi.fn()
const close = vi.fn()
/** The status on the server. */
let billStatus = 'B'
const load = vi.fn(async () => ({ billStatus }))
/**
 * Stands for an unknown outcome, after which `attempt` has to read the bill again, whereas
 * `refused` is a definite answer of the server.
 */
const lost = new TypeError('Failed to fetch')
const refused = new ServerFailure({ code: 1, message: '不能红冲', data: null })

beforeEach(() => {
  vi.useFakeTimers()
  // Clears the recorded calls only; `load` keeps its implementation.
  vi.clearAllMocks()
  billStatus = 'B'
  vi.mocked(usePage).mockReturnValue({ channel: { emit }, close } as unknown as ReturnType<typeof usePage>)
  // Confirms at once and waits for `run`, so `operate` returns only when the operation has been
  // through.
  vi.mocked(confirm).mockImplementation(async ({ run }) => {
    await run?.()
    return true
  })
  // Vitest runs a function returned from `beforeEach` as the cleanup after each test.
  return () => vi.useRealTimers()
})

/**
 * Reads the bill first, since an operation compares the status before and after. By default `run`
 * moves it from "B" to "C".
 */
async function openedWith(operation: Partial<Operation<object>>) {
  const run = vi.fn(async () => void (billStatus = 'C'))
  const bill = useBill({ load, operations: { 红冲: { ask: '？', run, ...operation } } })
  await bill.reload()
  return bill
}

test('a change is told to the opener and the pages below, and the page closes', async () => {
  const renewed = vi.fn()
  onAppEvent('updateSign', renewed)
  const bill = await openedWith({})
  await bill.operate('红冲')
  expect(emit).toHaveBeenCalledExactlyOnceWith('uploadPage')
  expect(renewed).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledWith('操作成功')
  vi.runAllTimers()
  expect(close).toHaveBeenCalledWith(1)
})

test('whoever goes on with a copy leaves the bill below as it is now', async () => {
  const copy = vi.fn()
  const bill = await openedWith({ then: copy })
  await bill.operate('红冲')
  expect(copy).toHaveBeenCalledOnce()
  expect(bill.value).toEqual({ billStatus: 'C' })
})

// With "B" before and after, `catchUp` finds no difference and tells nobody; with "D" it tells the
// opener once. The page stays in both cases.
test.each([
  ['and changes nothing', 'B', 0],
  ['because somebody else was faster, which is told', 'D', 1],
])('an operation is refused %s', async (_, status, told) => {
  const bill = await openedWith({
    async run() {
      billStatus = status
      throw refused
    },
  })
  await bill.operate('红冲')
  // `attempt` doesn't wait for `catchUp`, so its pending promises have to be worked off before the
  // bill is checked.
  await vi.runAllTimersAsync()
  expect(bill.value).toEqual({ billStatus: status })
  expect([emit, close].map((call) => call.mock.calls.length)).toEqual([told, 0])
})

test.each([
  ['done all the same', 'C', 1],
  ['not done', 'B', 0],
])('after a lost answer the bill tells that it was %s', async (_, status, back) => {
  const done = vi.fn()
  const bill = await openedWith({
    done,
    async run() {
      billStatus = status
      throw lost
    },
  })
  await bill.operate('红冲')
  vi.runAllTimers()
  expect(bill.value).toEqual({ billStatus: status })
  // Told in both cases, because `read` tells whenever it clears up an unclear outcome.
  expect(emit).toHaveBeenCalledWith('uploadPage')
  expect([done, close].map((call) => call.mock.calls.length)).toEqual([back, back])
})

test('what became of an operation has to be known before the next one', async () => {
  const bill = await openedWith({ run: () => Promise.reject(lost) })
  // The first failure meets the reading within `attempt`, the second the first `isClear`; the next
  // `isClear` gets an answer again.
  load.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  await bill.operate('红冲')
  expect(bill.state).toBe('failed')
  expect(await bill.isClear()).toBe(false)
  expect(await bill.isClear()).toBe(true)
})

test('a late answer takes no newer one away', async () => {
  const bill = useBill({ load })
  let answerLate = (_: { billStatus: string }) => {}
  // Holds back the answer to question 1 until question 2 has been answered; `read` then drops it
  // because its number is no longer the latest.
  load.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  const first = bill.reload()
  await bill.reload()
  answerLate({ billStatus: 'old' })
  await first
  expect(bill.value).toEqual({ billStatus: 'B' })
})
