/*
 * Takes a bill with one head and two carts through beginning, copying and taking up again, on
 * stored data and with the question to the user mocked. Before each test the first cart holds a
 * line and the second none. stored() shows the head and both lists together, so an expectation
 * also catches a change in the part that should have stayed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { headedBill } from './headedBill'

const user = vi.hoisted(() => ({ confirm: vi.fn() }))
vi.mock('@/runtime/modal', () => user)

interface Head {
  type?: number
  billType?: string
  warehouseID?: string
  warehouseName?: string
}
const CARTS = ['purchaseStockList', 'purchaseReturnList']
const bill = headedBill<Head>('purchaseInfo', CARTS, ['billType', 'warehouseID'])
const HEAD = { billType: 'CGD', warehouseID: '401' }
const LINES = [{ itemID: '1', itemName: '啤酒' }]
const stored = () => [readStored('purchaseInfo'), ...CARTS.map((cart) => readStored<any>(cart)?.list ?? [])]

beforeEach(() => {
  user.confirm.mockReset()
  // Writing the carts anew leaves this note alone, and with it place() would ask about lines it
  // may otherwise replace.
  removeStored('purchaseStockListUnanswered')
  writeStored('purchaseInfo', HEAD)
  writeStored('purchaseStockList', { list: LINES })
  writeStored('purchaseReturnList', { list: [] })
})

test('an unfinished bill waits, and gives way to another one only with consent', async () => {
  expect(bill.takeUp()).toEqual(HEAD)
  // The number 401 and the string '401' are the same id, and warehouseName is no part of the
  // identity, so this is still the same bill.
  expect(await bill.begin({ ...HEAD, warehouseID: 401 as never, warehouseName: '总仓' })).toBe(true)
  expect(user.confirm).not.toHaveBeenCalled()

  const other = { ...HEAD, billType: 'CGT' }
  user.confirm.mockResolvedValueOnce(false)
  expect(await bill.begin(other)).toBe(false)
  expect(stored()[1]).toEqual(LINES)
  user.confirm.mockResolvedValueOnce(true)
  expect(await bill.begin(other)).toBe(true)
  expect(stored()).toEqual([other, [], []])
})

test('a copy asks before the saved bill is undone, and replaces nothing when that is refused', async () => {
  const copy = { ...HEAD, billType: 'CGT', type: 2 }
  const undo = vi.fn()
  // A question that ends without an answer counts as a no.
  user.confirm.mockResolvedValueOnce(undefined)
  expect(await bill.place(copy, CARTS[1]!, LINES, undo)).toBe(false)
  expect(undo).not.toHaveBeenCalled()

  user.confirm.mockResolvedValue(true)
  undo.mockRejectedValueOnce(new Error('refused'))
  await expect(bill.place(copy, CARTS[1]!, LINES, undo)).rejects.toThrow()
  // place() waits for undo before it empties anything, so a failure there leaves head and lines as
  // they were.
  expect(stored()).toEqual([HEAD, LINES, []])
  expect(await bill.place(copy, CARTS[1]!, LINES, undo)).toBe(true)
  expect(stored()).toEqual([copy, [], LINES])
})

test('what is left of a copy is dropped, unless it may have been saved', async () => {
  writeStored('purchaseInfo', { ...HEAD, type: 2 })
  expect(await bill.place({ type: 2 }, CARTS[0]!, LINES)).toBe(true)
  expect(user.confirm).not.toHaveBeenCalled()
  writeStored('purchaseStockListUnanswered', '￥30')
  expect(await bill.place({ type: 2 }, CARTS[0]!, LINES)).toBe(false)
  // The head placed above has type 2, so takeUp() removes it and empties both carts.
  expect(bill.takeUp()).toBeUndefined()
  expect(stored()).toEqual([undefined, [], []])
})
