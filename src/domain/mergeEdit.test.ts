/*
 * Merges a form's record, and lists of rows, with what others saved meanwhile. Each case gives
 * only the differences from a common starting record: what was typed, what others changed and what
 * must come out.
 */
import { expect, test } from 'vitest'
import { mergeEdit, mergeRows } from './mergeEdit'

/**
 * typeID is widened to a text as well, so that a case can hand in "3" for 3.
 */
const shop = {
  ...{ name: '海湾', phone: '1', typeID: 3 as number | string, typeName: '餐饮', remark: '' },
  members: [{ value: '1' }, { value: '2' }],
}
type Shop = typeof shop

// In the last case 1 was let go by others and 2 by the user, so both vanish. 4 comes first because
// the rows that stand there now precede the ones just added.
test.each<[string, Partial<Shop>, Partial<Shop>, Partial<Shop>]>([
  ['what only others changed stands', { remark: '早上送' }, { phone: '2' }, { remark: '早上送', phone: '2' }],
  ['what both changed is his', { phone: '3' }, { phone: '2' }, { phone: '3' }],
  ['what others emptied stays empty', {}, { name: undefined }, { name: undefined }],
  ['a type goes with its name', { typeID: 4 }, { typeName: '便利店' }, { typeID: 4 }],
  [
    'a number as a text is no change',
    { typeID: '3' },
    { typeID: 5, typeName: '超市' },
    { typeID: 5, typeName: '超市' },
  ],
  [
    'each has taken on a member, and let one go',
    { members: [{ value: '1' }, { value: '3' }] },
    { members: [{ value: '2' }, { value: '4' }] },
    { members: [{ value: '4' }, { value: '3' }] },
  ],
])('%s', (_, edited, changed, merged) => {
  // Without the pair, the fourth case would join the user's type 4 to the others' 便利店.
  const parts = { together: [['typeID', 'typeName']], rows: { members: 'value' } } as const
  expect(mergeEdit(shop, { ...shop, ...edited }, { ...shop, ...changed } as Shop, parts)).toEqual({
    ...shop,
    ...merged,
  })
})

test('a price is his where he changed it in one unit, and theirs in all of them elsewhere', () => {
  const row = (name: string, box: number, bottle: number) => ({ name, box, bottle })
  const opened = [row('standard', 80, 8), row('retail', 100, 10)]
  const edited = [row('standard', 80, 8), row('retail', 100, 11)]
  const current = [row('standard', 90, 9), row('retail', 120, 12)]
  // A row is one value: the retail box stays 100 and doesn't become 120, because the bottle price
  // beside it was changed.
  expect(mergeRows(opened, edited, current, 'name')).toEqual([row('standard', 90, 9), row('retail', 100, 11)])
})

test('a row that was added, though nobody heard of it, is not added again', () => {
  const sent = { description: '青柠味', itemCode: '69' }
  // The row is new to the user but is found again by its description, so it is merged and keeps
  // the server's id instead of being appended.
  expect(mergeRows<object>([], [sent], [{ ...sent, id: '7' }], 'description')).toEqual([{ ...sent, id: '7' }])
})
