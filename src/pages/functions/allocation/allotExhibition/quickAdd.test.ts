/*
 * Checks that withFound merges found goods by production date and values the merged lines anew.
 */
import { expect, test } from 'vitest'
import type { ClassicLine } from '@/domain/classic/line'
import { withFound } from './quickAdd'

test('goods of several production dates stay apart, unless a line stands for any date', () => {
  const line = (productionDate: string, salUnitQty: number): ClassicLine => ({
    ...{ itemID: '7', itemName: '啤酒', moneyType: 'B', salUnitName: '箱', salUnitPrice: 30 },
    ...{ salUnitPrice1: '30', productionDate, salUnitQty },
  })
  const merged = (date: string) =>
    withFound([line(date, 1)], [line('2026-01-01', 5), line('2026-01-02', 3)]).map(
      ({ productionDate, salUnitQty, amt }) => [productionDate, salUnitQty, amt],
    )
  expect(merged('2026-01-02')).toEqual([
    ['2026-01-01', 5, 150],
    ['2026-01-02', 4, 120],
  ])
  // The undated line takes in both finds and stays undated: 1 + 5 + 3 = 9 boxes, at 30 each 270.
  expect(merged('')).toEqual([['', 9, 270]])
})
