/*
 * Follows one print request to its end and compares the log of offered sheets, opened routes and
 * closed pages, in order. Navigation, the sheet and the printer request are mocked, while the
 * choice of routes runs on real stored settings.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { listRemotePrinters } from '@/api/printing'
import { writeStored } from '@/platform/storage'
import { navigateTo, pageStack } from '@/runtime/navigation'
import { fetchOverlay } from '@/runtime/overlay'
import { navigateToPrint } from './navigateToPrint'

vi.mock('@/api/printing')
vi.mock('@/runtime/navigation')
vi.mock('@/runtime/overlay')

const PRINTERS = { code: 0, data: [{ id: '7' }] }
const BILL = { billNo: '1', billType: 'ZHD' }
const OPTIONS = [{ name: '欠款', value: 'a' }]

/** What was offered, opened or closed. */
let log: string[]

beforeEach(() => {
  log = []
  vi.mocked(listRemotePrinters).mockResolvedValue(PRINTERS)
  const close = async (pages?: number) => void log.push(`back ${pages}`)
  vi.mocked(pageStack).mockReturnValue([{ close } as ReturnType<typeof pageStack>[number]])
  vi.mocked(navigateTo).mockImplementation(async (route) => {
    log.push(route)
    return { emit: vi.fn(), on: vi.fn(), onClose: vi.fn() }
  })
  vi.mocked(fetchOverlay).mockImplementation(async (_, props) => {
    log.push((props as { btnList: { name: string }[] }).btnList.map(({ name }) => name).join())
    // False stands for a sheet that the user closed, so `onChoose` is never called, and after a
    // save with a delta above 1 the pages close.
    return false
  })
  // Remote printing is offered only if the stored id is among the listed printers, hence the 7 of
  // `PRINTERS`.
  writeStored('remotePrint', { id: '7' })
  for (const key of ['deviceId', 'serviceId', 'writeId']) writeStored(`${key}_needle`, 'x')
})

const ALL = '蓝牙小票打印,远程打印,针式打印'
// After a save, delta 3 closes two pages, as no print page was opened. Delta 1 still closes one
// when printing is not wanted, but none after a closed sheet.
test.each([
  ['not wanted after a save', { ...BILL, printType: '0', delta: 3 }, ['back 2']],
  ['not wanted, one page to close', { ...BILL, printType: '0', delta: 1 }, ['back 1']],
  ['a print button always prints', { ...BILL, printType: '0', isPrintBtn: true }, [ALL]],
  ['closed after a save', { ...BILL, printType: '1', delta: 3 }, [ALL, 'back 2']],
  ['closed after a save in place', { ...BILL, printType: '1', delta: 1 }, [ALL]],
  ['a list without a bill', { printPowerList: OPTIONS }, ['/pages/set/bluetooth']],
  [
    'one way, but something to tick',
    { billNo: '1', billType: 'YGJZ', printPowerList: OPTIONS },
    ['蓝牙小票打印'],
  ],
  ['parts of a bill', { billNo: '1', billType: 'ZHDG' }, ['蓝牙小票打印,远程打印']],
  ['labels', { ...BILL, isHasData: true }, ['/pages/set/bluetooth']],
] as const)('%s', async (_, request, expected) => {
  await navigateToPrint({ ...request } as Parameters<typeof navigateToPrint>[0])
  expect(log).toEqual(expected)
})

test('a saved bill gets on when the remote printers are out of reach', async () => {
  // The failure counts as no printer, so only the remote route drops out and the sheet still
  // opens.
  vi.mocked(listRemotePrinters).mockRejectedValue(new Error())
  await navigateToPrint(BILL)
  expect(log).toEqual(['蓝牙小票打印,针式打印'])
})
