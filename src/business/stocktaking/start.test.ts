/*
 * Runs takeStock and withOthers against a mocked server, mocked questions and mocked navigation,
 * while storage, drafts and the merging of counts are the real ones. Most tests put a sheet into
 * storage, queue the answers of server and user, call takeStock and read the sheet back. The order
 * of the queued answers matters, as each confirm takes the next one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchCount, findOpenCount, listBooks, startCount, type SavedCount } from '@/api/stocktaking'
import { ServerFailure } from '@/common/request'
import { readStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { giveUp } from '@/runtime/waiting'
import { endDrafts } from '@/store/drafts'
import { withOthers } from './saving'
import { sheetLine, takeStock } from './start'

vi.mock('@/api/stocktaking')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/navigation')

const warehouse = { warehouseID: '401', warehouseName: '总仓' }
const LINE = { itemID: 'a', itemName: '水', productionDate: '2024-05-01', salUnitConversion: 12 }
/**
 * Five in the books: saved(3) is a count of 3 and so a difference of 3 - 5 = -2.
 */
const saved = (invUnitQty: number) =>
  ({ detailList: [{ ...LINE, onhandQty: 5, invUnitQty, availableQtyShow: 4 }] }) as unknown as SavedCount
const sheet = () => readStored<any>('invInfo')

beforeEach(() => {
  vi.resetAllMocks()
  // This sheet belongs to another warehouse. Where a test finds PKD1 again, nothing has replaced
  // it. The reset before it also drops queued answers that a test left unused.
  writeStored('invInfo', { warehouseID: '9', remark: '旧', billNo: 'PKD1', list: [LINE], unanswered: '…' })
})

test('a free warehouse begins an empty sheet, but not in place of a count that is wanted', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'N' })
  // The first call is refused and keeps the old sheet, the second is agreed to.
  vi.mocked(confirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await takeStock(19, warehouse)
  expect(sheet().billNo).toBe('PKD1')
  expect(navigateTo).not.toHaveBeenCalled()
  await takeStock(19, warehouse)
  // toEqual, not toMatchObject: the old remark and the words about an unanswered save must be
  // gone.
  expect(sheet()).toEqual({ ...warehouse, from: 'functions', remark: '', billNo: '', list: [] })
  expect(navigateTo).toHaveBeenCalledOnce()
})

test('a count under way goes on with its saved lines, and only once they have come', async () => {
  writeStored('invInfo', undefined)
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(confirm).mockResolvedValue(true)
  // A single takeStock uses up both answers: the first request fails, the second brings the lines,
  // and the user is asked twice on the way.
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
  // "counting" is what the goods list hasn't handed over; it holds one line more than "list" and
  // wins over it. In the result it has become the list.
  writeStored('invInfo', { ...warehouse, billNo: 'PKD2', list: [first], counting: [first, second] })
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(fetchCount).mockRejectedValue(new Error())
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  expect(confirm).toHaveBeenCalledOnce()
  expect(sheet()).toEqual({ ...warehouse, billNo: 'PKD2', from: 'report', list: [first, second] })
})

test('what somebody else has saved meanwhile stands beside the own lines; where both differ the user says what holds', async () => {
  // Goods a are counted on both sides, 1 here and 3 there; b is only on the phone and c only on
  // the server. So a alone is disputed.
  const own = { ...LINE, invUnitQty: 1 }
  const begun = { ...warehouse, billNo: 'PKD2', list: [own, { ...own, itemID: 'b' }] }
  const [theirs] = saved(3).detailList!
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: 'PKD2' })
  vi.mocked(fetchCount).mockResolvedValue({
    ...{ billNo: 'PKD2', billType: 'PKD', remark: '先点冷库' },
    detailList: [theirs!, { ...theirs!, itemID: 'c' }],
  })
  const goOn = async (prefersSaved?: boolean) => {
    // The first answer agrees to go on, the second says whose lines hold: true the saved ones,
    // false the own, undefined neither yet.
    vi.mocked(confirm).mockReset().mockResolvedValueOnce(true).mockResolvedValueOnce(prefersSaved)
    await takeStock(19, warehouse)
    return sheet().list.map((line: any) => line.itemID + line.invUnitQty)
  }
  writeStored('invInfo', begun)
  // Who wants to look first changes nothing.
  expect(await goOn()).toEqual(['a1', 'b1'])
  expect(await goOn(false)).toEqual(['a1', 'b1', 'c3'])
  // The phone had no remark of its own, so the saved one is taken over.
  expect(sheet().remark).toBe('先点冷库')
  // Asked once, and not again about the same lines.
  expect(await goOn(true)).toEqual(['a1', 'b1', 'c3'])
  // The round before stored the server's lines as known, so a is no longer disputed. The queued
  // true is never asked for, and a1 stays.
  expect(confirm).toHaveBeenCalledOnce()
  // This sheet has nothing known, so the dispute is back, and now the saved a3 wins.
  writeStored('invInfo', begun)
  expect(await goOn(true)).toEqual(['a3', 'b1', 'c3'])
})

