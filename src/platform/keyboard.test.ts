/*
 * Checks the listeners that leave a field on a click and those that fit the app to the visual
 * viewport, each on a small page built for the case. The click listeners sit on the window and
 * outlive that page, so they are added once for all cases; the viewport ones sit on a stub.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { endAboveKeyboard, leaveFieldOnClick } from './keyboard'

beforeAll(leaveFieldOnClick)

test.each([
  ['a button counts what is being typed', 'button', true],
  ['a button that keeps the focus doesn’t', '.keeps', false],
  ['the field stays when it is clicked itself', 'input', false],
  ['or by its label', 'label', false],
])('%s', (_, clicked, isLeft) => {
  // The first button lies inside the field's label, so its case shows that such a button is not
  // taken for the label itself.
  document.body.innerHTML =
    '<label for="field">数量<button>明细</button></label><input id="field" /><button class="keeps">清除</button>'
  const element = document.querySelector<HTMLElement>(clicked)!
  const field = document.querySelector('input')!
  const left = vi.fn()
  field.addEventListener('blur', left)
  // Checked during the click, too: the field must be left before the button's own handler runs.
  element.addEventListener('click', () => expect(left).toHaveBeenCalledTimes(Number(isLeft)))
  document.querySelector('.keeps')!.addEventListener('mousedown', (event) => event.preventDefault())

  field.focus()
  if (element.className)
    element.dispatchEvent(new MouseEvent('mousedown', { cancelable: true, bubbles: true }))
  element.click()
  expect(left).toHaveBeenCalledTimes(Number(isLeft))
})

test('the app has the room that a keyboard over the page leaves, and zooming takes none', () => {
  const viewport = Object.assign(new EventTarget(), { height: 800, scale: 1, offsetTop: 0 })
  vi.stubGlobal('visualViewport', viewport)
  vi.spyOn(document.documentElement, 'clientHeight', 'get').mockReturnValue(800)
  document.body.innerHTML = '<div id="app"><input /></div>'
  const { style } = document.getElementById('app')!
  const field = document.querySelector('input')!
  const shown = vi.spyOn(field, 'scrollIntoView')
  endAboveKeyboard()
  // Values that a call doesn't name stay as earlier calls have set them.
  const heightWith = (now: Partial<typeof viewport>, event = 'resize') => {
    shown.mockClear()
    Object.assign(viewport, now).dispatchEvent(new Event(event))
    return style.height
  }

  // 400 × 2 gives a room of 800, the whole height, so nothing counts as covered.
  expect(heightWith({ height: 400, scale: 2, offsetTop: 90 })).toBe('')
  field.focus()
  // 800 − 460 leaves 340 hidden, more than 30, and the room of 460 is above the least of 240.
  expect(heightWith({ height: 460, scale: 1, offsetTop: 0 })).toBe('460px')
  expect(shown).toHaveBeenCalled()
  heightWith({ offsetTop: 120 }, 'scroll')
  expect(style.inset).toMatch(/^120px/)
  // 230 × 2 is the same room of 460, but with a scale above 1.01 the field is not scrolled to.
  expect(heightWith({ height: 230, scale: 2 })).toBe('460px')
  expect(shown).not.toHaveBeenCalled()
  // Held sideways: the bars alone would fill it.
  expect(heightWith({ height: 150, scale: 1 })).toBe('')
  expect(heightWith({ height: 800, offsetTop: 0 })).toBe('')
  vi.unstubAllGlobals()
})
