/*
 * Follows counted goods through a stock report: parts are entered and merged, goods leave and
 * return, and the rows for the server are read back into the same goods. Most checks compare the
 * quantity texts, which are worked out from the summed units.
 */
import { expect, test } from 'vitest'
import type { ClassicLine } from '@/domain/classic/line'
import { detailsOf, goodsIn, withEntered, withGoods, withoutPart, type CountedGoods } from './report'

const BEER = { itemID: '7', itemName: '啤酒' }
const entered = (salUnitQty: number | string, productionDate = '', more = {}) =>
  ({ ...BEER, salUnitName: '箱', invUnitName: '瓶', salUnitQty, productionDate, ...more }) as ClassicLine
/**
 * An empty flavour leaves two spaces in a row, which the expected texts below repeat.
 */
const textOf = ({ unitQtyFormat, appendList }: CountedGoods) => [
  unitQtyFormat,
  ...appendList.map((part) =>
    `${part.productionDate} ${part.flavorID} ${part.unitQtyFormat} ${part.remark}`.trim(),
  ),
]

test('parts of one flavour and date are one, wherever they were entered', () => {
  const first = withEntered(BEER, entered(0.1, '2026-01-01', { remark: '左' }))
  const second = withEntered(first, entered(2, '2026-02-02', { invUnitQty: 3 }))
  const again = withEntered(second, entered('0.2', '2026-01-01', { remark: '右' }))
  // 0.1 and '0.2' add up to 0.3 although one is a string, and 0.3 + 2 gives 2.3箱. The note 右 was
  // entered last for that date, so it replaces 左.
  expect(textOf(again)).toEqual(['2.3箱3瓶', '2026-01-01  0.3箱 右', '2026-02-02  2箱3瓶'])

  // Another date for the second part makes it the first one's, whose note stays.
  const merged = withEntered(again, entered(1, '2026-01-01', { remark: '后' }), 1)
  // The opened part is replaced, not added to: its 2箱3瓶 go, and 0.3 + 1 gives 1.3箱.
  expect(textOf(merged)).toEqual(['1.3箱', '2026-01-01  1.3箱 右'])
  // The date matches the first part but the flavour doesn't, so nothing merges.
  expect(withEntered(again, entered(1, '2026-01-01', { flavorID: '9' }), 1).appendList).toHaveLength(2)
})

test('goods without parts leave the report, and come back at its end', () => {
  const beer = withEntered(BEER, entered(1))
  const milk = { ...withEntered({ itemID: '8', itemName: '牛奶' }, entered(2)), itemID: '8' }
  const emptied = withGoods([beer, milk], withoutPart(beer, 0))
  expect(emptied).toEqual([milk])
  expect(withGoods(emptied, beer)).toEqual([milk, beer])
})

test('what is sent has a row for each part, and reads as it was', () => {
  const beer = withEntered(
    withEntered(BEER, entered(1)),
    entered(2, '2026-02-02', { flavorID: '9', remark: '冷' }),
  )
  const sent = detailsOf([beer])
  expect(sent).toEqual([
    {
      itemId: '7',
      manufactureDate: '',
      salUnitQty: 1,
      midUnitQty: 0,
      invUnitQty: 0,
      flavorId: '',
      remark: '',
    },
    {
      itemId: '7',
      manufactureDate: '2026-02-02',
      salUnitQty: 2,
      midUnitQty: 0,
      invUnitQty: 0,
      flavorId: '9',
      remark: '冷',
    },
  ])
  // Rows as the server stores them: 0001-01-01 stands for no date and has to be read back as ''.
  const stored = sent.map((row) => ({
    ...{ ...row, itemName: '啤酒', unitDesc: '24瓶', salUnitName: '箱' },
    manufactureDate: row.manufactureDate || '0001-01-01',
  }))
  const [read, ...others] = goodsIn(stored)
  expect(others).toEqual([])
  expect(read).toMatchObject({ itemID: '7', itemSpec: '24瓶' })
  expect(textOf(read!)).toEqual(textOf(beer))
})
