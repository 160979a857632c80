/*
 * Checks which words orderMenu offers for an order by list, bill type, mall flag and state. Each
 * case of the first table runs twice, with every right in edition 100 and with none in edition 99,
 * where settings can take words away instead.
 */
import { expect, test } from 'vitest'
import { orderMenu, type OrderList } from './orderMenu'

/**
 * 作废并复制 isn't listed, though the first case expects it; the last test shows that 作废 alone doesn't
 * bring it. 接单 is the right behind 我要接单.
 */
const ALL = '复制 作废 指定车辆 接单 现金发货 挂账发货 发货 拒收 转单 撤销配送 红冲'.split(' ')

type Case = [list: OrderList, billType: string, isMallOrder: string, billStatus: string, menu: string]

test.each<Case>([
  ['manage', 'XSY', 'N', 'A', '复制 指定车辆 作废 作废并复制'],
  ['manage', 'XSY', 'Y', 'A', '指定车辆 作废'],
  ['manage', 'XSY', 'N', 'B', '复制 现金发货 挂账发货 拒收 转单 撤销配送'],
  ['manage', 'FOD', 'Y', 'B', '发货 拒收 撤销配送'],
  ['manage', 'JOD', 'N', 'C', '红冲'],
  ['manage', 'XSY', 'Y', 'C', ''],
  ['manage', 'XSY', 'N', 'D', '复制'],
  ['delivery', 'XSY', 'N', 'A', '我要接单'],
  ['delivery', 'XSY', 'Y', 'B', '现金发货 挂账发货 拒收 撤销配送'],
  ['delivery', 'FOD', 'N', 'B', '发货 拒收 撤销配送'],
  ['delivery', 'XSY', 'N', 'D', ''],
])('%s: %s, of the mall %s, in state %s', (list, billType, isMallOrder, billStatus, menu) => {
  const order = { billType, isMallOrder, billStatus }
  expect(orderMenu(order, list, { rights: ALL, power: { enterpriseVersion: 100 } }).join(' ')).toBe(menu)
  const older = orderMenu(order, list, { rights: [], power: { enterpriseVersion: 99 } })
  // Sorted, because 复制 moves to the front only where menu rights apply. The filter turns an empty
  // menu into no words, as splitting '' gives [''].
  expect([...older].sort()).toEqual(menu.split(' ').filter(Boolean).sort())
})

test.each([
  [{ isOrderInvalid: 'N' }, 'A', '指定车辆 复制'],
  [{ isControlRoleMenuView: 'N' }, 'A', '指定车辆 作废'],
  [{ isAllowRed: 'N' }, 'C', '复制'],
])('settings of older editions take words away: %o', (power, billStatus, menu) => {
  const context = { rights: [], power: { enterpriseVersion: 99, ...power } }
  expect(orderMenu({ billType: 'XSY', billStatus }, 'manage', context).join(' ')).toBe(menu)
})

test('a right gives its own word only', () => {
  const context = { rights: ['作废', '撤销配送'], power: { enterpriseVersion: 100 } }
  const menu = (billStatus: string) => orderMenu({ billType: 'XSY', billStatus }, 'manage', context)
  expect([menu('A'), menu('B')]).toEqual([['作废'], ['撤销配送']])
})
