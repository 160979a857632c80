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
  chooseRemotePrinter(chosen)
  await printRemotely(request)
  const sent = vi.mocked(addPrintTask).mock.calls.map(([task]) => task)
  expect(sent.map((task) => `${task.billNo} ${task.billType} ${task.logicPrinterId}`)).toEqual(tasks)
  expect(toast).toHaveBeenCalledExactlyOnceWith(text)
})

test('nobody is told that a refused task was made', async () => {
  vi.mocked(addPrintTask).mockResolvedValueOnce({}).mockRejectedValueOnce(new Error('打印机不存在'))
  await expect(printRemotely({ billType: 'ZHDG', billList: [SALE, GIVEN] })).rejects.toThrow()
  expect(toast).not.toHaveBeenCalled()
})
