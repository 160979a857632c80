import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import NumberStepper from './NumberStepper.vue'

/** Taps "+" and "-", or types a text and leaves the field. */
test.each<[string, object, number | undefined, string[], (number | undefined)[], string]>([
  ['rounds what was typed', { precision: 2 }, 1, ['3.456'], [3.46], '3.46'],
  ['reports the same number again', {}, 5, ['5'], [5], '5'],
  ['an emptied field is nothing, and shows 1', {}, 5, [''], [undefined], '1'],
  ['so is a point alone', {}, 5, ['.'], [undefined], '1'],
  ['takes what a Chinese keyboard types', {}, 5, ['１。5'], [1.5], '1.5'],
  ['takes the number in a slip', {}, 5, ['12,'], [12], '12'],
  ['keeps to its bounds', { max: 10 }, 9, ['+', '+', '-5', '-'], [10, 0], '0'],
  ['takes no half step over the end', { max: 10 }, 9.5, ['+'], [], '9.5'],
  ['adds exactly', { step: 0.2 }, 1.1, ['+'], [1.3], '1.3'],
  ['shows the first value as it is', { max: 10 }, 12, [], [], '12'],
])('%s', async (_, props, first, actions, reported, shown) => {
  const value = ref(first)
  const heard: unknown[] = []
  const root = document.createElement('div')
  createApp(() =>
    h(NumberStepper, {
      ...props,
      modelValue: value.value,
      'onUpdate:modelValue': (next) => heard.push((value.value = next)),
    }),
  ).mount(root)
  const field = root.querySelector('input')!

  for (const action of actions) {
    const button = { '+': '增加', '-': '减少' }[action]
    if (button) root.querySelector<HTMLElement>(`[aria-label=${button}]`)!.click()
    else {
      field.value = action
      field.dispatchEvent(new Event('input'))
      field.dispatchEvent(new Event('blur'))
    }
    await nextTick()
    await nextTick()
  }
  expect(heard).toEqual(reported)
  expect(field.value).toBe(shown)
})

test('what was typed last counts, though the page closes at once', () => {
  const heard = vi.fn()
  const root = document.createElement('div')
  const app = createApp(() => h(NumberStepper, { modelValue: 3, onChange: heard }))
  app.mount(root)
  const field = root.querySelector('input')!
  field.value = '9'
  field.dispatchEvent(new Event('input'))
  app.unmount()
  expect(heard.mock.calls).toEqual([[9, '9']])
})
