/*
 * Follows a fee through its form: what keeps it from being sent, what the sent body holds, and
 * what a copy takes over from a saved one. Each case starts from a complete fee and changes a few
 * fields.
 */
import { expect, test } from 'vitest'
import { complaintOf, copiedFee, emptyFee, toBody, type OwnFee, type PayType } from './fee'

const choice = (text: string, more = {}) => [{ value: `id of ${text}`, text, ...more }]
const SELF = choice('我')
const FULL: OwnFee = {
  ...emptyFee(SELF),
  type: choice('油费'),
  account: choice('现金'),
  vehicle: choice('闽D1', { warehouseID: '451', warehouseName: '车仓' }),
  warehouse: choice('总仓'),
  amount: '20',
}

// Where two things are missing, the first in the order of the checks is named: without type and
// account, the type. Vehicle, employee and warehouse are each asked for by one kind only. "-" is
// no number and counts as no amount, whereas "-5" is one and gets its own complaint.
test.each<[complaint: string | undefined, PayType, Partial<OwnFee>]>([
  [undefined, 'E', {}],
  ['请选择费用类型', 'D', { type: [], account: [] }],
  ['请选择支付方式', 'E', { account: [], vehicle: [] }],
  ['请选择车辆', 'E', { vehicle: [] }],
  [undefined, 'D', { vehicle: [], warehouse: [], employee: [] }],
  ['请选择职员', 'F', { employee: [] }],
  ['请选择仓库', 'G', { warehouse: [] }],
  ['请选择经手人', 'D', { handler: [], amount: '' }],
  ['请输入金额', 'D', { amount: '0.00' }],
  ['请输入金额', 'D', { amount: '-' }],
  ['金额不能为负数', 'D', { amount: '-5' }],
])('%s: a fee of kind %s', (complaint, payType, fields) => {
  expect(complaintOf({ ...FULL, ...fields }, payType)?.[1]).toBe(complaint)
})

test('a fee is sent with the warehouse of its vehicle, and without what was left empty', () => {
  // The vehicle's warehouse 451 wins over the chosen 总仓, since it is spread later. Mileage, fuel
  // charge and remark are empty and so are missing.
  expect(toBody(FULL, 'E', ['a', 'b'])).toEqual({
    payType: 'E',
    ...{ typeID: 'id of 油费', typeName: '油费', accountID: 'id of 现金', accountName: '现金' },
    ...{ employeeID: 'id of 我', employeeName: '我', handId: 'id of 我', handName: '我' },
    ...{ warehouseID: '451', warehouseName: '车仓', licenseNum: '闽D1' },
    ...{ payAmt: '20', picStr: 'a,b' },
  })
  // Only kind "F" carries the period.
  expect(toBody(FULL, 'F', [])).toMatchObject({ startDate: FULL.period[0], endDate: FULL.period[1] })
})

test('whoever copies a colleague’s fee stands on it himself, unless he is the owner', () => {
  const saved = { employeeID: '7', employeeName: '同事', handId: '8', handName: '老张', payAmt: 20 }
  const own = copiedFee(saved, emptyFee(SELF))
  // The number 20 becomes the text that the input field holds.
  expect([own.employee, own.handler, own.amount]).toEqual([SELF, SELF, '20'])
  // An empty `self` stands for the owner, so the saved people are kept.
  const owners = copiedFee(saved, emptyFee([]))
  expect([owners.employee[0]?.text, owners.handler[0]?.text]).toEqual(['同事', '老张'])
})
