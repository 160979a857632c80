import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { confirm } from '@/runtime/modal'
import { pageStack } from '@/runtime/navigation'
import { onUnload, usePage } from '@/runtime/page'
import { useNewRecord } from './newRecord'

vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')
vi.mock('@/runtime/page')

const [home, login] = ['home', 'login'] as unknown as ReturnType<typeof usePage>[]
let close = () => {}
const look = vi.fn()

/** The form for a shop, as the app opens it; answers what is in it at first. */
function open(shopID: string) {
  vi.mocked(pageStack).mockReturnValue([home!])
  const text = ref('')
  const record = useNewRecord({ key: 'draft', name: '拜访', typed: () => text.value, look })
  return { text, save: record.save, kept: record.begin(shopID) }
}

beforeEach(() => {
  vi.mocked(usePage).mockReturnValue({ channel: { emit: vi.fn() } } as never)
  vi.mocked(onUnload).mockImplementation((unload) => (close = unload))
  open('7')
  close()
})

test('what was typed for a shop outlives a killed app and an ended session, but no closed page', async () => {
  open('7').text.value = '陈老板'
  await nextTick()
  expect(open('8').kept).toBeUndefined()
  close()
  expect(open('7').kept).toBe('陈老板')
  vi.mocked(pageStack).mockReturnValue([login!])
  close()
  expect(open('7').kept).toBe('陈老板')
  close()
  expect(open('7').kept).toBeUndefined()
})

test('after a lost answer nothing goes again unasked', async () => {
  const call = vi.fn(() => Promise.reject(new Error('lost')))
  vi.mocked(confirm).mockResolvedValue(false)
  expect(await open('7').save(call)).toBe(false)
  // Nor when the app was killed meanwhile.
  expect(await open('7').save(call)).toBe(false)
  expect(call).toHaveBeenCalledTimes(1)
  expect(look).toHaveBeenCalledTimes(2)
})
