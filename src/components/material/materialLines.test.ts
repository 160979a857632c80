/*
 * Holds the lines in a plain variable and checks that `change` and `remove` go by place, since
 * both lines share one `materialID`.
 */
import { expect, test, vi } from 'vitest'
import { counted, type MaterialLine } from '@/domain/materials'
import { materialLines } from './materialLines'

vi.mock('@/platform/feedback')

test('two lines of the same material are changed and deleted one by one', () => {
  const crates = (invQty: number) => ({ materialID: '201', invPrice: 20, invQty }) as MaterialLine
  let lines: readonly MaterialLine[] = [crates(2), crates(1)]
  const { change, remove } = materialLines({
    isRecycled: false,
    lines: () => lines,
    set: (next) => (lines = next),
    head: () => ({}),
  })
  change(1, counted(lines[1]!, { invQty: 7 }, false))
  expect(lines.map(({ invQty }) => invQty)).toEqual([2, 7])
  // Takes the line of 2; the one left counts 7 × 20 = 140.
  remove(0)
  expect(lines).toMatchObject([{ invQty: 7, totalAmt: 140 }])
})
