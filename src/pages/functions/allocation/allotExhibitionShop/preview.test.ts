/*
 * Checks the preview of a two-line transfer, first with sums shown and then without, for a user
 * who may not see costs.
 */
import { expect, test } from 'vitest'
import { counted } from '@/domain/classic/cart'
import { BEER } from '@/domain/classic/beer.fixture'
import { previewOf } from './preview'

test('the list of a transfer tells quantities, prices and weight, but no secret costs', () => {
  // With 12 bottles to the box, 2 boxes and 3 bottles make 27 bottles, or 2.25 boxes; at 10 a box
  // that weighs 22.5.
  const beer = { ...BEER, salUnitQty: 2, invUnitQty: 3, amt: 67.5, itemWeight: 10, salRetailPrice: 35.005 }
  const cart = counted([beer, { ...BEER, itemID: '2', midUnitQty: 1, amt: 15, moneyType: 'A' }])
  // Months count from zero, so 11 is December.
  const now = new Date(2026, 11, 24, 9, 5)
  const transfer = { outWarehouseName: '总仓', inWarehouseName: '车仓' }
  const preview = (hasSums: boolean) => previewOf(transfer, cart, { now, hasSums, maySeeCosts: false })
  const { templateHeadData: head, templateDetailData: lines } = preview(true)
  expect(head).toMatchObject({ ...transfer, billDate: '2026-12-24 09:05:00', totalAmt: '**' })
  expect(lines[0]).toMatchObject({
    totalAmt: 67.5,
    priceFormat: '30元/箱2.5元/瓶',
    billQtyFormat: '2箱3瓶',
    invQtyFormat: '27瓶',
    salRetailPrice: '35.01元/箱',
    midRetailPrice: '',
    // 27 of 12 bottles to the box.
    itemWeight: 22.5,
    billQtySumFormat: '2整1中3零',
    itemWeightSumFormat: '22.5KG',
  })
  // The second line counts as a cost line by its moneyType, and that one hidden line also hides
  // the total in the head.
  const hidden = { totalAmt: '**', priceFormat: '**', salPriceFormat: '**' }
  expect(lines[1]).toMatchObject({ ...hidden, billQtyFormat: '1提' })
  // The sums of the whole transfer stand on the first line only.
  expect(lines[1]).not.toHaveProperty('billQtySumFormat')
  // Nor what it is worth where that isn't shown.
  expect(preview(false).templateDetailData[0]).toMatchObject(hidden)
})
