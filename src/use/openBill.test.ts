/*
 * Follows a tapped bill through `openBill`: its type picks the page and the query, the user's
 * rights shape the menu, and the opened page hears of it in an event. Navigation and rights are
 * mocked, while the menus and the waiting are real. The tests read the last calls of `navigateTo`
 * and `emit`, so both must be cleared before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { BillRef } from '@/domain/bill/billMenu'
import { writeStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { giveUp, isWaiting } from '@/runtime/waiting'
import { openBill } from './openBill'
import { getBtnPower } from './rights'

vi.mock('@/runtime/navigation')
vi.mock('./rights')

const emit = vi.fn()
beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(getBtnPower).mockResolvedValue(['复制', '红冲', '追加备注'])
  vi.mocked(navigateTo).mockResolvedValue({ emit, on: vi.fn(), onClose: vi.fn() })
  writeStored('power', { enterpriseVersion: 100 })
})

const ref = (billType: string, more: Partial<BillRef> = {}): BillRef => ({
  billNo: '1',
  billType,
  billTypeName: '单',
  ...more,
})
/**
 * Shortens the last call to the end of its route and the options that have a value, such as
 * `arrearsDetails billNo=9`. Without a call it answers `undefined`: nothing was opened.
 */
const opened = () => {
  const [route, query = {}] = vi.mocked(navigateTo).mock.lastCall ?? []
  const options = Object.entries(query).filter(([, value]) => value !== undefined)
  return (
    route && [route.replace(/^.*\//, ''), ...options.map(([name, value]) => `${name}=${value}`)].join(' ')
  )
}

// The last column is the payload's `from`, a space, and the menu joined with commas. A lone space
// means that the page heard neither, `undefined` that no event came at all. "红冲并复制" isn't among
// the mocked rights; the menu adds it by itself.
test.each([
  ['XSD', { billStatus: 'B' }, 'salesBillDetail', 'exhibition 复制,红冲,红冲并复制,追加备注'],
  ['DBD', { billStatus: 'B' }, 'salesBillDetail', 'invMove 复制'],
  ['HDD', {}, 'salesBillDetail', ' 追加备注'],
  ['FYDA', { billStatus: 'A' }, 'salesBillDetail', 'cost 复制,追加备注'],
  ['PKDX', {}, 'salesBillDetail', ' 追加备注'],
  ['DHD', { orderMeetType: 'A' }, 'salesBillDetail', 'book 追加备注'],
  ['DHD', { orderMeetType: 'B' }, undefined, undefined],
  ['TZD', {}, undefined, undefined],
  ['PKD', {}, 'inventoryBillDetail', 'inventory '],
  ['ZHD', {}, 'compositeBillDetail', ' '],
  ['DH', {}, 'promotionBillDetail', ' '],
  ['CXD', {}, 'exhibitionBillDetail', ' '],
  ['SKD', { payType: 'A' }, 'paymentDetailAdvance', ' 追加备注'],
  ['SKD', { payType: 'C' }, 'paymentDetail', ' 追加备注'],
  ['SKD', { payType: 'X' }, 'salesBillDetail', ' 追加备注'],
  ['SKJ', { payType: 'B', settlementCustomerBillNo: '9' }, 'arrearsDetails billNo=9', undefined],
  ['SKJ', { payType: 'X' }, undefined, undefined],
  ['JOD', { billStatus: 'D', id: '7' }, 'returnBillDetail id=7', ' 红冲'],
  ['FHD', { billStatus: 'A' }, 'cashBillDetail billNo=1', ' '],
  ['WLTF', { billStatus: 'A' }, 'placementIndex billNo=1 type=2 from=history', undefined],
  ['WLTF', { billStatus: 'B' }, 'placementBillDetail billNo=1 type=2 from=history', undefined],
  ['WLHS', { billStatus: 'A' }, 'recyclingRecordIndex billNo=1 type=2 from=history', undefined],
])('%s %o opens %s', async (type, more, route, menu) => {
  await openBill(ref(type, more))
  expect(opened()).toBe(route)
  const [, payload] = emit.mock.lastCall ?? []
  expect(payload && `${payload.from ?? ''} ${payload.operationMenu ?? ''}`).toBe(menu)
})

test('a list decides which types are general, closed or only to be looked at', async () => {
  await openBill(ref('PKD'), { closed: ['PKD'] })
  expect(opened()).toBeUndefined()

  // Taken as general, the bill loses its family and with it the "复制" that it has in the table
  // above. It can't be printed because "打印" is missing from the rights.
  await openBill(ref('DBD'), { general: ['DBD'], isHistory: true })
  expect(emit.mock.lastCall![1]).toMatchObject({
    from: undefined,
    operationMenu: ['追加备注'],
    isCanPrint: false,
  })

  // The bill before has asked for the rights, so that call must be forgotten first.
  vi.mocked(getBtnPower).mockClear()
  await openBill(ref('FYD', { payType: 'B' }), { readOnly: true })
  expect(getBtnPower).not.toHaveBeenCalled()
  // The whole payload is compared, so even an empty `operationMenu` would fail here.
  expect(emit.mock.lastCall![1]).toEqual({
    billNo: '1',
    billType: 'FYD',
    title: '单',
    params: expect.objectContaining({ payType: 'B' }),
  })
})

test('while the rights are asked the page waits, and who gives up is not followed', async () => {
  // Not awaited on purpose: everything up to the question for the rights runs at once, so the
  // waiting shows right away.
  const opening = openBill(ref('XSD'))
  expect(isWaiting.value).toBe(true)
  giveUp()
  await opening
  expect(isWaiting.value).toBe(false)
  expect(navigateTo).not.toHaveBeenCalled()
})

test("a bill whose rights can't be read opens at another tap, with all that can be done", async () => {
  // Fails a single time; the second tap gets the rights that are set before each test.
  vi.mocked(getBtnPower).mockRejectedValueOnce(new Error('Lost'))
  await openBill(ref('XSD', { billStatus: 'B' }))
  expect(navigateTo).not.toHaveBeenCalled()
  await openBill(ref('XSD', { billStatus: 'B' }))
  expect(emit.mock.lastCall![1].operationMenu).toContain('红冲')
})
