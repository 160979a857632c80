import { createApp, h, nextTick, type SetupContext } from 'vue'
import { expect, test, vi } from 'vitest'
import FormDialog from './FormDialog.vue'

/** A tap on its first element is the back key. */
vi.mock('./AppPopup.vue', () => ({
  default: ({ show }: { show: boolean }, { emit, slots }: SetupContext) =>
    show && [h('i', { onClick: () => emit('update:show', false) }), slots.default!()],
}))

test('what is being sent is waited for, and what was not sent can be left', async () => {
  let answer!: (isDone: boolean) => void
  const submit = () => new Promise<boolean>((resolve) => (answer = resolve))
  const page = document.createElement('div')
  createApp(FormDialog, { submit }).mount(page)
  const goBack = async () => {
    page.querySelector('i')!.click()
    await nextTick()
    return !page.querySelector('form')
  }
  page.querySelector('form')!.dispatchEvent(new Event('submit'))
  expect(await goBack()).toBe(false)
  answer(false)
  await new Promise((resolve) => setTimeout(resolve))
  expect(await goBack()).toBe(true)
})
