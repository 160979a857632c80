/*
 * Checks what openHandInBill does with a row of the hand-in: which words the menu gets, which page
 * a collection opens, and which types open nothing. Navigation and rights are mocked, but the menu
 * itself is built by the real code from rights, stored settings and bill status.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { writeStored } from '@/platform/storage'
import { navigateTo, pageStack } from '@/runtime/navigation'
import { getBtnPower } from '@/use/rights'
import { openHandInBill } from './openHandInBill'

vi.mock('@/runtime/navigation')
vi.mock('@/use/rights')

const emit = vi.fn()
beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(pageStack).mockReturnValue([])
  // 追加备注 is granted in each test, so its absence from the expected menus shows that the hand-in
  // filtered it out.
  vi.mocked(getBtnPower).mockResolvedValue(['复制', '红冲', '追加备注'])
  vi.mocked(navigateTo).mockResolvedValue({ emit, on: vi.fn(), onClose: vi.fn() })
  writeStored('userTypeCode', { userTypeCode: '001' })
})

const open = (billType: string, more: object = {}) =>
  openHandInBill({ id: 'JZ1', sourceBillNo: `${billType}1`, billType, ...more }, vi.fn())
/**
 * The menu travels in the payload of the last emit, the second argument after the event's name.
 */
const words = () => emit.mock.lastCall?.[1].operationMenu?.join()

test('nothing is added to a bill from the hand-in, and the rights of old bills hold', async () => {
  writeStored('power', { enterpriseVersion: 100 })
  await open('XSD', { billStatus: 0, sourceBillStatus: 'B' })
  expect(words()).toBe('复制,红冲,红冲并复制')
  expect(getBtnPower).toHaveBeenCalledWith(1, '29', 'XSD')
})

test.each([
  ['XSD', 'B', '复制'],
  ['FHD', 'B', '红冲'],
  ['XSY', 'A', '复制,作废,作废并复制'],
  ['FYD', 'B', '复制,红冲,红冲并复制'],
])('of the settings only one takes words away: %s', async (type, sourceBillStatus, menu) => {
  // All three are stored as N, but openHandInBill passes only isAllowRed on to billMenu. That is
  // why XSY keeps 作废 despite isOrderInvalid, while XSD loses 红冲.
  const power = { isAllowRed: 'N', isControlRoleMenuView: 'N', isOrderInvalid: 'N' }
  writeStored('power', { enterpriseVersion: 99, ...power })
  await open(type, { sourceBillStatus })
  expect(words()).toBe(menu)
})

// The row's type is a bare SK both times, so the number has to decide. SKJ7 opens with the
// settlement number 9 in the query; SKD7 has no billNo there and sends its number with the event
// instead.
test.each([
  ['SKJ7', { payType: 'B', settlementCustomerBillNo: '9' }, 'collect/arrearsDetails', '9'],
  ['SKD7', { payType: 'A' }, 'report/paymentDetailAdvance', undefined],
])('the number %s tells which collection it is', async (sourceBillNo, more, page, billNo) => {
  await open('SK', { sourceBillNo, ...more })
  const [route, query] = vi.mocked(navigateTo).mock.lastCall!
  expect(route).toContain(page)
  expect(query?.billNo).toBe(billNo)
  if (!billNo) expect(emit.mock.lastCall![1]).toMatchObject({ billNo: sourceBillNo, billType: 'SK' })
})

test('some types open nothing', async () => {
  for (const type of ['QTSR', 'JHD', 'TZD']) await open(type)
  expect(navigateTo).not.toHaveBeenCalled()
})
