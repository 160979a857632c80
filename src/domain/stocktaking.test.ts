import { expect, test } from 'vitest'
import {
  counted,
  differenceText,
  sentCount,
  signedDifference,
  unitParts,
  type CountLine,
} from './stocktaking'

const BOX = { itemID: '1', itemName: '水', salUnitName: '箱', invUnitName: '瓶', salUnitConversion: 12 }
const SIX = { ...BOX, midUnitName: '提', salUnitConversion: 24, midUnitConversion: 6 }
const qty = (salUnitQty: number, midUnitQty: number, invUnitQty: number) => ({
  salUnitQty,
  midUnitQty,
  invUnitQty,
})

test.each([
  [SIX, 53, qty(2, 0, 5)],
  [BOX, 30, qty(2, 0, 6)],
  [BOX, -14, qty(-1, 0, -2)],
  [BOX, 18.5, qty(1, 0, 6.5)],
])('%o: %d in its units', (goods, smallest, parts) => {
  expect(unitParts(goods, smallest)).toEqual(parts)
})

test('a loss has the size of its parts on the newer pages, their sign on the older ones', () => {
  const line: CountLine = { ...SIX, ...qty(1, 0, 0), onhandQty: 53, onLoadQty: 25 }
  expect(counted(line)).toMatchObject({
    ...{ realQty: 24, realQtyFormat: '1箱', adjustQty: -29, profitAndlossStatus: 'A', isLess: true },
    ...{ adjustQty4Sal: 1, adjustQty4Mid: 0, adjustQty4Inv: 5 },
  })
  expect(counted(line, true)).toMatchObject({
    ...{ realQtyFormat: '1箱0提0瓶', adjustQty4Sal: -1, adjustQty4Mid: 0, adjustQty4Inv: -5 },
  })
  expect([differenceText(counted(line)), signedDifference(counted(line))]).toEqual(['1箱5瓶', '-1箱-5瓶'])
})

test('nothing was found, or just what is booked', () => {
  expect(counted({ ...BOX, onhandQty: 0 })).toMatchObject({
    realQtyFormat: '0箱0瓶',
    profitAndlossStatus: 'C',
  })
  const third = counted({ ...BOX, invUnitQty: 0.3, onhandQty: 0.1 + 0.2 })
  expect(third).toMatchObject({ adjustQty: 0, profitAndlossStatus: 'C' })
})

test('a count is sent with its sums and what was gained or lost', () => {
  const loss = { ...BOX, salUnitQty: 1, adjustQty: -2, invUnitPrice: 1.005 }
  const gain = { ...BOX, itemID: '2', invUnitQty: '3', adjustQty: 1, invUnitPrice: 3 }
  const sent = sentCount([loss, gain])
  expect(sent).toMatchObject({ totalAmt: 0.99, invCheckProfitAmt: 0.99, billSalQty: 1, billInvQty: 3 })
  expect(JSON.parse(sent.itemList)).toMatchObject([{ lineNum: 1 }, { lineNum: 2, amt: 3, invUnitQty: 3 }])
  expect(sentCount([loss])).toMatchObject({ totalAmt: -2.01, invCheckLossAmt: -2.01 })
  expect(sentCount([])).toEqual({ totalAmt: 0, billSalQty: 0, billMedQty: 0, billInvQty: 0, itemList: '' })
})
