/*
 * Replaces one cart line by another while the stock of both is still being asked for, and checks
 * that the late answer for the first doesn't land on the second.
 */
import { createApp, h, nextTick, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { BEER } from '@/domain/classic/beer.fixture'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import type { ClassicLine } from '@/domain/classic/line'
import CartLine from './CartLine.vue'

/**
 * Mock factories are hoisted above ordinary constants, so the object they hand out has to be
 * hoisted too.
 */
const server = vi.hoisted(() => ({ fetchEntryGoods: vi.fn() }))
vi.mock('@/api/classicGoods', () => server)
vi.mock('@/runtime/page', async (original) => ({ ...(await original<object>()), onHide() {} }))

test('a copied line that moves up is not told what the deleted one is like', async () => {
  const answers: Record<string, (goods: object) => void> = {}
  // Each request stays open until the test answers it by itemID, which puts the order of answers
  // in its hands.
  server.fetchEntryGoods.mockImplementation(
    ({ itemID }) => new Promise((resolve) => (answers[itemID] = resolve)),
  )
  const line = shallowRef<ClassicLine>({ ...BEER, keyValue: 'a' })
  const onChange = vi.fn((changed: ClassicLine) => void (line.value = changed))
  const common = { number: 1, kind: CLASSIC_KINDS.salesOrder[0]!, customerId: '7', copiedInto: {}, onChange }
  createApp(() => h(CartLine, { ...common, line: line.value, key: line.value.keyValue })).mount(
    document.createElement('div'),
  )

  line.value = { itemID: '2', itemName: '红酒', keyValue: 'b' }
  // The second line must be mounted and have asked before its answer can be given below.
  await nextTick()
  answers['1']!({ ...BEER, availableQty: 20 })
  answers['2']!({ itemID: '2', availableQty: 3 })
  await vi.waitFor(() => expect(line.value).toMatchObject({ itemName: '红酒', availableQty: 3 }))
  expect(onChange).toHaveBeenCalledOnce()
})
