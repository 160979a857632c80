/*
 * Checks when `beginBill` asks before it replaces an unfinished order, and what the storage holds
 * after each answer. Only the modal is mocked; the head and both carts are written and read
 * through the real storage functions.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, writeStored } from '@/platform/storage'
import { beginBill } from './beginBill'

const user = vi.hoisted(() => ({ confirm: vi.fn() }))
vi.mock('@/runtime/modal', () => user)

const HEAD = { userID: '1', customerID: '7', customerName: '好邻居', warehouseID: '401', billType: 'XSY' }
const LINES = { list: [{ itemID: '1', itemName: '啤酒' }] }

beforeEach(() => {
  // After the reset `confirm` answers undefined, which counts as a no.
  user.confirm.mockReset()
  writeStored('wareHouse', HEAD)
  writeStored('orderList', LINES)
  writeStored('billList', { list: [] })
})

// The number 7 equals the text "7" by `isSameId`, and `order` is not among the fields that are
// compared.
test('the same order goes on, however its ids are written', async () => {
  expect(await beginBill({ ...HEAD, customerID: 7 as never, order: 1 })).toBe(true)
  expect(user.confirm).not.toHaveBeenCalled()
  expect(readStored('orderList')).toEqual(LINES)
})

test('a copy takes the place of an order for the same only with consent', async () => {
  user.confirm.mockResolvedValueOnce(false)
  // The head is the same in every field; `isCopy` alone makes it a new bill.
  expect(await beginBill(HEAD, { isCopy: true })).toBe(false)
  expect(user.confirm.mock.lastCall![0].text).toMatch(/^好邻居有未提交的单据/)
  expect(readStored('orderList')).toEqual(LINES)
})

// A different customer or user brings the question that names the customer of the begun order; a
// different warehouse or bill type alone brings the one about the warehouse.
test.each([
  ['another customer', { customerID: '8' }, /^好邻居有未提交的单据/],
  ["a colleague's bill for the same customer", { userID: '2' }, /^好邻居有未提交的单据/],
  ['another warehouse', { warehouseID: '402' }, /^如需切换仓库/],
  ['a direct bill', { billType: 'XSD' }, /^如需切换仓库/],
])('an unfinished order gives way to %s only with consent', async (_, other, question) => {
  user.confirm.mockResolvedValueOnce(false)
  expect(await beginBill({ ...HEAD, ...other })).toBe(false)
  expect(user.confirm.mock.lastCall![0].text).toMatch(question)
  // A refusal comes before anything is written, so the same order can be tried again below with
  // consent.
  expect([readStored('wareHouse'), readStored('orderList')]).toEqual([HEAD, LINES])

  user.confirm.mockResolvedValueOnce(true)
  expect(await beginBill({ ...HEAD, ...other })).toBe(true)
  expect(readStored('wareHouse')).toMatchObject(other)
  expect(readStored('orderList')).toEqual({ list: [] })
})
