/*
 * Checks which bills remain for printing and how often the user is asked, with the answer to the
 * question given by each case.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { confirm } from '@/runtime/modal'
import { choosePrintable } from './batch'

vi.mock('@/runtime/modal')
vi.mock('./navigateToPrint')
// Calls are counted per case, so counts from the case before must go.
beforeEach(() => vi.clearAllMocks())

const orders = (...types: string[]) => types.map((billType, at) => ({ billNo: String(at), billType }))

test.each([
  ['fifteen bills', orders(...Array<string>(15).fill('XSY')), undefined, 15, 0],
  ['one too many', orders(...Array<string>(16).fill('XSY')), undefined, undefined, 0],
  ['without those that have no paper', orders('XSY', 'FOD', 'JOD', 'XTY'), true, 2, 1],
  ['not at all after a no', orders('XSY', 'FOD'), false, undefined, 1],
])('%s', async (_, bills, answer, count, questions) => {
  vi.mocked(confirm).mockResolvedValue(answer)
  // A refusal gives undefined here, which stays distinct from a length of 0.
  expect((await choosePrintable(bills))?.length).toBe(count)
  expect(confirm).toHaveBeenCalledTimes(questions)
})
