/*
 * Checks that goods left in the cart from one shop are offered under that shop's name on a visit
 * to the next, and that declining them empties the cart.
 */
import { expect, test, vi } from 'vitest'
import { confirm } from '@/runtime/modal'
import { chooseShop } from '@/store/visit'
import { readCart, writeCart } from '@/use/classic/cart'
import { CART, mayPickGoods } from './goodsCart'

vi.mock('@/runtime/modal')

test('goods that were picked for one shop are offered at another one with its name', async () => {
  chooseShop({ id: '7', customerName: '好邻居' })
  expect(await mayPickGoods()).toBe(true)
  writeCart(CART, { list: [{ itemID: '1', itemName: '啤酒' }] })

  chooseShop({ id: '8', customerName: '惠民批发部' })
  // False means picking anew, so the answer is still true; only undefined makes mayPickGoods
  // answer false.
  vi.mocked(confirm).mockResolvedValueOnce(false)
  expect(await mayPickGoods()).toBe(true)
  expect(vi.mocked(confirm).mock.lastCall![0].text).toContain('好邻居')
  expect(readCart(CART)).toEqual([])
})
