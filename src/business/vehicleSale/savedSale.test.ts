/*
 * Copies one saved sale twice, first with a failing price query and then with a working one, and
 * looks at the sale cart after each.
 */
import { expect, test, vi } from 'vitest'
import type { SavedBill } from '@/api/bills'
import { fetchEntryGoods } from '@/api/classicGoods'
import { fetchSoldGoods } from '@/api/vehicleSales'
import { BEER } from '@/domain/classic/beer.fixture'
import { navigateTo } from '@/runtime/navigation'
import { readCart } from '@/use/classic/cart'
import { copySale } from './savedSale'

vi.mock('@/api/bills')
vi.mock('@/api/classicGoods')
vi.mock('@/api/vehicleSales')
vi.mock('@/runtime/navigation')

test("what was promised to a customer costs today's price in a copy, or nothing is copied", async () => {
  // Promised goods are saved with prices of zero, so a copy that kept them would give them away.
  const free = { salUnitPrice: 0, midUnitPrice: 0, invUnitPrice: 0 }
  const promised = { ...BEER, ...free, isLargess: 'F', cashBillId: 'WLHS1', salUnitQty: 2 }
  vi.mocked(fetchSoldGoods).mockResolvedValue({ customerID: '7', salDetailList: [promised] })
  vi.mocked(navigateTo).mockResolvedValue({ emit: vi.fn(), on: vi.fn(), onClose: vi.fn() })
  const copy = () => copySale({ billNo: 'XSD1', billType: 'XSD' } as SavedBill)
  // Fails once only. Prices are fetched before the carts are filled, so the cart must still be
  // empty.
  vi.mocked(fetchEntryGoods).mockRejectedValueOnce(new Error())
  await expect(copy()).rejects.toThrow()
  expect(readCart('sale')).toEqual([])

  vi.mocked(fetchEntryGoods).mockResolvedValue({ ...BEER, salUnitPrice: 75 })
  await copy()
  // Two units at today's 75 make 150, and the line no longer counts as promised.
  expect(readCart('sale')).toMatchObject([{ isLargess: 'Z', salUnitQty: 2, amt: 150 }])
  expect(readCart('sale')[0]).not.toHaveProperty('cashBillId')
})
