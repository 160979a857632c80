import { createApp, h, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import RecordForm, { type RecordField } from './RecordForm.vue'

const stored = { code: 'KH-001', phone: '0592-5551234' }
const fields: RecordField<keyof typeof stored>[] = [
  { name: 'code', label: '编码', clean: (text) => text.replace(/\W/g, '') },
  { name: 'phone', label: '电话', limit: 11 },
]

test('what was stored before the rules stays until the user types something else', async () => {
  const record = ref(stored)
  const root = document.createElement('div')
  createApp(() =>
    h(RecordForm<typeof stored>, {
      fields,
      modelValue: record.value,
      'onUpdate:modelValue': (changed: typeof stored) => (record.value = changed),
    }),
  ).mount(root)
  await nextTick()
  expect(record.value).toEqual(stored)

  const code = root.querySelector('input')!
  code.value = 'KH-002'
  code.dispatchEvent(new Event('input'))
  await nextTick()
  expect(record.value).toEqual({ ...stored, code: 'KH002' })
})
