import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, removeStored } from '@/platform/storage'
import { hasPage, navigateTo } from '@/runtime/navigation'
import { TAPS } from './taps'

vi.mock('@/runtime/navigation')
const opened = { emit: vi.fn(), on: vi.fn(), onClose: vi.fn() }
const opener = { emit: vi.fn(), on: vi.fn(), onClose: vi.fn() }
const SHOP = { id: '7', customerName: '好邻居' }
const RECORDS = ['orderList', 'billList', 'borrowList', 'borrowInfo', 'contractInfo', 'entryInfo']

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(navigateTo).mockResolvedValue(opened)
  removeStored(...RECORDS)
})

test.each([
  [4, 'customerInfo', { data: [{ value: '7', text: '好邻居' }] }],
  [5, 'uploadPageTwo', { data: '好邻居', id: '7' }],
  [11, 'customerInfo', { data: { id: '7', name: '好邻居' } }],
])('order=%s hands the shop back as its opener reads it', async (order, event, answer) => {
  await TAPS[order]!(SHOP, opener)
  expect(opener.emit).toHaveBeenCalledWith(event, answer)
})

test('an unfinished bill is not touched: it hears of its customer itself', async () => {
  await TAPS[14]!(SHOP, opener)
  expect(opened.emit).toHaveBeenCalledWith('uploadPageTwo', { data: '好邻居', id: '7' })
  expect(readStored('entryInfo')).toBeUndefined()
})

test.each([
  ['begin anew with their functions', true, 5],
  ['stay as they are while a function has no page', false, 0],
])('carts %s', async (_, isThere, count) => {
  vi.mocked(hasPage).mockReturnValue(isThere)
  for (const order of [2, 6, 7, 9]) await TAPS[order]!(SHOP, opener)
  expect(RECORDS.filter((key) => readStored(key))).toHaveLength(count)
})
