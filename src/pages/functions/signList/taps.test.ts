/*
 * Checks what a tap on a shop does for the rows of TAPS: handing the shop back, beginning a bill,
 * or noting a customer in storage. Navigation is mocked and storage is real, so the tests can
 * compare what was emitted with what was stored.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { TAPS } from './taps'

vi.mock('@/runtime/navigation')
const opened = { emit: vi.fn(), on: vi.fn(), onClose: vi.fn() }
/**
 * `& {}` strips the undefined that Partial adds, so that Parameters can take the second argument's
 * type. Just the two members used for handing a shop back are built.
 */
const page = { channel: { emit: vi.fn() }, close: vi.fn() } as unknown as Parameters<(typeof TAPS)[4] & {}>[1]
const SHOP = { id: '7', customerName: '好邻居' }
const RECORDS = ['orderList', 'billList', 'borrowList', 'borrowInfo', 'contractInfo', 'entryInfo']

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(navigateTo).mockResolvedValue(opened)
  // Without this, records of an earlier test would show up in the last one's filter.
  removeStored(...RECORDS)
})

test.each([
  [4, 'customerInfo', { data: [{ value: '7', text: '好邻居' }] }],
  [5, 'uploadPageTwo', { data: '好邻居', id: '7' }],
  [11, 'customerInfo', { data: { id: '7', name: '好邻居' } }],
])('order=%s hands the shop back as its opener reads it', async (order, event, answer) => {
  await TAPS[order]!(SHOP, page)
  expect(page.channel.emit).toHaveBeenCalledWith(event, answer)
  expect(page.close).toHaveBeenCalledOnce()
})

test('unfinished bills are not touched: their pages ask what becomes of them', async () => {
  const unfinished = { customerID: '8', list: [{ itemID: '1' }] }
  const bills = ['entryInfo', 'orderList', 'billList', 'borrowList']
  for (const key of bills) writeStored(key, unfinished)
  for (const order of [2, 6, 7, 14]) await TAPS[order]!(SHOP, page)
  // Comes from order 14 alone; the other three open their pages without this event.
  expect(opened.emit).toHaveBeenCalledWith('uploadPageTwo', { data: '好邻居', id: '7' })
  for (const key of bills) expect(readStored(key)).toEqual(unfinished)
})

test('lending and agreements find their customer in storage', async () => {
  for (const order of [7, 9]) await TAPS[order]!(SHOP, page)
  // The result follows the order of RECORDS, not of the taps. That borrowList is absent shows that
  // lending starts no bill here.
  expect(RECORDS.filter((key) => readStored(key))).toEqual(['borrowInfo', 'contractInfo'])
})
