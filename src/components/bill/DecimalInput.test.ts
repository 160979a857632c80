/*
 * Types one text into a mounted field and checks both the number its parent then holds and the
 * text left in the field.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import DecimalInput from './DecimalInput.vue'

test.each<[string, object, string, number, string]>([
  ['a quantity has six digits', {}, '1199994', 119999, '119999'],
  ['an amount has all of its digits', { isAmount: true }, '1199994.567', 1199994.56, '1199994.56'],
  ['a share can be given back', { isAmount: true, isSigned: true }, '-30.5', -30.5, '-30.5'],
  ['other amounts have no sign', { isAmount: true }, '-30', 7, '7'],
])('%s', async (_, props, typed, value, shown) => {
  // Starting at 7 makes a refused entry visible: "-30" without a sign leaves both at 7.
  const entered = ref(7)
  const root = document.createElement('div')
  createApp(() =>
    h(DecimalInput, {
      decimals: 2,
      ...props,
      modelValue: entered.value,
      'onUpdate:modelValue': (next) => (entered.value = next),
    }),
  ).mount(root)
  const field = root.querySelector('input')!
  field.value = typed
  field.dispatchEvent(new Event('input'))
  // A changed model value reaches the DOM with Vue's next flush.
  await nextTick()
  expect([entered.value, field.value]).toEqual([value, shown])
})
