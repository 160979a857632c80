/*
 * A chosen area becomes two fields: a part fills both, a whole area only the first, and no choice
 * leaves both empty.
 */
import { expect, test } from 'vitest'
import type { Choice } from '@/domain/choice'
import { areaFields } from './filters'

test.each<[string, Choice[], string[]]>([
  ['a part of an area', [{ value: '1001', text: '中华街道', parentId: ['10'] }], ['10', '1001']],
  ['an area', [{ value: '10', text: '思明区', parentId: [] }], ['10', '']],
  ['everywhere', [], ['', '']],
])('orders from %s', (_, list, expected) => {
  const { domainID, smallDomainID } = areaFields({ list })
  expect([domainID, smallDomainID]).toEqual(expected)
})
