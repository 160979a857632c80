/*
 * Mounts the card in a detached element, unfolds it and swaps its goods, to see when the figures
 * are asked for again and when they go.
 */
import { createApp, h, nextTick, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { listSaleTypeSums, type GoodsSales, type SalesQuery } from '@/api/salesReports'
import GoodsCard from './GoodsCard.vue'

vi.mock('@/api/salesReports')

test('unfolded figures are read anew with their goods, and belong to no other one', async () => {
  const goods = shallowRef({ itemID: '1', itemName: '水' } as GoodsSales)
  // The quantity is the number of calls so far, so 2箱 proves a second request.
  vi.mocked(listSaleTypeSums).mockImplementation(async () => [
    {
      billType: 'XSD',
      isLargess: 'Z',
      salQtyFormat: `${vi.mocked(listSaleTypeSums).mock.calls.length}箱`,
    } as never,
  ])
  const root = document.createElement('div')
  createApp(() => h(GoodsCard, { goods: goods.value, query: {} as SalesQuery })).mount(root)
  const settle = async () => {
    for (let ticks = 0; ticks < 5; ticks++) await nextTick()
    return root.textContent
  }
  root.querySelector<HTMLElement>('[aria-expanded]')!.click()
  expect(await settle()).toContain('正常 1箱')
  goods.value = { ...goods.value }
  expect(await settle()).toContain('正常 2箱')
  // The mock answers for whatever goods, so the missing word means that no figures are shown for
  // this one.
  goods.value = { ...goods.value, itemID: '2' }
  expect(await settle()).not.toContain('正常')
})
