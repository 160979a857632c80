/*
 * Checks which tasks `printRemotely` hands to the server and what the user reads afterwards, with
 * the server calls and the toast mocked but the stored printer choice real. The list of printers
 * holds only `OFFICE`, so printer 7 in a task means that none was chosen.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { addPrintTask, listRemotePrinters } from '@/api/printing'
import { toast } from '@/platform/feedback'
import { chooseRemotePrinter, printRemotely } from './remotePrint'

vi.mock('@/api/printing')
vi.mock('@/platform/feedback')

const OFFICE = { id: '7' }
const SALE = { billNo: '1', billType: 'XSD' }
const GIVEN = { billNo: '2', billType: 'HDD' }
const SENT = '创建打印任务成功，请勿重复提交'

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(listRemotePrinters).mockResolvedValue({ code: 0, data: [OFFICE] })
})

test.each([
  ['on the chosen printer', { id: '8' }, SALE, ['1 SIN 8'], SENT],
  ['on the first one', {}, SALE, ['1 SIN 7'], SENT],
  ['part by part', {}, { billType: 'ZHDG', billList: [SALE, GIVEN] }, ['1 SIN 7', '2 HHD 7'], SENT],
  ['not without a form', {}, { billNo: '1', billType: 'WLHS' }, [], '未找到当前单据类型的打印模板'],
])('a bill is printed %s', async (_, chosen, request, tasks, text) => {
  // `{}` overwrites the choice of the case before; otherwise printer 8 would still be in force.
  chooseRemotePrinter(chosen)
  await printRemotely(request)
  const sent = vi.mocked(addPrintTask).mock.calls.map(([task]) => task)
  expect(sent.map((task) => `${task.billNo} ${task.billType} ${task.logicPrinterId}`)).toEqual(tasks)
  expect(toast).toHaveBeenCalledExactlyOnceWith(text)
})

test('after a refusal nobody is told that all is printed, and only what was refused goes again', async () => {
  const bill = { billNo: '9', billType: 'ZHDG', billList: [SALE, GIVEN] }
  vi.mocked(addPrintTask).mockRejectedValueOnce(new Error('打印机不存在')).mockResolvedValue({})
  await expect(printRemotely(bill)).rejects.toThrow()
  expect(toast).not.toHaveBeenCalled()

  // `splice(0)` empties the recorded calls, so each `sent()` tells only what went out since the
  // last one.
  const sent = () =>
    vi
      .mocked(addPrintTask)
      .mock.calls.splice(0)
      .map(([{ billNo }]) => billNo)
  expect(sent()).toEqual(['1', '2'])
  await printRemotely(bill)
  // Part 2 was taken in the first attempt and is remembered under bill 9, so only part 1 is left.
  expect(sent()).toEqual(['1'])
  // Another copy of it all.
  await printRemotely(bill)
  expect(sent()).toEqual(['1', '2'])
})
