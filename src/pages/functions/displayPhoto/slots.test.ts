/*
 * Checks how many places for photos are made, that earlier photos find theirs again, and when one
 * more is added.
 */
import { expect, test } from 'vitest'
import type { PhotoKind } from '@/api/visitPhotos'
import { buildSlots, grow, slotsOf } from './slots'

const kinds = (required: number, optional: number): PhotoKind[] =>
  Array.from({ length: required + optional }, (_, id) => ({
    id,
    picType: `kind ${id}`,
    isRequired: id < required ? 'Y' : 'N',
  }))
const taken = (count: number) =>
  Array.from({ length: count }, (_, at) => ({ lineNum: at + 1, picType: '堆头', url: `${at}.jpg` }))

// Five kinds leave 9 - 5 = 4 free places. From nine kinds on it is the surplus plus one: 12 - 9 +
// 1 = 4, and 9 - 9 + 1 = 1.
test.each([
  [3, 2, 3, 2, 4],
  [0, 0, 0, 0, 9],
  [0, 12, 0, 12, 4],
  [9, 0, 9, 0, 1],
])('%i required kinds and %i others', (required, optional, list, ofKinds, free) => {
  const slots = buildSlots(kinds(required, optional), {})
  expect(slots.list).toHaveLength(list)
  expect(slots.other.map(({ picType }) => !!picType)).toEqual([
    ...Array<boolean>(ofKinds).fill(true),
    ...Array<boolean>(free).fill(false),
  ])
  expect(new Set(slotsOf(slots).map(({ lineNum }) => lineNum)).size).toBe(list + ofKinds + free)
})

test('photos come back to their places, however many there were', () => {
  // Eleven places were kept, more than the usual nine, so eleven are made; the last is still empty
  // and none is added.
  const { other } = buildSlots([], { other: [...taken(10), { lineNum: 11 }] })
  expect(other.map(({ url }) => url)).toEqual([...taken(10).map(({ url }) => url), ''])
})

test('a photo of a required kind comes back only while the kind is the same', () => {
  const list = [
    { lineNum: 1, picType: 'kind 0', url: 'a.jpg' },
    { lineNum: 2, picType: 'renamed', url: 'b.jpg' },
  ]
  // The second place is now "kind 1", so the photo of "renamed" is left out.
  expect(buildSlots(kinds(2, 0), { list }).list.map(({ url }) => url)).toEqual(['a.jpg', ''])
})

test('the last free place makes room for another, and no more than one', () => {
  const slots = buildSlots([], { other: taken(9) })
  expect(slots.other.at(-1)).toMatchObject({ lineNum: 10, url: '' })
  // The tenth place is still empty, so this adds nothing.
  grow(slots)
  expect(slots.other).toHaveLength(10)
})
