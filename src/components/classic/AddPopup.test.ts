/*
 * Mounts the popup with one goods and taps its last footer button three times, to see how the
 * answer of take decides whether a further tap counts.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { BEER } from '@/domain/classic/beer.fixture'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import AddPopup from './AddPopup.vue'

// The stub draws its slot in place, so the buttons can be found inside the mounted element.
vi.mock('@/components/AppPopup.vue', () => ({
  default: (_: object, { slots }: { slots: { default(): unknown } }) => slots.default(),
}))

test('a page can refuse a line while the popup stays open, and takes it once', async () => {
  const take = vi.fn().mockResolvedValueOnce(false)
  const goods = { ...BEER, salUnitQty: 1 }
  const page = document.createElement('div')
  createApp(AddPopup, { goods, kind: CLASSIC_KINDS.lentGoods[0], take }).mount(page)
  const confirm = [...page.querySelectorAll('footer button')].at(-1)!
  const tap = async () => {
    confirm.dispatchEvent(new Event('click'))
    // A timeout runs after the promises already settled, so the answer to one tap is dealt with
    // before the next.
    await new Promise((resolve) => setTimeout(resolve))
  }
  await tap()
  await tap()
  await tap()
  // The first call is refused, the second accepted, and the third tap no longer reaches take.
  expect(take).toHaveBeenCalledTimes(2)
  expect(take.mock.lastCall![0]).toMatchObject([{ itemID: '1', salUnitQty: 1, amt: 30 }])
})
