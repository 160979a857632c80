import { createApp, defineComponent, h, nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { ask } from '@/common/request'
import type { ChooserSheet } from '@/domain/filterCriteria'
import OptionSheet from './OptionSheet.vue'

vi.mock('@/common/request')
// Only what is in sight is drawn, and here nothing has a size.
vi.mock('./SheetRows.vue', () => ({
  default: defineComponent({
    props: ['list'],
    setup:
      (props, { slots }) =>
      () => [
        ...props.list.rows.map((row: unknown) => slots.default!({ row })),
        h('button', { onClick: () => props.list.more() }, '更多'),
      ],
  }),
}))
beforeEach(() => void vi.mocked(ask).mockReset())

const settle = async () => {
  for (let i = 0; i < 5; i++) await nextTick()
}

async function open(popupData: ChooserSheet) {
  const events: unknown[] = []
  const tell = (name: string) => (rows?: { value: unknown }[]) =>
    events.push([name, rows?.map(({ value }) => value)])
  const root = document.createElement('div')
  createApp(OptionSheet, {
    popupData,
    onToConfirm: tell('toConfirm'),
    onSingleClose: tell('singleClose'),
    onToClose: tell('toClose'),
  }).mount(root)
  await settle()
  return {
    events,
    async tap(text: string) {
      const all = [...root.querySelectorAll<HTMLElement>('button, [role=checkbox]')]
      all
        .find((each) => each.textContent?.trim() === text || each.getAttribute('aria-label') === text)!
        .click()
      await settle()
    },
  }
}

const rows = [
  { value: '7', text: '阿明' },
  { value: '8', text: '福源' },
]

test.each<[string, ChooserSheet, string[], unknown[]]>([
  [
    'several rows wait for the confirmation; 7 and "7" are one row',
    { isMultiple: true, selectDataList: [{ value: 7, text: '阿明' }] },
    ['福源', '阿明', '确定'],
    [['toConfirm', ['8']]],
  ],
  ['several rows closed are not taken', { isMultiple: true }, ['福源', '关闭'], [['toClose', undefined]]],
  ['one row is taken at once', {}, ['福源'], [['toConfirm', ['8']]]],
  [
    'the chosen row tapped again is given up',
    { selectDataList: rows.slice(1) },
    ['福源', '关闭'],
    [
      ['singleClose', []],
      ['toClose', undefined],
    ],
  ],
  [
    'of radios one is always chosen',
    { isRadio: true, selectDataList: rows.slice(1) },
    ['福源', '关闭'],
    [
      ['toConfirm', ['8']],
      ['toClose', undefined],
    ],
  ],
])('%s', async (_, options, taps, events) => {
  const chooser = await open({ tableData: rows, ...options })
  for (const text of taps) await chooser.tap(text)
  expect(chooser.events).toEqual(events)
  expect(ask).not.toHaveBeenCalled()
})

test('pages are counted in both fields, and a path that does not page ends the list', async () => {
  const full = Array.from({ length: 20 }, (_, at) => ({ id: at }))
  vi.mocked(ask).mockResolvedValue({ records: full })
  const options = {
    isNextPage: true,
    isNewQuery: true,
    valueKey: 'id',
    queryForm: { current: -1, isPage: 'Y' },
  }
  const chooser = await open({ url: '/rows', ...options })
  for (let i = 0; i < 3; i++) await chooser.tap('更多')
  expect(vi.mocked(ask).mock.calls.map(([, request]) => request)).toEqual([
    { keyWords: null, size: 20, isPage: 'Y', page: 1, current: 1 },
    { keyWords: null, size: 20, isPage: 'Y', page: 2, current: 2 },
  ])
})

test('who is not in the tree stays chosen until all are cleared', async () => {
  vi.mocked(ask).mockResolvedValue(rows.slice(1))
  const chooser = await open({ url: '/tree', isTree: true, isMultiple: true, selectDataList: rows })
  for (const text of ['福源', '确定', '清除', '确定']) await chooser.tap(text)
  expect(chooser.events).toEqual([
    ['toConfirm', ['7']],
    ['toConfirm', []],
  ])
})

test('a tree that could not be loaded leaves the choice as it was', async () => {
  vi.mocked(ask).mockRejectedValue(new Error())
  const chooser = await open({ url: '/tree', isTree: true, selectDataList: rows })
  await chooser.tap('关闭')
  expect(chooser.events[0]).toEqual(['singleClose', ['7', '8']])
})
