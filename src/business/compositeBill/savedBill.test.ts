/*
 * Checks how a saved composite bill, or one part of it, becomes a new draft. The server, messages,
 * questions and navigation are mocked but storage is not, so the tests read the draft back under
 * its key. Before each test the stored drafts are removed and the mocks get answers that let a
 * copy through; a test then changes just the answer it is about. A strike passed along must run
 * only when the copy can be saved as a whole.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchBill, fetchCopyMenu } from '@/api/bills'
import { listButtonRights } from '@/api/menus'
import { listBillParts } from '@/api/saleEntry'
import { planAmount, planLine, type PlanLine } from '@/domain/bill/plans'
import { toast } from '@/platform/feedback'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { copyComposite, copyPart, type SavedComposite } from './savedBill'

vi.mock('@/api/bills')
vi.mock('@/api/menus')
vi.mock('@/api/saleEntry')
vi.mock('@/platform/feedback')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')

/**
 * `billType` is empty so that the kind seen in a copy can only come from the part, which linesOf
 * writes over each line.
 */
const beer = (isLargess = 'Z') => ({ itemID: '1', itemName: '啤酒', billType: '', salUnitQty: 1, isLargess })
const part = (billType: string, isLargess?: string) => ({
  ...{ billNo: billType, billType, typeName: billType },
  itemList: [beer(isLargess)],
})
/**
 * The return stands before the sale, which decides the kind that a copy is opened with. The sale
 * is marked F so that its change to Z shows.
 */
const SAVED: SavedComposite = {
  ...{ billNo: 'ZHD1', customerID: '7', customerName: '好邻居' },
  ...{ saleWarehouseID: '401', saleIsOverOut: 'Y' },
  detailList: [part('XST'), part('XSD', 'F')],
}

beforeEach(() => {
  vi.clearAllMocks()
  removeStored('entryInfo', 'inStoreEntry', 'outStoreBillInfo', 'inStoreBillInfo')
  // NaN is falsy, so the copy falls back to the work-bench menu, 63.
  vi.mocked(fetchCopyMenu).mockResolvedValue(NaN)
  vi.mocked(fetchBill).mockResolvedValue(SAVED)
  vi.mocked(listBillParts).mockResolvedValue([])
  // Button 12 is enough to save; with 21 alone, a copy that strikes is refused.
  mayPress(12)
})
const mayPress = (buttonID: number) =>
  vi.mocked(listButtonRights).mockResolvedValue([{ buttonID, buttonDesc: '', isEnabled: 'Y' }])
const copy = () => readStored<Record<string, unknown>>('entryInfo')

test('a copy has the lines and warehouses of the bill, and sells what was redeemed', async () => {
  await copyComposite(SAVED)
  expect(copy()).toMatchObject({
    ...{ customerID: '7', saleWarehouseID: '401', saleIsOverOut: 'Y', returnWarehouseID: '' },
    saleItemList: [{ billType: 'XSD', isLargess: 'Z', isLargessFormat: '正常' }],
    returnItemList: [{ billType: 'XST' }],
    exchangeItemList: [],
  })
  expect(copy()).not.toHaveProperty('billNo')
  const page = '/pages/functions/entry/orderShopping'
  expect(navigateTo).toHaveBeenCalledWith(page, { menuID: 63, isCopy: 1, billType: 'XST' })
})

test('what had been struck alone is not booked again with the rest, but can be copied', async () => {
  const bill = { ...SAVED, detailList: [{ ...part('XST'), billStatus: 'C' }, part('XSD')] }
  // With a strike given, the part with status C is filtered out first. The sale is then the first
  // part left, so the draft takes the kind XSD.
  await copyComposite(bill, async () => {})
  expect(copy()).toMatchObject({ saleItemList: [{}], returnItemList: [], billType: 'XSD' })
  // The draft just written belongs to the same customer and would stop the second copy with a
  // question.
  removeStored('entryInfo', 'outStoreBillInfo')
  await copyComposite(bill)
  expect(copy()).toMatchObject({ saleItemList: [{}], returnItemList: [{}] })
})

test('what the menu has no tab for is not copied', async () => {
  vi.mocked(listBillParts).mockResolvedValue([{ businessType: 'XSD', isSelected: 'Y' }])
  await copyComposite(SAVED)
  expect(copy()).toMatchObject({ saleItemList: [{ billType: 'XSD' }], returnItemList: [] })
  vi.mocked(navigateTo).mockClear()
  // The one part asked for is the one without a tab, so nothing is left to copy and no page opens.
  await copyPart({ billNo: 'XST1', billType: 'XST', synthesizeBillNo: 'ZHD1' })
  expect(navigateTo).not.toHaveBeenCalled()
})

