import { expect, test } from 'vitest'
import { tapRow } from './choosing'

const row = (value: string | number) => ({ value, text: `第${value}行` })

// What the opener held comes first; a row that is tapped again leaves, and comes back at the end.
test.each([
  ['joins at the end', ['3', '1'], '2', false, ['3', '1', '2']],
  ['leaves, though the opener holds its number as a text', ['3', '5', '1'], 5, false, ['3', '1']],
  ['takes the place of all others', ['3', '1'], '2', true, ['2']],
  ['stays when it is the only one allowed', ['2'], '2', true, ['2']],
])('a tapped row %s', (_, held, tapped, isSingle, left) => {
  expect(tapRow(held.map(row), row(tapped), { isSingle })).toEqual(left.map(row))
})
