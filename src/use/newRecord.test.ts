/*
 * Plays forms for shops through `useNewRecord`: what is typed goes to the stored drafts, and a
 * save whose answer got lost leaves a note that makes the next save about the same shop ask first.
 * A form that is left open stands for a killed app. Storage carries everything from one form to
 * the next, so it is emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { NotSent, SessionLost } from '@/common/request'
import { writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { onUnload, usePage } from '@/runtime/page'
import { useNewRecord } from './newRecord'

vi.mock('@/runtime/modal')
vi.mock('@/runtime/page')

const look = vi.fn()

/** The form for a shop, as the app opens it. */
function open(shopID: string, { copyOf }: { copyOf?: string } = {}) {
  // Catches the handler given to `onUnload`, so that a test can close this very form, with or
  // without an ended session.
  let close = (_isSessionOver: boolean) => {}
  vi.mocked(onUnload).mockImplementation((unload) => (close = unload))
  const text = ref('')
  let shop = shopID
  const record = useNewRecord({
    key: 'draft',
    name: () => `拜访${text.value}`,
    about: () => shop,
    typed: () => text.value,
    look,
  })
  const kept = record.begin(copyOf ? `copy ${copyOf}` : shopID)
  async function type(typed: string) {
    text.value = typed
    // The watcher that stores the draft runs at the next flush, not at the assignment.
    await nextTick()
  }
  function move(id: string) {
    shop = id
    record.move(id)
  }
  return { ...record, kept, type, move, close: (isSessionOver = false) => close(isSessionOver) }
}

beforeEach(() => {
  // Resetting also takes away the answers set for `confirm`, which then gives `undefined`, like a
  // question closed with the back key.
  vi.resetAllMocks()
  vi.mocked(usePage).mockReturnValue({ channel: { emit: vi.fn() } } as never)
  writeStored('draft', {})
  writeStored('unansweredRecords', {})
  writeStored('userInfo', { id: '1' })
})

test('what was typed for a shop outlives a killed app, an ended session and other forms, but not its closed page', async () => {
  await open('7').type('陈老板')
  const other = open('8')
  expect(other.kept).toBeUndefined()
  await other.type('林老板')
  other.close()
  // A copy keeps its draft under `copy 5`, apart from that of shop 7, so closing it drops only its
  // own.
  const copy = open('7', { copyOf: '5' })
  expect(copy.kept).toBeUndefined()
  await copy.type('副本')
  copy.close()

  const again = open('7')
  expect(again.kept).toBe('陈老板')
  again.close(true)
  // Somebody else on the same phone.
  writeStored('userInfo', { id: '2' })
  expect(open('7').kept).toBeUndefined()
  writeStored('userInfo', { id: '1' })
  const last = open('7')
  expect(last.kept).toBe('陈老板')
  last.close()
  expect(open('7').kept).toBeUndefined()
})

test('it goes along when another shop is chosen', async () => {
  const record = open('7')
  await record.type('陈老板')
  record.move('8')
  expect([open('7').kept, open('8').kept]).toEqual([undefined, '陈老板'])
})

test('after a lost answer nothing goes again unasked, until one has come', async () => {
  const lost = vi.fn(() => Promise.reject(new Error('lost')))
  const call = vi.fn(async () => {})
  const form = open('7')
  await form.type('陈老板')
  // The question is closed with the back key, and then the page.
  expect(await form.save(lost)).toBe(false)
  form.close()
  expect(lost).toHaveBeenCalledTimes(1)

  vi.mocked(confirm).mockResolvedValue(false)
  // Also when the app is killed with the question.
  for (const again of [open('7'), open('7', { copyOf: '5' })]) expect(await again.save(call)).toBe(false)
  // The new forms are empty; the name comes from the note made at the first save.
  expect(vi.mocked(confirm).mock.lastCall![0].text).toContain('拜访陈老板可能已经保存')
  // Each "no" opens the list, hence 2; the question closed with the back key opened nothing.
  expect([call, look].map(({ mock }) => mock.calls.length)).toEqual([0, 2])
  await open('8').save(call)
  expect(call).toHaveBeenCalledTimes(1)

  vi.mocked(confirm).mockClear().mockResolvedValue(true)
  // `NotSent` comes through without another round, and the note stays. So the next save asks too,
  // which makes 2 questions, and its success removes the note.
  await expect(open('7').save(() => Promise.reject(new NotSent()))).rejects.toThrow()
  await open('7').save(call)
  expect(confirm).toHaveBeenCalledTimes(2)
  await open('7').save(call)
  expect(confirm).toHaveBeenCalledTimes(2)
})

test('nothing goes again unasked when another shop was chosen meanwhile, or somebody else has signed in', async () => {
  const form = open('7')
  const moved = vi.fn(async () => {
    form.move('8')
    throw new Error('lost')
  })
  expect(await form.save(moved)).toBe(false)
  // The note stays with shop 7, as `save` fixes its id before the call moves the form to 8.
  expect(await open('7').save(vi.fn())).toBe(false)
  expect(await open('8').save(vi.fn())).toBeUndefined()

  vi.mocked(confirm).mockClear()
  const handedOn = vi
    .fn(async () => {})
    .mockImplementationOnce(async () => {
      // With the notes emptied no question would hold back a second send, so the ended session
      // itself must stop it.
      writeStored('unansweredRecords', {})
      throw new SessionLost()
    })
  await expect(open('9').save(handedOn)).rejects.toThrow()
  expect([moved, handedOn, confirm].map((call) => vi.mocked(call).mock.calls.length)).toEqual([1, 1, 0])
})
