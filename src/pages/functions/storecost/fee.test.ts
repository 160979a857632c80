/*
 * Checks which complaint a store fee raises first and what is sent for it, for two ways of paying.
 * One base fee serves both ways, and each case overrides just the fields it is about.
 */
import { expect, test } from 'vitest'
import { complaintOf, GENERAL_BRAND, toBody, WAYS, type StoreFee } from './fee'

const [CASH, DEBT] = WAYS
/**
 * Valid in cash but not as debt, whose amount is negative: the first two cases differ in nothing
 * but the way.
 */
const FEE: StoreFee = {
  period: ['2024-05-01', '2024-05-31'],
  type: [{ value: '1', text: '陈列费' }],
  handler: [{ value: '2', text: '小燕' }],
  account: [{ value: '1001', text: '现金' }],
  brand: [GENERAL_BRAND],
  ...{ cash: '30', cashRemark: '堆头', debt: '-5', debtRemark: '' },
}

// Rows with two gaps pin the order of the checks: with brand and type both empty, DEBT complains
// of the brand and CASH of the type, so cash asks for no brand. The last row shows that debt needs
// no account.
test.each([
  [undefined, CASH, {}],
  ['金额不能为负数', DEBT, {}],
  ['请填写品牌名称', DEBT, { brand: [], type: [] }],
  ['请填写费用类型名称', CASH, { brand: [], type: [] }],
  ['请输入金额', CASH, { cash: '0', handler: [] }],
  ['请选择经手人', CASH, { handler: [], account: [] }],
  ['请选择支付方式', CASH, { account: [] }],
  [undefined, DEBT, { account: [], debt: '5' }],
] as const)('%s: a fee paid in its way', (complaint, way, fields) => {
  expect(complaintOf({ ...FEE, ...fields }, way)?.[1]).toBe(complaint)
})

test('each way sends its own amount, and a copy belongs to no visit', () => {
  const shop = { customerID: '9', customerName: '店' }
  const cash = toBody(FEE, CASH, { ...shop, vehicleNo: 'DXD1' })
  expect(cash).toMatchObject({ payType: 'A', payAmt: '30', remark: '堆头', accountID: '1001' })
  expect(cash).toMatchObject({ shopSalesBillNo: 'DXD1', endDate: '2024-05-31', handId: '2' })
  // This shop has no vehicleNo, which must give an empty bill number rather than a missing one.
  const debt = toBody(FEE, DEBT, shop)
  expect(debt).toMatchObject({ payType: 'C', arrearAmt: '-5', brandName: '综合品牌', shopSalesBillNo: '' })
  expect(debt).not.toHaveProperty('payAmt')
})
