/*
 * Pins the exact text of CPCL commands, with their field order and line ends.
 */
import { expect, test } from 'vitest'
import * as cpcl from './cpcl'

// The space after the first 可乐 is the empty last field of `text`; the content's own line break is
// dropped.
test.each([
  [cpcl.page(60, 1, 30), '! 30 200 200 60 1\n'],
  [cpcl.text(10, 20, 4, 0, '可乐\n'), 'T 4 0 10 20 可乐 \n'],
  [cpcl.whiteText(10, 20, 4, 0, '可乐', 90), 'BKT90 4 0 10 20 可乐\n'],
  [cpcl.background(-1) + cpcl.background(100), 'BACKGROUND 255\nBACKGROUND 100\n'],
  [cpcl.underline(false) + cpcl.box(1, 2, 3, 4, 5), 'UNDERLINE OFF\nBOX 1 2 3 4 5\n'],
  [cpcl.barCode(0, 0, 60, '690', true), 'VB 128 1 1 60 0 0 690\n'],
])('a command is a line: %j', (command, expected) => expect(command).toBe(expected))
