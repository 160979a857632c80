/*
 * Sends key presses to an element beside the mounted keyboard and checks which keys reach its
 * onChange once all timers have run.
 */
import { createApp, h } from 'vue'
import { expect, test, vi } from 'vitest'
import QtyKeyboard from './QtyKeyboard.vue'

test.each([
  [
    'what is typed on a real keyboard counts',
    '<button>',
    ['1', '2', '.', '5', 'Backspace', 'a'],
    [1, 2, '.', 5, 'delete'],
  ],
  ['a bar code from a scanner is no quantity', '<button>', [...'6901234567892'], []],
  ['a text field keeps its keys', '<input>', ['1'], []],
  ['behind a box nothing is written', '<button inert>', ['1'], []],
])('%s', (_, html, keys, heard) => {
  vi.useFakeTimers()
  document.body.innerHTML = html
  const box = document.body.firstElementChild!
  const root = document.createElement('div')
  box.after(root)
  // The root is a sibling of the box and inherits nothing from it, so it has to be made inert
  // itself.
  root.inert = box.hasAttribute('inert')
  const onChange = vi.fn()
  const app = createApp(() => h(QtyKeyboard, { onChange }))
  app.mount(root)
  for (const key of keys) box.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  vi.runAllTimers()
  app.unmount()
  vi.useRealTimers()
  // Flattening joins the arguments of all calls in order; "a" leaves no trace in them.
  expect(onChange.mock.calls.flat()).toEqual(heard)
})
