/*
 * Pins the rounding rule down in numbers, first as toFixedRe returns them, then as the text that
 * toFixedRoundUp makes of them.
 */
import { expect, test, vi } from 'vitest'
import { toFixedRe, toFixedRoundUp } from './rounding'

test.each([
  [1.005, 2, 1.01],
  [-1.005, 2, -1],
  [1.004999, 2, 1.01],
  [1.0049, 2, 1],
  [0.1 + 0.2, 2, 0.3],
  [-0.125, 2, -0.12],
  [-0.004, 2, 0],
  [12.3456, 4, 12.3456],
  [1.23455, 4, 1.2346],
  [2.5, 0, 3],
  [-2.5, 0, -2],
  [-2.6, 0, -3],
  [Number.NaN, 2, 0],
  [Infinity, 2, 0],
  [undefined, 2, 0],
  ['12.5' as unknown as number, 2, 0],
])('%s to %i decimals is %s', (value, decimals, rounded) => {
  // toBe tells -0 from 0. For -0.004 the rounding of -0.4 gives -0, so this row fails if toFixedRe
  // stops turning that into 0.
  expect(toFixedRe(value, decimals)).toBe(rounded)
})

test.each([
  [12.5, undefined, false, '13'],
  [-0.5, 0, false, '0'],
  [1.1, 2, false, '1.1'],
  [1.1, 2, true, '1.10'],
  [5, 2, true, '5.00'],
  [5, 0, true, '5'],
])('%s to %s decimals, padded: %s, reads %s', (value, decimals, pad, text) => {
  expect(toFixedRoundUp(value, decimals, pad)).toBe(text)
})

test('what is not finite is logged and handed back', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(toFixedRoundUp(Number.NaN, 2)).toBeNaN()
  expect(log).toHaveBeenCalledWith('Uncaught TypeError: NaN is not a number')
})
