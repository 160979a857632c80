import { beforeEach, expect, test, vi } from 'vitest'
import { fetchBatch, fetchBillHead, fetchBillLines } from '@/api/billData'
import { countBatch, countPrint, fetchPrintFlags, fetchPrintSettings, listPrintModels } from '@/api/printing'
import { ServerFailure } from '@/common/request'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { usePrintedBill } from './printedBill'
import { TEXT } from './items'
import { usePrintOptions } from './options'

vi.mock('@/api/printing')
vi.mock('@/runtime/modal')
vi.mock('@/api/billData', async (original) => ({
  ...(await original<typeof import('@/api/billData')>()),
  fetchBillHead: vi.fn(),
  fetchBillLines: vi.fn(),
  fetchBatch: vi.fn(),
}))

const REFUSED = new ServerFailure({ code: 'B0001', message: '单据不存在', data: null })
const LOST = new Error('No answer')
const [SAL, INV] = ['salBarCodeIsShow', 'invBarCodeIsShow']

beforeEach(() => {
  vi.clearAllMocks()
  removeStored('printspecs', 'printCustomPower', 'printCustomPower_XSD')
  vi.mocked(fetchPrintSettings).mockResolvedValue({ enterpriseName: '鹭岛', printspecs: '80' })
  vi.mocked(fetchPrintFlags).mockResolvedValue({})
  vi.mocked(fetchBillHead).mockResolvedValue({ head: { appPrintCount: '第1次' } })
  vi.mocked(fetchBillLines).mockResolvedValue({ lines: [{ itemName: '水' }] })
  vi.mocked(listPrintModels).mockResolvedValue([])
  vi.mocked(countPrint).mockResolvedValue(undefined)
  vi.mocked(countBatch).mockResolvedValue(undefined)
})

async function open(billType = 'XSD') {
  const options = usePrintOptions()
  const data = usePrintedBill(options)
  await data.open({ billType, billNo: '1' })
  return { options, data }
}

test('a bill whose head was refused is no blank receipt, and can be loaded again', async () => {
  vi.mocked(fetchBillHead).mockRejectedValueOnce(REFUSED)
  const { data } = await open()
  expect([data.state.value, vi.mocked(listPrintModels).mock.calls.length]).toEqual(['failed', 0])
  await data.load()
  expect(data.state.value).toBe('ready')
  expect(data.bills.value).toMatchObject([{ head: { appPrintCount: '第1次' }, lines: [{ itemName: '水' }] }])
})

test('a bill of which nothing can be printed is named, and no blank receipt', async () => {
  const { data } = await open('BSD')
  expect([data.bills.value, data.leftOut.value]).toEqual([[], ['1']])
})

test.each([
  ['XSD', LOST, 'ready', 0],
  ['ZHD', LOST, 'failed', 0],
  ['XSD', REFUSED, 'failed', 1],
])('a model of %s that fails with "%s": %s', async (billType, error, state, alerts) => {
  vi.mocked(listPrintModels).mockRejectedValue(error)
  const { data } = await open(billType)
  expect(data.state.value).toBe(state)
  expect(confirm).toHaveBeenCalledTimes(alerts)
})

test('a copy is counted, and the next one says so', async () => {
  const { data } = await open()
  vi.mocked(countPrint).mockRejectedValue(REFUSED)
  vi.mocked(fetchBillHead).mockResolvedValue({ head: { appPrintCount: '第2次' } })
  await data.count(data.bills.value)
  expect(countPrint).toHaveBeenCalledExactlyOnceWith('XSD', '1')
  expect(data.bills.value[0]!.head).toEqual({ appPrintCount: '第2次' })

  const report = await open('DXDD')
  await report.data.count(report.data.bills.value)
  expect(countPrint).toHaveBeenCalledTimes(1)
})

test('a batch prints and counts what the server knows, whatever it says of the models', async () => {
  const bill = (billNo: string, billType = 'XSY') => ({ billNo, billType })
  const [first, unknown, second, noLayout] = [bill('1'), bill('2'), bill('3', 'XTY'), bill('4', 'ZHD')]
  const billList = [first, unknown, second, noLayout, first]
  const found = [first, second, noLayout]
  vi.mocked(fetchBatch).mockResolvedValue(
    new Map(found.map(({ billNo }) => [billNo, { head: { billNo }, lines: [] }])),
  )
  vi.mocked(listPrintModels).mockRejectedValue(REFUSED)
  vi.mocked(fetchPrintFlags).mockImplementation(async (type) => {
    if (type === 'XTY') throw REFUSED
    return { type }
  })

  const options = usePrintOptions()
  const data = usePrintedBill(options)
  await data.open({ isBatch: true, billList })
  expect(data.state.value).toBe('ready')
  expect(data.bills.value.map(({ billNo }) => billNo)).toEqual(['1', '3'])
  expect(data.leftOut.value).toEqual(['2', '4'])
  expect(['XSY', 'XTY'].map((type) => options.flagsOf(type).type)).toEqual(['XSY', undefined])
  // Three types, one refusal.
  expect([vi.mocked(listPrintModels).mock.calls.length, vi.mocked(confirm).mock.calls.length]).toEqual([3, 1])

  await data.count(data.bills.value.slice(0, 1))
  expect(countBatch).toHaveBeenCalledExactlyOnceWith([first, first])
})

test('each bill type keeps its own ticks, and begins with those for all', async () => {
  writeStored('printCustomPower', [TEXT, SAL])
  const { options } = await open()
  expect(options.ticked.value).toEqual([TEXT, SAL])
  options.toggle(INV)
  expect(readStored('printCustomPower_XSD')).toEqual([TEXT, SAL, INV])
  expect(readStored('printCustomPower')).toEqual([TEXT, SAL])
})

test("the enterprise's paper width holds until the user has chosen one", async () => {
  const { options } = await open()
  expect([options.paper.value, readStored('printspecs')]).toEqual(['80', '80'])
  options.setPaper('58')
  expect((await open()).options.paper.value).toBe('58')
})
