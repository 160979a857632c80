/*
 * Checks how `withTemplates` joins undoing a bill with copying it, and what a copy takes along.
 * The server calls, the dialog and navigation are mocked, while storage is real, so the tests can
 * look at the stored entries themselves. What matters is the order: consent first, then undoing,
 * then the copy.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchBill, listCopiedLines } from '@/api/bills'
import { listButtonRights } from '@/api/menus'
import { listBillParts } from '@/api/saleEntry'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { withTemplates } from './billTemplates'

vi.mock('@/api/bills')
vi.mock('@/api/menus')
vi.mock('@/api/saleEntry')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')

const begun = { customerID: '7', saleItemList: [{ itemID: 'begun' }] }
const saved = { billNo: 'ZHD1', billType: 'ZHD', customerID: '7', detailList: [] }

// Each case starts with a begun entry in storage and with call counts at zero, so the entry can
// only be lost through the case itself.
beforeEach(() => {
  vi.clearAllMocks()
  removeStored('outStoreBillInfo')
  writeStored('entryInfo', begun)
  vi.mocked(fetchBill).mockResolvedValue(saved)
  vi.mocked(listBillParts).mockResolvedValue([])
  vi.mocked(listButtonRights).mockResolvedValue([{ buttonID: 12, buttonDesc: '保存', isEnabled: 'Y' }])
})

test.each([
  ['stays when its copy would replace a begun one against the wish of the user', false],
  ['is undone once he agrees, and then copied', true],
])('a bill %s', async (_, isAgreed) => {
  vi.mocked(confirm).mockResolvedValue(isAgreed)
  // Looks at storage at the moment of undoing: the begun entry must still be there, because
  // undoing may fail and the copy mustn't have replaced it yet.
  const strike = vi.fn(async () => expect(readStored('entryInfo')).toEqual(begun))
  const { 红冲并复制: both } = withTemplates<typeof saved>('ZHD', { 红冲: { run: strike } })
  expect((await both!.run(saved)) !== false).toBe(isAgreed)
  expect(strike).toHaveBeenCalledTimes(isAgreed ? 1 : 0)
  // Even with consent, `run` opens no page; that is left to `then`.
  expect(navigateTo).not.toHaveBeenCalled()

  // `then` is called after a refusal as well, and must open nothing there.
  await (both!.then as (bill: object) => unknown)(saved)
  expect(navigateTo).toHaveBeenCalledTimes(isAgreed ? 1 : 0)
})

test.each([
  ['an order of a meeting', { billType: 'DHD' }, 'cartList'],
  ['goods given as a fee', { billType: 'FYD', payType: 'B' }, 'storeList'],
])('a copy of %s has the lines, too, that its page leaves out', async (_, kind, cart) => {
  const [beer, water] = [{ itemID: '1' }, { itemID: '2' }]
  vi.mocked(navigateTo).mockResolvedValue({ emit: vi.fn(), on: vi.fn(), onClose: vi.fn() })
  vi.mocked(listCopiedLines).mockResolvedValue([beer, water])
  // The bill itself holds only the beer, while the mocked line list has beer and water; both must
  // arrive in the stored cart.
  await withTemplates(kind.billType, {}).复制!.run({ ...kind, billNo: '1', detailList: [beer] })
  expect(readStored(cart)).toMatchObject({ list: [beer, water] })
})
