/*
 * Checks how whole categories and parts, chosen together, become two id lists, joined plainly or
 * with quotes.
 */
import { expect, test } from 'vitest'
import { categoryFields } from './categoryFields'
import { quotedIds } from './quotedIds'

test('parts of a category are asked for together with it, which is named once', () => {
  const part = (value: string) => ({ value, text: '', rank: 1, parentId: ['801'] })
  const whole = { value: '802', text: '', rank: 0 }
  // Both parts name parent 801, which is kept once and stands before 802 because the parts were
  // chosen first.
  expect(categoryFields([part('80101'), part('80102'), whole])).toEqual({
    brandID: '801,802',
    itemTypeID: '80101,80102',
  })
  expect(categoryFields([part('80101'), whole], quotedIds)).toEqual({
    brandID: "'801','802'",
    itemTypeID: "'80101'",
  })
  expect(categoryFields([], quotedIds)).toEqual({ brandID: '', itemTypeID: '' })
})
