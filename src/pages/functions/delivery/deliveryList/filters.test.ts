/*
 * Checks how one answer of the filter page becomes a query, the choices to show again and a
 * summary in words.
 */
import { expect, test } from 'vitest'
import { filtersOf } from './filters'

test('several customers are asked for by their quoted ids, a type by its code', () => {
  const customers = [
    { value: 7, text: '好邻居' },
    { value: 8, text: '福满仓' },
  ]
  const type = { value: 'XSY', text: '销售订单' }
  const answer = {
    range: { submitName: 'range', submitText: '日期', selected: ['2024-05-01', '2024-05-17'] },
    customerID: {
      ...{ submitName: 'customerID', submitText: '客户名称' },
      ...{ selected: '好邻居,福满仓', list: customers },
    },
    billType: { submitName: 'billType', submitText: '单据类型', selected: type, list: [type] },
    domain: { submitName: 'domainID', submitText: '大片区', selected: '', list: [] },
  }
  // The query goes by `submitName`, while `shown` keeps the key of the answer: the same filter is
  // `domainID` in one and `domain` in the other. With nothing selected, it is missing from the
  // summary.
  expect(filtersOf(answer)).toEqual({
    query: {
      ...{ beginDate: '2024-05-01', endDate: '2024-05-17' },
      ...{ customerID: "'7','8'", billType: 'XSY', domainID: '' },
    },
    shown: {
      ...{ beginDate: '2024-05-01', endDate: '2024-05-17' },
      ...{ customerID: customers, billType: type, domain: [] },
    },
    summary: '日期：2024-05-01至2024-05-17； 客户名称：好邻居,福满仓； 单据类型：销售订单',
  })
})
