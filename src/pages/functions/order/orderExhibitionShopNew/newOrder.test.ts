import { expect, test, vi } from 'vitest'
import { fetchPayMethod, saveOrder } from '@/api/salesOrders'
import { NotSent, ServerFailure } from '@/common/request'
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

/**
 * A plain error counts as a lost request, after which the habit stays unknown; a `ServerFailure`
 * is an answer and leads to "A".
 */
const lost = () => Promise.reject(new Error('Lost'))
const answer = (method: string) => () => Promise.resolve(method)
test.each([
  ['as usual', [answer('C')], undefined, 'C'],
  ['as the user has chosen', [answer('C')], 'A', 'A'],
  ['as usual, which comes when asked for again', [lost, answer('C')], undefined, 'C'],
  ['as chosen, while nobody knows what is usual', [lost, lost], 'B', 'B'],
  [
    'in cash, where an older server refuses to tell',
    [() => Promise.reject(new ServerFailure({ code: 1, data: null }))],
    undefined,
    'A',
  ],
] as const)('the customer pays %s', async (_, answers, chosen, sent) => {
  // The habit is fetched only where `hasMenuRights` accepts the stored power; otherwise "A" would
  // be taken without a request.
  writeStored('power', { enterpriseVersion: 102 })
  // Keeps `saved` from running, which would call `emit` on a channel that has none here.
  vi.mocked(saveOrder).mockRejectedValue(new NotSent())
  // Used up in order: the first answers the request made on opening, the second the one made when
  // the tap finds nothing known.
  for (const each of answers) vi.mocked(fetchPayMethod).mockImplementationOnce(each)
  vi.mocked(openOverlay).mockImplementation(async (_, props) => {
    const { notes } = props as { notes: OrderNotes }
    const isKnown = !answers.every((each) => each === lost)
    // The dialog must open without a choice only if every request was lost.
    expect(!!notes.payType).toBe(isKnown)
    if (chosen) notes.payType = chosen
    return true
  })
  const cart = counted([{ itemID: '1', itemName: '啤酒', salUnitQty: 1, amt: 30 }])
  const bill = { cart: { value: cart }, list: { value: cart.list } } as CountedCart
  const head = { customerID: '7', billType: 'XSY' }
  await useNewOrder({ head, kind: CLASSIC_KINDS.salesOrder[0]!, bill }).submit()
  // Calls pile up over the cases, so the last one is looked at.
  expect(vi.mocked(saveOrder).mock.lastCall![0]).toMatchObject({ payType: sent })
})
