/*
 * Checks when a lending bill that was begun goes on, when it gives way only after a question, and
 * when it goes unasked. Each test starts from a bill for shop 7 and warehouse 451 with one line in
 * the cart; the dialog is mocked, and its answer decides what becomes of them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, removeStored } from '@/platform/storage'
import { readCart, writeCart } from '@/use/classic/cart'
import { beginLending, CART, editLending, readLending, type LendingContext } from './begun'

/**
 * vi.mock is hoisted above the imports, so the object it returns has to be made by vi.hoisted; a
 * plain constant wouldn't exist yet.
 */
const user = vi.hoisted(() => ({ confirm: vi.fn() }))
vi.mock('@/runtime/modal', () => user)

const SHOP: LendingContext = { customerID: '7', customerName: '好邻居', warehouseID: '451', type: 1 }
const LINES = [{ itemID: '1', itemName: '啤酒' }]
const DRAFT: any = {
  id: '71',
  customerID: '8',
  warehouseID: '401',
  detailList: [{ itemID: '2', totalAmt: 5 }],
}

beforeEach(async () => {
  // A reset also drops queued answers, so none of them reaches the next test.
  user.confirm.mockReset()
  removeStored(CART, 'borrowInfo', 'borrowOwner')
  await beginLending(SHOP)
  writeCart(CART, { list: LINES })
})

test('a bill for the same shop and warehouse goes on, on whatever road', async () => {
  // The number 7 matches the stored '7'. A different type raises no question either, but is taken
  // over into the context.
  expect(await beginLending({ ...SHOP, customerID: 7 as never, type: 0 })).toBe(true)
  expect(user.confirm).not.toHaveBeenCalled()
  expect(readCart(CART)).toEqual(LINES)
  expect(readLending().type).toBe(0)
})

test.each([
  ['another shop', () => beginLending({ ...SHOP, customerID: '8' }), /^好邻居有未提交的单据/],
  ['another warehouse', () => beginLending({ ...SHOP, warehouseID: '452' }), /^如需切换仓库/],
  ['a draft', () => editLending(DRAFT), /^好邻居有未提交的单据/],
  [
    'a draft of its own shop',
    () => editLending({ ...DRAFT, customerID: '7', warehouseID: '451' }),
    /^好邻居有未提交的单据/,
  ],
])('it gives way to %s only with consent', async (_, begin, question) => {
  user.confirm.mockResolvedValueOnce(false)
  expect(await begin()).toBe(false)
  expect(user.confirm.mock.lastCall![0].text).toMatch(question)
  // A refusal has to leave both the lines and the context as they were, which also lets the second
  // attempt below start from the same state.
  expect([readCart(CART), readLending()]).toEqual([LINES, SHOP])
  user.confirm.mockResolvedValueOnce(true)
  expect(await begin()).toBe(true)
  expect(readCart(CART)).not.toEqual(LINES)
})

test('what is left of a changed draft goes unasked', async () => {
  user.confirm.mockResolvedValueOnce(true)
  await editLending(DRAFT)
  // The totalAmt of a draft's line lies in the cart as amt.
  expect(readCart(CART)).toMatchObject([{ itemID: '2', amt: 5 }])
  user.confirm.mockReset()
  expect(await beginLending({ ...SHOP, customerID: '8', warehouseID: '401' })).toBe(true)
  expect(user.confirm).not.toHaveBeenCalled()
  // Shop 8 and warehouse 401 are the draft's own, yet its lines don't go on: the cart is empty and
  // id 71 is gone from the context.
  expect([readCart(CART), readStored<LendingContext>('borrowInfo')!.id]).toEqual([[], undefined])
})
