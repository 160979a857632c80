/*
 * Checks which words the menu offers by status, rights and enterprise settings. Version 100 has
 * rights by button and version 99 has not: there 复制 needs no right, but 撤销装车 still needs its own,
 * and syncing isn't offered at all.
 */
import { expect, test, vi } from 'vitest'
import { menuOf } from './operations'

vi.mock('@/business/billTemplates', () => ({ withTemplates: vi.fn() }))

const ALL = ['2', '3', '39', '40', '41', '42', '43', '44']
const open = { enterpriseVersion: 100 }
const withWarehouse = { ...open, isOpenWms: 'Y' } as const

test.each([
  ['A', ALL, open, '复制 编辑'],
  ['A', ALL, { ...open, isControlRoleMenuView: 'N' }, ''],
  ['A', ALL, withWarehouse, '复制 编辑'],
  ['B', ALL, { ...withWarehouse, isControlRoleMenuView: 'N' }, '撤销审核 同步WMS'],
  ['E', ['42'], open, '撤销签收'],
  ['F', ALL, open, '复制'],
  ['D', [], { enterpriseVersion: 99, isOpenWms: 'Y' }, '复制'],
] as const)('an order in state %s, with rights %s and %o, offers %s', (status, rights, power, words) => {
  expect(menuOf({ billOrderStatus: status, isSyncWms: 'N' }, rights, power).join(' ')).toBe(words)
})
