import { expect, test, vi } from 'vitest'
import { fetchPayMethod, saveOrder } from '@/api/salesOrders'
import { NotSent } from '@/common/request'
import { counted } from '@/domain/classic/cart'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { writeStored } from '@/platform/storage'
import { openOverlay } from '@/runtime/overlay'
import type { CountedCart } from '@/use/classic/cart'
import { useNewOrder } from './newOrder'
import type { OrderNotes } from './order'

vi.mock('@/api/salesOrders')
vi.mock('@/runtime/overlay')
vi.mock('@/runtime/page', () => ({
  usePage: () => ({ channel: {} }),
  onBackPress() {},
  onUnload() {},
  useLock() {},
}))
vi.mock('@/api/menus')
vi.mock('@/use/upload', () => ({ useUploads: () => ({ storePhotos: async () => [] }) }))

test.each([
  ['what the user has chosen stands', 'A', 'A'],
  ['otherwise he pays as usual', undefined, 'C'],
] as const)("the customer's way of paying is read late: %s", async (_, chosen, sent) => {
  writeStored('power', { enterpriseVersion: 102 })
  vi.mocked(saveOrder).mockRejectedValue(new NotSent())
  let tell!: (method: string) => void
  const usual = new Promise<string>((resolve) => (tell = resolve))
  vi.mocked(fetchPayMethod).mockReturnValue(usual)
  vi.mocked(openOverlay).mockImplementation(async (_, { notes }: any) => {
    if (chosen) (notes as OrderNotes).payType = chosen
    tell('C')
    await usual
    return true
  })
  const cart = counted([{ itemID: '1', itemName: '啤酒', salUnitQty: 1, amt: 30 }])
  const bill = { cart: { value: cart }, list: { value: cart.list } } as CountedCart
  const head = { customerID: '7', billType: 'XSY' }
  await useNewOrder({ head, kind: CLASSIC_KINDS.salesOrder[0]!, bill }).submit()
  expect(vi.mocked(saveOrder).mock.lastCall![0]).toMatchObject({ payType: sent })
})
