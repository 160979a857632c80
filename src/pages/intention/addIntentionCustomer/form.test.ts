import { expect, test } from 'vitest'
import { complaintOf, toFields, toForm } from './form'

const KNOWN = {
  id: '7',
  customerName: '海湾便利店（一店）',
  classifyID: 901,
  classifyName: '便利店',
  domainID: '10',
  domainDesc: '思明区',
  customerStatus: 1,
  competitorUnit: '箱',
  competitorPrice: 35,
  remark: '周一休息',
}

test('what the user empties on a known prospect is emptied on the server', () => {
  const fields = toFields({ ...toForm(KNOWN), remark: '', unit: [] }, true)
  expect(fields).toMatchObject({
    classifyID: 901,
    customerStatus: '1',
    competitorPrice: '35',
    competitorUnit: '',
    remark: '',
  })
})

test('a new prospect is sent with what was filled in', () => {
  expect(toFields({ ...toForm({}), customerName: '海湾', boss: '陈' }, false)).toEqual({
    customerName: '海湾',
    boss: '陈',
    customerStatus: '0',
  })
})

test.each([
  ['', '请输入客户名称'],
  ['海湾 便利店', '请输入正确的客户名称'],
  ['海湾-便利店', '请输入正确的客户名称'],
  ['A.b_1*(海湾)（一店）', undefined],
])('the name "%s": %s', (customerName, complaint) => {
  expect(complaintOf({ ...toForm(KNOWN), customerName })).toBe(complaint)
})
