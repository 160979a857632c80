import { expect, test } from 'vitest'
import { entriesOf } from './saved'

const BEER = { itemID: '1', itemName: '啤酒', salUnitQty: 3, salUnitPrice: 2.335, midUnitQty: '' }

test('saved lines stand in a cart as they were sold', () => {
  const plan = { isLargess: 'C', planID: '9', planDesc: '买三送一', planTotalAmt: 10.5, groupCount: 3 }
  const [beer, set, ...others] = entriesOf([BEER, { ...plan, itemList: [BEER] }, { planID: '8' }])
  expect(beer).toMatchObject({ salUnitAmt: 7.01, midUnitAmt: 0, amt: 7.01 })
  expect(set).toMatchObject({ planID: '9', totalNum: 3, totalAmt: 10.5, amt: 31.5 })
  expect(set!.itemList).toMatchObject([{ salUnitQtyOld: 3, salUnitQty: 9 }])
  expect(others).toEqual([])
})
