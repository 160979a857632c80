/*
 * Drives `debounce` with fake timers through one burst and the start of the next, calling it as a
 * method so that `this` is checked too.
 */
import { expect, test, vi } from 'vitest'
import { debounce } from './debounce'

test('the first tap of a burst runs at once, each tap prolongs the burst', () => {
  vi.useFakeTimers()
  const added: string[] = []
  const cart = {
    name: 'cart',
    add: debounce(function (this: { name: string }, goods: string) {
      added.push(`${this.name} ${goods}`)
    }, 300),
  }
  cart.add('a')
  expect(added).toEqual(['cart a'])
  // "c" comes 598 ms after "a" but is dropped, since "b" restarted the wait.
  for (const goods of ['b', 'c']) {
    vi.advanceTimersByTime(299)
    cart.add(goods)
  }
  vi.advanceTimersByTime(300)
  cart.add('d')
  expect(added).toEqual(['cart a', 'cart d'])
  vi.useRealTimers()
})
