/*
 * Runs takeStock with the server calls, the dialog and the navigation mocked, and reads the
 * outcome from the stored 'invInfo'. Each test starts from the same sheet, of another warehouse
 * and with bill PKD1, which shows what takeStock replaces and what it keeps.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { findOpenCount, listCountLines } from '@/api/entryChoosers'
import { readStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { takeStock } from './stocktaking'

vi.mock('@/api/entryChoosers')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')

const warehouse = { warehouseID: '401', warehouseName: '总仓' }

beforeEach(() => {
  // Also drops answers still queued and calls already counted, on which the counts below depend.
  vi.resetAllMocks()
  writeStored('invInfo', { warehouseID: '9', remark: '旧', billNo: 'PKD1', list: ['old'], kept: 1 })
})

test('a free warehouse begins a sheet that keeps its other fields', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'N' })
  await takeStock(19, warehouse)
  const sheet = { ...warehouse, from: 'functions', remark: '', billNo: '', list: ['old'], kept: 1 }
  expect(readStored('invInfo')).toEqual(sheet)
  expect(navigateTo).toHaveBeenCalledOnce()
})

test('a count under way goes on with its lines, and only once they have come', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(confirm).mockResolvedValue(true)
  // The first reading fails, so the loop in takeStock has to ask a second time before the lines
  // arrive: hence two dialogs.
  vi.mocked(listCountLines)
    .mockRejectedValueOnce(new Error())
    .mockImplementationOnce(async () => [{ itemID: 'a', productionDate: '2024-05-01', realQty: 3 }])
  await takeStock(19, warehouse)
  expect(confirm).toHaveBeenCalledTimes(2)
  expect(readStored('invInfo')).toMatchObject({
    billNo: 'PKD2',
    from: 'report',
    remark: '',
    list: [{ itemID: 'a', isNotEdit: true, productDateList: [{ productionDate: '2024-05-01', realQty: 3 }] }],
  })
})

test('a count without a bill can only be left alone', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: '' })
  // Even a yes opens nothing here, as takeStock returns right after this dialog and PKD1 stays
  // stored.
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  expect(readStored('invInfo')).toHaveProperty('billNo', 'PKD1')
  expect(navigateTo).not.toHaveBeenCalled()
})
