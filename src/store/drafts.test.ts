/*
 * Follows unfinished records through logouts and changes of user, and checks what can still be
 * read under their keys. Two tests write drafts with a noted life; the last one writes bare
 * records, whose life comes from the built-in table.
 */
import { expect, test } from 'vitest'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { changeDrafts, endDrafts, writeDraft, type DraftLife } from './drafts'

test.each<[DraftLife, afterLogout: unknown, forAnother: unknown, backAgain: unknown]>([
  ['untilLogout', undefined, undefined, undefined],
  ['untilNextUser', 'typed', undefined, undefined],
  ['waits', 'typed', undefined, 'typed'],
])('a draft that lives %s', (life, ...expected) => {
  writeDraft('newDraft', 'typed', life)
  // The three steps run in this order on the same record, each on what the one before has left: a
  // logout, user 8 in place of 7, then 7 again.
  const left = [() => endDrafts(), () => changeDrafts('7', '8'), () => changeDrafts('8', '7')].map(
    (happens) => {
      happens()
      return readStored('newDraft')
    },
  )
  expect(left).toEqual(expected)
})

test('what waits is mixed with nobody else’s', () => {
  writeDraft('newDraft', 'of 7', 'waits')
  changeDrafts('7', '8')
  writeDraft('newDraft', 'of 8', 'waits')
  changeDrafts('8', '7')
  // The text of 8 was put away under his own id before that of 7 came back, so neither overwrites
  // the other.
  expect(readStored('newDraft')).toBe('of 7')
  changeDrafts('7', '8')
  expect(readStored('newDraft')).toBe('of 8')
})

const bill = (itemID: string, more = {}) => ({ customerID: 7, saleItemList: [{ itemID }], ...more })
/**
 * Only fields ending in `ItemList` count as lines; the entry in `accessoryList` doesn't make this
 * bill worth keeping.
 */
const EMPTY = { customerID: 7, saleItemList: [], accessoryList: [{ picUrl: 'a' }] }
// `open` is what lies under `entryInfo` when the app is killed, `draft` what customer 7 has among
// the drafts afterwards.
test.each<[string, open: object, draft: object]>([
  [
    'goes among the drafts of its customer',
    bill('new', { unanswered: '￥9' }),
    bill('new', { unanswered: '￥9' }),
  ],
  ['leaves the draft alone when it is empty', EMPTY, bill('old')],
  [
    'gives way to what an edit took the place of',
    bill('edited', { billNo: 'D1', former: bill('new') }),
    bill('new'),
  ],
])('after a killed app and a logout a begun bill %s', (_, open, draft) => {
  // As the versions before wrote them, without a word on how long they stay.
  removeStored('draftLives')
  writeStored('outStoreBillInfo', { 7: bill('old'), 8: bill('other') })
  writeStored('entryInfo', open)
  endDrafts()
  expect(readStored('entryInfo')).toBeUndefined()
  // Only the entry of customer 7 may be replaced; that of 8 is carried over in all cases.
  expect(readStored('outStoreBillInfo')).toEqual({ 7: draft, 8: bill('other') })
})
