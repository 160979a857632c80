import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { useComplaints } from '@/use/complaint'
import RecordForm, { type RecordField } from './RecordForm.vue'

type Texts = Record<string, string>

function open(stored: Texts, fields: RecordField<string>[]) {
  const record = ref(stored)
  const root = document.createElement('div')
  let complain!: ReturnType<typeof useComplaints>
  createApp({
    setup() {
      complain = useComplaints()
      return () =>
        h(RecordForm<Texts>, {
          fields,
          modelValue: record.value,
          'onUpdate:modelValue': (changed: Texts) => (record.value = changed),
        })
    },
  }).mount(root)
  return { record, root, complain }
}

test('what was stored before the rules, or scanned, stays until the user types something else', async () => {
  const stored = { code: 'KH-001', phone: '0592-5551234', barCode: 'AB-12345', volume: '约3.5' }
  const { record, root } = open(stored, [
    { name: 'code', label: '编码', clean: (text) => text.replace(/\W/g, '') },
    { name: 'phone', label: '电话', kind: 'digits', limit: 11 },
    { name: 'barCode', label: '条码', kind: 'digits', limit: 13 },
    { name: 'volume', label: '体积', kind: 'number' },
  ])
  await nextTick()
  expect(record.value).toEqual(stored)
  const scanned = { ...stored, barCode: '(01)06912345678901-LOT7' }
  record.value = scanned
  await nextTick()
  expect(record.value).toEqual(scanned)

  for (const [at, typed] of ['KH-002', '139-0000', 'AB-123', '约-4.5.1'].entries()) {
    const input = root.querySelectorAll('input')[at]!
    input.value = typed
    input.dispatchEvent(new Event('input'))
    await nextTick()
  }
  expect(record.value).toEqual({ code: 'KH002', phone: '1390000', barCode: '123', volume: '-4.5' })
})

test('an address without its point is not shown, but can be taken away', async () => {
  const { record, root } = open({ address: '鹭江道1号', longitude: '' }, [
    { name: 'address', label: '地址', kind: 'fixed', isHidden: true, placeholder: '请定位仓库位置' },
  ])
  await nextTick()
  const { value, placeholder } = root.querySelector('input')!
  expect([value, placeholder]).toEqual(['', '请定位仓库位置'])
  const clear = () => root.querySelector<HTMLElement>('[aria-label="清除地址"]')
  clear()!.click()
  await nextTick()
  expect([record.value.address, clear()]).toEqual(['', null])
})

test('the form goes to the field that the page complains about, and marks it until it is filled', async () => {
  const { record, root, complain } = open({ name: '', phone: '' }, [
    { name: 'name', label: '名称' },
    { name: 'phone', label: '电话' },
  ])
  const shown: (string | null | undefined)[] = []
  Element.prototype.scrollIntoView = vi.fn(function (this: Element) {
    shown.push(this.querySelector('label')?.textContent)
  })
  const marked = () => root.querySelectorAll('.wrong').length
  // A second complaint about the same field leads there again.
  for (const _ of [1, 2]) {
    complain(['phone', '请输入电话'])
    await vi.waitFor(() => expect(marked()).toBe(1))
  }
  await vi.waitFor(() => expect(shown).toEqual(['电话', '电话']))
  record.value = { name: '店', phone: '' }
  await nextTick()
  expect(marked()).toBe(1)
  record.value = { name: '店', phone: '1' }
  await nextTick()
  expect(marked()).toBe(0)
})

test('a field that opens a chooser is one stop for the Tab key, and stays one when it is filled in', async () => {
  const choose = async () => undefined
  const { record, root } = open({ type: '' }, [
    { name: 'type', label: '类别', choose, into: [['type', 'typeName']] },
  ])
  const stops = () =>
    [...root.querySelectorAll<HTMLElement>('[tabindex], textarea, button')]
      .filter(({ tabIndex }) => tabIndex >= 0)
      .map(({ tagName }) => tagName)
  await nextTick()
  expect(stops()).toEqual(['DIV'])
  record.value = { type: '1', typeName: '便利店' }
  await nextTick()
  expect(stops()).toEqual(['TEXTAREA', 'BUTTON'])
})
