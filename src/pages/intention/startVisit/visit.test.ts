/*
 * Checks what complaintOf says of an incomplete visit and what toVisit makes of a complete one.
 * The cases start from MET, a visit that lacks nothing, and vary it.
 */
import { expect, test } from 'vitest'
import { complaintOf, newSale, NO_VISIT, toVisit } from './visit'

const SHOP = { incustomerID: '7', incustomerName: '海湾便利店' }
const MET = { ...NO_VISIT, contacts: '陈老板', intention: [{ value: 2, text: '有意向' }] }
const SALE = {
  item: [{ value: 'i1', text: '纯净水' }],
  unit: [{ value: 'u1', text: '箱' }],
  billQty: '3',
  billPrice: '28.5',
}

test.each([
  [{ ...MET, contacts: '' }, [], false, '请输入拜访人'],
  [{ ...MET, intention: [] }, [], false, '请选择意向指数'],
  [{ ...MET, intention: [] }, [], true, undefined],
  [{ ...MET, isSale: '1' }, [SALE, { ...SALE, unit: [] }], false, '商品详情中带*号的请填写完整'],
  // What isn't shown can't be missing.
  [MET, [newSale()], false, undefined],
])('%#: a visit lacks nothing, or its user is told what', (form, sales, isCustomer, complaint) => {
  expect(complaintOf(form, sales, isCustomer)?.[1]).toBe(complaint)
})

test('a visit is sent with what was sold, and without what was left open', () => {
  // toEqual ignores undefined values but not empty strings, so an empty post or remark that
  // slipped through would fail here.
  expect(toVisit(SHOP, { ...MET, isSale: '1' }, [SALE], ['/a.jpg', '/b.jpg'])).toEqual({
    ...SHOP,
    contacts: '陈老板',
    intentionDesc: 2,
    isSale: '1',
    saleDetailList: [
      { itemID: 'i1', itemName: '纯净水', unitNameID: 'u1', unitName: '箱', billQty: '3', billPrice: '28.5' },
    ],
    picUrl: '/a.jpg,/b.jpg',
  })
  // MET has isSale '0', so the sale passed in is dropped, while the '0' itself is sent.
  expect(toVisit(SHOP, MET, [SALE], [])).toMatchObject({ isSale: '0', saleDetailList: [] })
})