// Only status B means that the saved lines were booked. There a was booked with the same 3 and
// drops out; otherwise nothing was booked and both lines are left.
test.each([
  ['completed', 'B', ['b1']],
  ['given up', 'D', ['a3', 'b1']],
  ['deleted', undefined, ['a3', 'b1']],
])('lines of a count that was %s without them go on in a new one', async (_, billStatus, left) => {
  const list = [
    { ...LINE, invUnitQty: 3 },
    { ...LINE, itemID: 'b', invUnitQty: 1, onhandQty: 1 },
  ]
  writeStored('invInfo', { ...warehouse, billNo: 'PKD2', list, from: 'report' })
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'N' })
  if (billStatus) vi.mocked(fetchCount).mockResolvedValue({ ...saved(3), billStatus })
  else vi.mocked(fetchCount).mockRejectedValue(new ServerFailure({ code: 'B1', data: null }))
  vi.mocked(startCount).mockResolvedValue({ billNo: 'PKD3' })
  vi.mocked(listBooks).mockResolvedValue([{ ...LINE, itemID: 'b', onhandQty: 4 }])
  // Undefined is no refusal: the user can't say yet, so the sheet keeps its ended bill and he is
  // asked again next time.
  vi.mocked(confirm).mockResolvedValueOnce(undefined)
  await takeStock(19, warehouse)
  expect(sheet().billNo).toBe('PKD2')
  vi.mocked(confirm).mockResolvedValueOnce(true)
  await takeStock(19, warehouse)
  expect(sheet()).toMatchObject({ billNo: 'PKD3', from: 'functions' })
  expect(sheet().list.map((line: any) => line.itemID + line.invUnitQty)).toEqual(left)
  // The books had 1 when b was counted and have 4 now: 1 - 4 = -3, and the line is marked as
  // outdated.
  expect(sheet().list.at(-1)).toMatchObject({ onhandQty: 4, adjustQty: -3, isOutdated: true })
})

// An open count is status A. An empty array has no status and so counts as ended, as does a
// ServerFailure; another error would be thrown on.
test.each([
  ['open', { ...saved(3), billStatus: 'A' }, { list: [{ itemID: 'a' }] }],
  ['completed by a colleague', { ...saved(3), billStatus: 'B' }, 'ended'],
  ['given up and forgotten', [], 'ended'],
  ['given up and deleted', new ServerFailure({ code: 'B1', data: null }), 'ended'],
])('before it is saved a count is found %s', async (_, answer, found) => {
  if (answer instanceof Error) vi.mocked(fetchCount).mockRejectedValue(answer)
  else vi.mocked(fetchCount).mockResolvedValue(answer as SavedCount)
  const joined = await withOthers({ billNo: 'PKD2' }, sheetLine)
  if (typeof found === 'string') expect(joined).toBe(found)
  else expect(joined).toMatchObject(found)
})

test.each([1, 2, 3, 4])('who goes back during call %i to the server is not followed', async (last) => {
  let calls = 0
  const answer = async <T>(data: T) => {
    await Promise.resolve()
    // Calls are numbered across the three mocked requests, and the user leaves while the chosen
    // one is still under way.
    if (++calls === last) giveUp()
    return data
  }
  // The own bill differs from the open one and has status D, so its line is left over, which makes
  // the way through the server long enough for four calls.
  const begun = { ...warehouse, billNo: 'PKD1', list: [LINE] }
  writeStored('invInfo', begun)
  vi.mocked(findOpenCount).mockImplementation(() => answer({ isFreeze: 'Y', billNo: 'PKD2' }))
  vi.mocked(fetchCount).mockImplementation(() => answer({ ...saved(3), billStatus: 'D' }))
  vi.mocked(listBooks).mockImplementation(() => answer([]))
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  // The count of calls shows that no request followed, the sheet that nothing was written.
  expect([calls, sheet()]).toEqual([last, begun])
  expect(navigateTo).not.toHaveBeenCalled()
})

test('a count without a bill can only be left alone', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'Y', billNo: '' })
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  // Even a user who agrees to everything gets no further, and his earlier sheet stays.
  expect(sheet().billNo).toBe('PKD1')
  expect(navigateTo).not.toHaveBeenCalled()
})

test('a count waits for its user beyond the logout', async () => {
  vi.mocked(findOpenCount).mockResolvedValue({ isFreeze: 'N' })
  vi.mocked(confirm).mockResolvedValue(true)
  await takeStock(19, warehouse)
  // Sheets are written with 'waits', which is what lets them outlast the end of the drafts.
  endDrafts()
  expect(sheet()).toBeTruthy()
})
