/*
 * Drives useCart against a mocked shop that can be slow or refuse, to see that typing, storing and
 * ordering don't disturb each other. Each test reads the cart first, because it has no lines until
 * then.
 */
import { expect, test, vi } from 'vitest'
import { shop } from '@/business/mall/shop'
import { confirm } from '@/runtime/modal'
import { useCart } from './cart'

vi.mock('@/runtime/modal')
// The mock has only these two calls; a test that removes a line would need removeFromCart as well.
vi.mock('@/business/mall/shop', () => ({ shop: { listCart: vi.fn(), changeQuantity: vi.fn() } }))

test('what is being typed stays while another line is stored', async () => {
  // Plays the shop's own record: the ids 0 and 1 are also the indexes, so a stored quantity shows
  // up in the next listCart.
  const quantities = [2, 2]
  vi.mocked(shop.listCart).mockImplementation(
    async () => quantities.map((quantity, id) => ({ id, quantity })) as never,
  )
  vi.mocked(shop.changeQuantity).mockImplementation(
    async (id, quantity) => void (quantities[id] = quantity) as never,
  )
  const cart = useCart()
  await cart.read()
  // Looked up anew each time, since storing and reading put new line objects in place of the old.
  const line = (at: number) => cart.lines.value[at]!
  cart.type(line(0), 5)
  cart.fieldLeft(line(0))
  cart.type(line(1), 10)
  await vi.waitFor(() => expect(line(0).quantity).toBe(5))
  expect([0, 1].map((at) => cart.quantityOf(line(at)))).toEqual([5, 10])

  // What the shop refuses is forgotten.
  vi.mocked(shop.changeQuantity).mockRejectedValueOnce(new Error('sold out'))
  cart.fieldLeft(line(1))
  await vi.waitFor(() => expect(cart.quantityOf(line(1))).toBe(2))
})

test('nothing is ordered before all quantities are stored', async () => {
  vi.mocked(shop.listCart).mockResolvedValue([0, 1].map((id) => ({ id, quantity: 1 })) as never)
  let refuse = () => {}
  // The first line's answer is held back and the second is taken at once, so the order must heed
  // the earlier refusal and not just the latest answer.
  vi.mocked(shop.changeQuantity)
    .mockReturnValueOnce(new Promise((_, reject) => (refuse = () => reject(new Error('sold out')))))
    .mockResolvedValue(undefined as never)
  const cart = useCart()
  await cart.read()
  // Has to follow read, which clears the ticks.
  cart.toggleAll()
  for (const line of cart.lines.value) {
    cart.type(line, 5)
    cart.fieldLeft(line)
  }
  const order = cart.toOrder()
  setTimeout(() => refuse())
  expect(await order).toBeUndefined()
})

test('an order does not wait while the user is asked whether a line goes', async () => {
  vi.mocked(shop.listCart).mockResolvedValue([{ id: 0, quantity: 1 }] as never)
  // This question is never answered, so an order that waited for it would run into the test's time
  // limit.
  vi.mocked(confirm).mockReturnValue(new Promise(() => {}))
  const cart = useCart()
  await cart.read()
  cart.toggleAll()
  const [line] = cart.lines.value
  cart.type(line!, 0)
  cart.fieldLeft(line!)
  expect(await cart.toOrder()).toBeUndefined()
  expect(confirm).toHaveBeenCalledOnce()
})

test('a quantity that was typed back leaves the field to the shop', async () => {
  let quantity = 1
  vi.mocked(shop.listCart).mockImplementation(async () => [{ id: 0, quantity }] as never)
  const cart = useCart()
  await cart.read()
  // Back at 1, the quantity equals the shop's, so fieldLeft stores nothing and drops what was
  // typed.
  for (const typed of [9, 1]) cart.type(cart.lines.value[0]!, typed)
  cart.fieldLeft(cart.lines.value[0]!)
  // If the typed 1 were still kept, quantityOf would go on giving 1 after this change.
  quantity = 2
  await cart.read()
  expect(cart.quantityOf(cart.lines.value[0]!)).toBe(2)
})