test.each([
  [
    'has a part that the menu has not',
    () => vi.mocked(listBillParts).mockResolvedValue([{ businessType: 'XSD', isSelected: 'Y' }]),
    '退货未开通，单据未红冲',
  ],
  ['could not be saved again', () => mayPress(21), '您没有保存或结账的权限，单据未红冲'],
])('a bill that %s is not struck for its copy', async (_, narrow, text) => {
  narrow()
  const strike = vi.fn()
  await copyComposite(SAVED, strike)
  // Both refusals come before the draft is placed, and the strike is only handed over there, so
  // neither has happened.
  expect([strike.mock.calls, copy()]).toEqual([[], undefined])
  expect(toast).toHaveBeenCalledWith(text)
})

test('a copy of three sets with six boxes can be raised to four with eight', async () => {
  const goods = { itemID: '1', itemName: '水', billType: '', salUnitQty: 6, salUnitPrice: 89.5 }
  // The amount is that of one set: 6 boxes in 3 sets make 2 a set, and 2 × 89.5 = 179. Four sets
  // then need 8 boxes and cost 4 × 179 = 716.
  const plan = { planID: '9', planTotalAmt: '179', groupCount: '3', itemList: [goods] }
  await copyComposite({ ...SAVED, detailList: [{ ...part('XSD'), itemList: [plan] }] })
  const [set] = (copy()!.saleItemList as PlanLine[]) ?? []
  const raised = planLine(set!, 4)
  expect([set!.qty, set!.itemList[0]!.salUnitQty]).toEqual([3, 6])
  expect([planAmount(raised), raised.itemList[0]!.salUnitQty]).toEqual([716, 8])
})

test('one part is copied alone, under the menu that the server names', async () => {
  vi.mocked(fetchCopyMenu).mockResolvedValue(83)
  await copyPart({ billNo: 'XSD1', billType: 'XSD', synthesizeBillNo: 'ZHD1', remark: '急' })
  expect(copy()).toBeUndefined()
  // Under menu 83 the draft lies beneath another key than at the work-bench. The whole bill is
  // fetched for its warehouses, but the return in it is left out, and the remark comes from the
  // part.
  expect(readStored('inStoreEntry')).toMatchObject({
    ...{ billType: 'XSD', remark: '急', returnItemList: [] },
    saleItemList: [{ itemID: '1' }],
  })
})

test.each([
  ['of another customer becomes his draft', '8', true],
  ['of the same customer stays, unless the user says otherwise', '7', false],
])('an unfinished bill %s', async (_, customerID, isCopied) => {
  // The copied bill is of customer 7, so 8 stands for another customer and 7 for the same one.
  const begun = { customerID, saleItemList: [beer()] }
  writeStored('entryInfo', begun)
  await copyComposite(SAVED)
  expect(navigateTo).toHaveBeenCalledTimes(isCopied ? 1 : 0)
  expect(confirm).toHaveBeenCalledTimes(isCopied ? 0 : 1)
  // The draft of another customer is set aside under his ID without a question. For the same
  // customer the mocked question answers nothing, which counts as a no, so his draft stays in
  // place.
  const kept = isCopied ? readStored<object>('outStoreBillInfo') : { [customerID]: copy() }
  expect(kept).toEqual({ [customerID]: begun })
})

test('a refused copy writes nothing', async () => {
  // The menu is asked for before anything is stored, so a failure here leaves no trace.
  vi.mocked(fetchCopyMenu).mockRejectedValue(new Error('refused'))
  await expect(copyComposite(SAVED)).rejects.toThrow()
  expect(copy()).toBeUndefined()
})

test('without knowing what its menu has, a bill is copied, but not struck for it', async () => {
  vi.mocked(listBillParts).mockRejectedValue(new Error('no network'))
  // A strike needs certainty about the tabs, so the failed request is passed on. Without one, the
  // same failure counts as no restriction and both parts are copied.
  const strike = vi.fn()
  await expect(copyComposite(SAVED, strike)).rejects.toThrow()
  expect([strike.mock.calls, copy()]).toEqual([[], undefined])
  await copyComposite(SAVED)
  expect(copy()).toMatchObject({ saleItemList: [{}], returnItemList: [{}] })
})
