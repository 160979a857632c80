/*
 * Checks openTask through the real TASKS rows, with navigation mocked and storage real. Each test
 * sets the stored settings first, because routes and messages are worked out from them at the
 * moment of the tap.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { openTask } from './openTask'
import { TASKS } from './tasks'

vi.mock('@/runtime/navigation')
const page = { emit: vi.fn(), on: vi.fn(), onClose: vi.fn() }
const visited = { shop: { id: '7', customerName: '好邻居', arrearAmt: 12 }, reload: vi.fn() }
const CUSTOMER = { customerID: '7', customerName: '好邻居' }
const taskWith = (id: number) => TASKS.find((task) => task.id === id)!

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(navigateTo).mockResolvedValue(page)
  removeStored('menuID', 'contractInfo')
  // The open visit belongs to shop 7, the visited one, so its number can be read back for that
  // shop.
  writeStored('shopSalesBillNo', { billNo: 'DXD1', customerID: '7' })
  // Version 101 passes the limit of 100, which leaves isSettlementCustomer to decide between
  // accounts and single bills.
  writeStored('power', { enterpriseVersion: 101, isStrikePerOrder: 'Y' })
})

test('agreements are opened for the visited shop, with the rights of their menu', async () => {
  await openTask(taskWith(76), visited)
  expect([readStored('menuID'), readStored('contractInfo')]).toEqual([{ id: 76 }, CUSTOMER])
})

test.each([
  [70, 'N', 'collect/collectionBillList', { shopSalesBillNo: 'DXD1' }],
  [71, 'N', 'advance/advanceDetail', { shopSalesBillNo: 'DXD1' }],
  [70, 'Y', 'collect/arrears', { arrearAmt: 12 }],
  [71, 'Y', 'collect/advance', {}],
])('money (task %i, accounts: %s) is collected on %s', async (id, isSettlementCustomer, route, more) => {
  writeStored('power', { enterpriseVersion: 101, isStrikePerOrder: 'Y', isSettlementCustomer })
  await openTask(taskWith(id), visited)
  expect(navigateTo).toHaveBeenCalledWith(`/pages/functions/${route}`, {}, { updateSign: visited.reload })
  // The last row expects nothing beyond the customer: advances on an account get neither the visit
  // number nor an amount.
  expect(page.emit).toHaveBeenCalledWith('customerInfo', { ...CUSTOMER, ...more })
})
