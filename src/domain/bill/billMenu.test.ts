/*
 * Checks which menu words a bill offers, depending on its type and status, the user's rights and
 * the edition. Each bill of the first table is asked for twice, once under menu rights and once
 * under the older rules, where ownership and switches decide instead. The later tables narrow down
 * the rights and the switches one by one.
 */
import { expect, test } from 'vitest'
import { billMenu, type BillRef } from './billMenu'

/**
 * The rights to add remarks and attachments are left out, so the first table sees only the words
 * that belong to the status.
 */
const ALL = ['复制', '红冲', '审核', '作废']
const me = { id: '7', userTypeCode: '004' }
const bill = (billType: string, billStatus: string, more: Partial<BillRef> = {}): BillRef => ({
  billNo: '1',
  billType,
  billStatus,
  salesmanID: '7',
  ...more,
})
const strike = '复制 红冲 红冲并复制'

test.each([
  // type, status, further fields, family, menu with all rights, menu of an older edition
  ['XSD', 'B', {}, 'exhibition', strike, strike],
  ['XSD', 'C', {}, 'exhibition', '复制', '复制'],
  ['CHDD', 'B', {}, 'exhibition', strike, strike],
  ['XSD', 'B', { salesmanID: '8' }, 'exhibition', strike, ''],
  // The server gives ids as numbers, too.
  ['XSD', 'B', { salesmanID: 7 as unknown as string }, 'exhibition', strike, strike],
  ['CGD', 'A', { salesmanID: '8' }, 'purchase', '复制 审核 作废 作废并复制', '复制 审核 作废 作废并复制'],
  ['CGT', 'B', {}, 'purchase', strike, strike],
  ['XTY', 'A', {}, 'order', '复制 作废 作废并复制', '复制 作废 作废并复制'],
  ['XSY', 'B', {}, 'order', '复制', '复制'],
  ['DHD', 'B', { meetType: 'A' }, 'book', strike, strike],
  ['DHD', 'B', { meetType: 'B' }, 'book', '红冲', '红冲'],
  ['DHD', 'A', { meetType: 'B' }, 'book', '', ''],
  ['FYD', 'C', {}, 'cost', strike, strike],
  ['FYD', 'B', { payType: 'A', agreementUrl: 'x' }, 'cost', '', ''],
  ['DBD', 'A', { salesmanID: '8' }, 'invMove', '复制 作废', '复制 作废'],
  ['JRD', 'B', {}, undefined, '红冲', '红冲'],
  ['JOD', 'B', {}, undefined, '', ''],
  ['JOD', 'D', {}, undefined, '红冲', '红冲'],
  ['FHD', 'B', { salesmanID: '8' }, undefined, '红冲', '红冲'],
  ['FOD', 'D', {}, undefined, '红冲', '红冲'],
  ['HDD', 'B', {}, undefined, '', ''],
])('%s in status %s %o', (type, status, more, from, withRights, older) => {
  const ref = bill(type, status, more)
  expect(billMenu(ref, { rights: ALL, power: { enterpriseVersion: 100 }, user: me })).toEqual({
    from,
    operationMenu: withRights.split(' ').filter(Boolean),
  })
  // Version 99 falls under the older rules, so empty rights take no status word away; a foreign
  // salesman does, where the menu is reserved for its owner.
  expect(billMenu(ref, { rights: [], power: { enterpriseVersion: 99 }, user: me }).operationMenu).toEqual(
    older.split(' ').filter(Boolean),
  )
})

// 红冲 alone doesn't bring 红冲并复制, which needs both rights. Remarks precede attachments whatever the
// order of the rights, and DBD takes neither.
test.each([
  ['XSD', ['红冲'], '红冲'],
  ['XSD', ['复制', '追加附件', '追加备注'], '复制 追加备注 追加附件'],
  ['SKD', ['追加备注', '红冲'], '追加备注'],
  ['DBD', ['复制', '追加备注'], '复制'],
  ['XSD', [], ''],
])('%s with the rights %o offers %s', (type, rights, expected) => {
  // The old switches mean nothing where each menu has its rights.
  const power = { enterpriseVersion: 120, isAllowRed: 'N', isControlRoleMenuView: 'N' }
  expect(billMenu(bill(type, 'B'), { rights, power, user: me }).operationMenu.join(' ')).toBe(expected)
})

test.each([
  ['XSD', { isAllowRed: 'N' }, '复制'],
  ['XSD', { isControlRoleMenuView: 'N' }, '红冲'],
  ['XSD', { isAllowRed: 'N', isControlRoleMenuView: 'N' }, ''],
  ['CGD', { isAllowRed: 'N', isControlRoleMenuView: 'N' }, '复制'],
  ['FYD', { isAllowRed: 'N', isControlRoleMenuView: 'N' }, strike],
  ['JRD', { isAllowRed: 'N' }, ''],
  ['FHD', { isAllowRed: 'N' }, '红冲'],
])('%s in an older edition with %o offers %s', (type, power, expected) => {
  // His id differs from the bill's salesman, 7, so it is type 001 that lets him through. A switch
  // then only affects menus that list it: FYD and FHD list none and keep their words.
  const owner = { id: '1', userTypeCode: '001' }
  expect(billMenu(bill(type, 'B'), { rights: [], power, user: owner }).operationMenu.join(' ')).toBe(expected)
})
