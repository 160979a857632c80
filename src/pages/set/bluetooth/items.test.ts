/*
 * Checks, row by row, how a tap on one item also ticks or unticks the items tied to it.
 */
import { expect, test } from 'vitest'
import { PICTURE, TEXT, toggled } from './items'

const [SAL, INV] = ['salBarCodeIsShow', 'invBarCodeIsShow']

// Name, items ticked before, item tapped, items expected. Order counts too, as additions go to the
// end.
test.each([
  ['bar codes begin with the smallest unit', [], TEXT, [TEXT, INV]],
  ['a unit brings the bar codes', [PICTURE], SAL, [PICTURE, SAL, TEXT]],
  ['another unit stays', [TEXT, SAL, INV], SAL, [TEXT, INV]],
  ['the last unit takes the bar codes along', [TEXT, SAL], SAL, []],
  ['the bar codes take all units along', [TEXT, SAL, INV, PICTURE], TEXT, [PICTURE]],
  ['pictures go alone', [TEXT, SAL], PICTURE, [TEXT, SAL, PICTURE]],
])('%s', (_, ticked, item, expected) => expect(toggled(ticked, item)).toEqual(expected))
