/*
 * Checks the colours of list row and bill page side by side, since their tables can differ for one
 * status.
 */
import { expect, test } from 'vitest'
import { headColor, rowColor } from './statusColors'

// JOD in D with visit-sale orders takes the fourth letter: "o" of "oooogx" for the row, "g" of
// "ooogxx" for the head.
test.each([
  ['XSD', 'B', false, 'green', 'green'],
  ['', 'D', false, 'grey', 'grey'],
  ['XSD', 'E', false, undefined, undefined],
  ['FYD', 'C', false, undefined, undefined],
  ['XSY', 'D', true, undefined, 'green'],
  ['JOD', 'D', true, 'orange', 'green'],
  ['FOD', 'D', false, undefined, 'green'],
  ['FX', 'E', true, 'green', 'green'],
  ['SKD', 'E', false, undefined, 'grey'],
  ['XSD', '', false, undefined, undefined],
])('%s in status %s, with visit-sale orders %s', (type, status, hasPromotion, row, head) => {
  expect([rowColor(status, type, hasPromotion), headColor(status, type, hasPromotion)]).toEqual([row, head])
})
