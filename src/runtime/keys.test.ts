import { expect, test, vi } from 'vitest'
import { followKeys } from './keys'

followKeys()
let cases = 0

test.each([
  ['a tick', '<i role="checkbox" tabindex="0"></i>', [' '], true],
  ['a field that opens a chooser', '<textarea readonly></textarea>', ['Enter'], true],
  ['a field to type in', '<textarea></textarea>', ['Enter'], false],
  ['a tick after a scanned code', '<i role="checkbox" tabindex="0"></i>', ['6', '9', 'Enter'], false],
  ['a chooser after a scanned code', '<input readonly>', ['6', '9', 'Enter'], false],
])('keys press %s', (_, html, keys, isPressed) => {
  document.body.innerHTML = html
  const press = vi.fn()
  document.body.onclick = press
  // What was scanned for another case lies long back.
  const now = performance.now() + 1000 * ++cases
  for (const key of keys) {
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    Object.defineProperty(event, 'timeStamp', { value: now })
    document.body.firstElementChild!.dispatchEvent(event)
  }
  expect(press).toHaveBeenCalledTimes(isPressed ? 1 : 0)
})
