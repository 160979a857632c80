import { beforeAll, expect, test, vi } from 'vitest'
import { leaveFieldOnClick } from './keyboard'

beforeAll(leaveFieldOnClick)

test.each([
  ['a button counts what is being typed', 'button', true],
  ['a button that keeps the focus doesn’t', '.keeps', false],
  ['the field stays when it is clicked itself', 'input', false],
  ['or by its label', 'label', false],
])('%s', (_, clicked, isLeft) => {
  document.body.innerHTML =
    '<label for="field">数量<button>明细</button></label><input id="field" /><button class="keeps">清除</button>'
  const element = document.querySelector<HTMLElement>(clicked)!
  const field = document.querySelector('input')!
  const left = vi.fn()
  field.addEventListener('blur', left)
  element.addEventListener('click', () => expect(left).toHaveBeenCalledTimes(Number(isLeft)))
  document.querySelector('.keeps')!.addEventListener('mousedown', (event) => event.preventDefault())

  field.focus()
  if (element.className)
    element.dispatchEvent(new MouseEvent('mousedown', { cancelable: true, bubbles: true }))
  element.click()
  expect(left).toHaveBeenCalledTimes(Number(isLeft))
})
