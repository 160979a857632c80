import { beforeEach, expect, test, vi } from 'vitest'
import { fetchCount, findOpenCount, type SavedCount } from '@/api/stocktaking'
import { readStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { takeStock } from './start'

vi.mock('@/api/stocktaking')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')

const warehouse = { warehouseID: '401', warehouseName: '总仓' }
const LINE = { itemID: 'a', itemName: '水', productionDate: '2024-05-01', salUnitConversion: 12 }
const saved = (invUnitQty: number) =>
  ({ detailList: [{ ...LINE, onhandQty: 5, invUnitQty, availableQtyShow: 4 }] }) as unknown as SavedCount
const sheet = () => readStored<any>('invInfo')

beforeEach(() => {
  vi.resetAllMocks()
  writeStored('invInfo', { warehouseID: '9', remark: '旧', billNo: 'PKD1', list: [LINE], unanswered: '…' })
})

test('a free warehouse begins an empty sheet, but not in place of a count that is wanted', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'N' })
  vi.mocked(confirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await takeStock(19, warehouse)
  expect(sheet().billNo).toBe('PKD1')
  expect(navigateTo).not.toHaveBeenCalled()
  await takeStock(19, warehouse)
  expect(sheet()).toEqual({ ...warehouse, from: 'functions', remark: '', billNo: '', list: [] })
  expect(navigateTo).toHaveBeenCalledOnce()
})

test('a count under way goes on with its saved lines, and only once they have come', async () => {
  writeStored('invInfo', undefined)
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(confirm).mockResolvedValue(true)
  vi.mocked(fetchCount).mockRejectedValueOnce(new Error()).mockResolvedValueOnce(saved(3))
  await takeStock(19, warehouse)
  expect(confirm).toHaveBeenCalledTimes(2)
  const counted = { realQty: 3, adjustQty: -2, availableQty: 4, productionDate: '2024-05-01' }
  expect(sheet()).toMatchObject({
    ...{ ...warehouse, billNo: 'PKD2', from: 'report', remark: '' },
    list: [{ ...counted, isNotEdit: true, productDateList: [counted] }],
  })
})

test('what the phone has of the same count goes on, also from the goods list and without the saved lines', async () => {
  const [first, second] = [LINE, { ...LINE, itemID: 'b' }]
  writeStored('invInfo', { ...warehouse, billNo: 'PKD2', list: [first], counting: [first, second] })
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(fetchCount).mockRejectedValue(new Error())
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  expect(confirm).toHaveBeenCalledOnce()
  expect(sheet()).toEqual({ ...warehouse, billNo: 'PKD2', from: 'report', list: [first, second] })
})

test('of a count that somebody else has saved meanwhile the user says which lines hold', async () => {
  const own = { ...LINE, invUnitQty: 1 }
  const begun = { ...warehouse, billNo: 'PKD2', list: [own] }
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(fetchCount).mockResolvedValue(saved(3))
  const goOn = async (prefersSaved: boolean) => {
    vi.mocked(confirm).mockReset().mockResolvedValueOnce(true).mockResolvedValueOnce(prefersSaved)
    await takeStock(19, warehouse)
    return sheet().list[0].invUnitQty
  }
  writeStored('invInfo', begun)
  expect(await goOn(false)).toBe(1)
  // Asked once, and not again about the same lines.
  expect(await goOn(true)).toBe(1)
  expect(confirm).toHaveBeenCalledOnce()
  writeStored('invInfo', begun)
  expect(await goOn(true)).toBe(3)
})

test('a count without a bill can only be left alone', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: '' })
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  expect(sheet().billNo).toBe('PKD1')
  expect(navigateTo).not.toHaveBeenCalled()
})
