/*
 * Runs names through complaintOf with category and area filled in, so only the name can be
 * complained of.
 */
import { expect, test } from 'vitest'
import { complaintOf } from './form'

const KNOWN = { classifyID: 901, domainID: '10' }

test.each([
  ['', '请输入客户名称'],
  ['海湾 便利店', '请输入正确的客户名称'],
  ['海湾-便利店', '请输入正确的客户名称'],
  ['A.b_1*(海湾)（一店）', undefined],
])('the name "%s": %s', (customerName, complaint) => {
  expect(complaintOf({ ...KNOWN, customerName })?.[1]).toBe(complaint)
})
