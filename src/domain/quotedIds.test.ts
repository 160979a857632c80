/*
 * Checks the quoting of ids: numbers are quoted like text, and one bad id fails the whole list.
 */
import { expect, test } from 'vitest'
import { quotedIds } from './quotedIds'

test('ids become a quoted list, and one that could end it is refused', () => {
  expect(quotedIds(['a', 7])).toBe("'a','7'")
  expect(quotedIds([])).toBe('')
  expect(() => quotedIds(['a', "b' or '1'='1"])).toThrow()
})
