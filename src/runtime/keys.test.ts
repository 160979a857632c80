/*
 * Sends made-up keydown events to small pieces of HTML, which bubble up to one listener registered
 * for all cases. Clicks are counted, or the answer of dispatchEvent is read. The time of the last
 * typed character outlives a case, so a lone Enter is tried before the cases with digits.
 */
import { expect, test } from 'vitest'
import { followKeys } from './keys'

followKeys()

/** The keys that follow each other come as fast as from a scanner. */
test.each([
  ['ticks what is no button of the browser', '<div role="checkbox" tabindex="0">', ['Enter'], 1],
  ['ticks with the space bar', '<div role="checkbox" tabindex="0">', [' '], 1],
  ['opens what a field only shows', '<textarea readonly></textarea>', ['Enter'], 1],
  ['leaves a field to its text', '<textarea></textarea>', ['Enter'], 0],
  ['leaves a real button to the browser', '<button role="checkbox" tabindex="0">', ['Enter'], 0],
  ['leaves what is switched off', '<div role="checkbox">', ['Enter'], 0],
  ['presses nothing with a scanned code', '<div role="checkbox" tabindex="0">', ['6', '9', 'Enter'], 0],
  ['opens nothing with a scanned code', '<input readonly>', ['6', '9', 'Enter'], 0],
])('%s', (_, html, keys, clicks) => {
  document.body.innerHTML = html
  const box = document.body.firstElementChild!
  let heard = 0
  box.addEventListener('click', () => heard++)
  for (const key of keys)
    box.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  // A made-up key doesn't make the browser click, so a count of 1 comes from the listener.
  expect(heard).toBe(clicks)
})

test('a scanned code presses no real button either, and is sent from a field', () => {
  document.body.innerHTML = '<button></button><input>'
  const isLeft = [...document.body.children].map((box) => {
    const press = (key: string) =>
      box.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
    press('6')
    // False once the listener has called preventDefault: Enter is kept from the button, but left
    // to the field.
    return press('Enter')
  })
  expect(isLeft).toEqual([false, true])
})
