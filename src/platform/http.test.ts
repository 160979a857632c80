/*
 * Checks how joined cookies are split: the comma in the date is no border, as no "name=" directly
 * follows it.
 */
import { expect, test } from 'vitest'
import { splitCookies } from './http'

test.each([
  [undefined, []],
  ['SESSION=a=b; Path=/; HttpOnly', ['SESSION=a=b']],
  ['A=1; Expires=Wed, 21 Oct 2026 07:28:00 GMT; Path=/, B=2; Secure,C=', ['A=1', 'B=2', 'C=']],
])('cookies of a phone answer: %s', (joined, cookies) => expect(splitCookies(joined)).toEqual(cookies))
