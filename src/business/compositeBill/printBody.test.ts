/*
 * Checks the body that printBody makes of a cart: promotions spread into goods, and materials
 * sorted into those put and those recovered. Each test passes only the cart fields it is about;
 * `body` adds the customer, the sale warehouse and a fixed day and user, so no session or clock is
 * needed.
 */
import { expect, test } from 'vitest'
import { printBody } from './printBody'

const CONTEXT = { today: '2024-05-17', user: { id: '7', userName: '小林' } }
const line = (fields: object) => ({ itemID: '1', itemName: '水', billType: 'XSD', ...fields })
const body = (cart: object) => printBody({ customerID: '9', saleWarehouseID: '3', ...cart }, CONTEXT)

test('promotions are printed as their goods; nothing of the cart is changed', () => {
  // `unanswered` is here to be dropped: the body expected below must come without it.
  const cart = {
    unanswered: '便民超市',
    saleItemList: [
      line({ planID: '5', planDesc: '套餐', itemList: [line({ salUnitQty: 2 }), line({ invUnitQty: 3 })] }),
      line({ itemName: '茶', sal: 1 }),
    ],
  }
  // The body is spread from the cart and may share its inner lists, so a deep copy taken before
  // the call is what reveals a change to them.
  const before = structuredClone(cart)
  // Numbers run on across the spread goods: 1 and 2 for the promotion, 3 for the tea. Quantities
  // that printedLine sets to undefined don't matter, as toEqual passes over them.
  expect(body(cart)).toEqual({
    customerID: '9',
    saleWarehouseID: '3',
    billType: 'ZHD',
    saleItemList: [
      line({ lineNum: 1, salUnitQty: 2, sal: 2 }),
      line({ lineNum: 2, invUnitQty: 3, inv: 3 }),
      line({ lineNum: 3, itemName: '茶', sal: 1 }),
    ],
    materialPutList: [],
    materialRecoveryList: [],
  })
  expect(cart).toEqual(before)
})

test('display materials leave the sale, but for the packaging of the goods', () => {
  const packaging = {
    materialID: '1',
    materialNum: 1,
    materialAttribute: 'MaterialAttribute_A',
    isNotEdit: true,
  }
  const shelf = { materialID: '2', materialNumRel: 2, invQty: 2, totalAmt: 10.05 }
  // Three materials on one line have three fates: the packaging stays with the goods, the shelf
  // moves to the put list, and the one with number 0 appears in neither.
  const { saleItemList, materialPutList } = body({
    saleItemList: [line({ materialDetail: [packaging, shelf, { materialID: '3', materialNum: 0 }] })],
    materialPutItemList: [{ materialID: '4', invQty: 1, totalAmt: 3 }],
    materialPutWarehouseID: '8',
  })
  expect(saleItemList[0]!.materialDetail).toEqual([packaging])
  // Order matters here: what left a sale line comes first, from the sale warehouse 3, then what
  // was put without goods, from warehouse 8.
  expect(materialPutList).toMatchObject([
    {
      queryType: 'B',
      warehouseID: '3',
      invQty: 2,
      totalAmt: 10.05,
      salesmanName: '小林',
      materialItemList: [shelf],
      payList: [{ payAmt: 10.05 }],
    },
    { queryType: 'A', warehouseID: '8', totalAmt: 3 },
  ])
})

test('recovered materials: of promotions, of their goods and other lines, then those without goods', () => {
  const goods = line({ recoveryInfoList: [{ totalAmt: 4, recoveryNum: 2, unitName: '个' }] })
  const { materialRecoveryList } = body({
    saleItemList: [
      line({
        planID: '5',
        itemList: [goods],
        recoveryInfoList: [{ materialDetail: [{ convertContent: '水×2箱' }, {}] }],
      }),
    ],
    materialRecoveryItemList: [
      { recoveryNum: 1, convertContentMoney: 2.5, convertType: 'ConvertType_C' },
      { recoveryNum: 3, convertContentMoney: 7, convertType: 'ConvertType_B' },
    ],
  })
  // The text is turned from goods first to quantity first, and a missing one becomes empty. The
  // record of the goods has no convertContentMoney, so its total stays 4, while its 2 pieces are
  // copied into the fields of a printed line. The last record counts 1 + 3 pieces, but only the
  // 2.5 that is paid in money.
  expect(materialRecoveryList).toMatchObject([
    { queryType: 'A', materialDetail: [{ convertContentStr: '2箱水' }, { convertContentStr: '' }] },
    { queryType: 'B', lineNumber: 1, totalAmt: 4, invUnitQty: 2, invUnitName: '个' },
    { queryType: 'A', invQty: 4, totalAmt: 2.5, returnDepositType: 'ReturnDeposit_A' },
  ])
})
