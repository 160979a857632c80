/*
 * Checks when a stored meeting order goes on, is dropped or gives way, by reading the stored
 * records after each call; only the question to the user is mocked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, writeStored } from '@/platform/storage'
import { beginOrder, CART, readCustomer, takeUpOrder } from './order'

/**
 * Vitest moves vi.mock above the imports, so the mock it hands out has to be hoisted as well.
 */
const user = vi.hoisted(() => ({ confirm: vi.fn() }))
vi.mock('@/runtime/modal', () => user)

const MEETING = { text: '春季订货会', data: '31' }
const SHOP = { data: '好邻居', id: '7' }
const LINES = { list: [{ itemID: '1', itemName: '啤酒' }] }

beforeEach(() => {
  user.confirm.mockReset()
  writeStored('textData', MEETING)
  writeStored('variable', SHOP)
  writeStored(CART, LINES)
})

test('an unfinished order goes on; lines that belong to nobody go', () => {
  expect(takeUpOrder()).toEqual({ meeting: MEETING, customer: SHOP })
  writeStored('variable', undefined)
  expect(takeUpOrder()).toBeUndefined()
  expect(readStored(CART)).toBeUndefined()
})

test('it gives way to another customer only with consent', async () => {
  // The number 7 is the same customer as the stored '7', so the order goes on and nobody is asked.
  expect(await beginOrder(MEETING, { ...SHOP, id: 7 as never })).toBe(true)
  expect(user.confirm).not.toHaveBeenCalled()

  user.confirm.mockResolvedValueOnce(false)
  expect(await beginOrder(MEETING, { data: '阿珍', id: '8' })).toBe(false)
  expect([readCustomer().data, readStored(CART)]).toEqual([SHOP.data, LINES])

  user.confirm.mockResolvedValueOnce(true)
  expect(await beginOrder(MEETING, { data: '阿珍', id: '8' })).toBe(true)
  expect([readCustomer().data, readStored(CART)]).toEqual(['阿珍', undefined])
})
