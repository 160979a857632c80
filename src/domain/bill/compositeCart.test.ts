/*
 * Runs `billAmounts` on small carts, first for the unit counts of each part, then for the money of
 * goods, returns and deposits that add up to the final sum.
 */
import { expect, test } from 'vitest'
import { billAmounts, type CompositeCart } from './compositeCart'

const crate = { materialID: '1', totalAmt: 20, isNotEdit: true }
const box = { ...crate, materialAttribute: 'MaterialAttribute_A', totalAmt: 3 }
const goods = { itemID: '1', itemName: '啤酒', billType: 'XSD', totalAmt: 75, materialDetail: [crate, box] }

test('a bill tells how much of its goods it holds, part by part', () => {
  const [line, other] = [
    { ...goods, salUnitQty: 2, invUnitQty: 0.5 },
    { ...goods, salUnitQty: 1 },
  ]
  const cart = { saleItemList: [line, other], orderMeetBackItemList: [other] }
  // `other` lies in two parts and counts in each: salSale is 2 + 1 = 3, salReturnMeet is 1.
  expect(billAmounts(cart)).toMatchObject({ salSale: 3, midSale: 0, invSale: 0.5, salReturnMeet: 1 })
})

test('deposits are due beside the goods, less what is paid back; boxes of the goods are free', () => {
  const cart = {
    saleItemList: [
      {
        ...goods,
        recoveryInfoList: [
          { convertType: 'ConvertType_C', totalAmt: 3.2 },
          { convertType: 'ConvertType_B', totalAmt: 9 },
        ],
      },
      { ...goods, planID: '7', planDesc: '', qty: 2, totalAmt: 50, materialDetail: null, itemList: [goods] },
    ],
    returnItemList: [{ ...goods, billType: 'XST', totalAmt: 30 }],
    materialPutItemList: [{ totalAmt: 10 }, { totalAmt: 5.5 }],
    materialRecoveryItemList: [
      { convertType: 'ConvertType_C', convertContentMoney: 6 },
      { convertType: 'ConvertType_B', convertContentMoney: 7 },
    ],
  } as unknown as CompositeCart
  // Goods are 75 + 2 × 50 = 175, less 30 is 145. Deposits are 20 for the crate of the plain line
  // and 20 for the one inside the set, plus 15.5 put, less 3.2 and 6 of type C, so 46.3.
  expect(billAmounts(cart)).toMatchObject({
    ...{ saleTotalAmt: 175, returnTotalAmt: 30, totalAmtAll: 145 },
    ...{ materialAmtAll: 46.3, totalAmtAllSum: 191.3 },
  })
})
