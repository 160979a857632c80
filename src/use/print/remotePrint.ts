import { addPrintTask, listRemotePrinters, type PrintTask, type RemotePrinter } from '@/api/printing'
import { isSuccess } from '@/common/request'
import { getPrintType } from '@/domain/printType'
import { toast } from '@/platform/feedback'
import { readStored, writeStored } from '@/platform/storage'
import type { PrintRequest } from './request'

/** The remote printer that the user chose; an empty record when there is none. */
export const getActiveRemotePrint = () => readStored<Partial<RemotePrinter>>('remotePrint') ?? {}

export const chooseRemotePrinter = (printer: Partial<RemotePrinter> = {}) =>
  writeStored('remotePrint', printer)

/** The parts of a bill that the server took when it refused others: the next attempt leaves them out. */
let taken: { billNo?: string; parts: (string | undefined)[] } = { parts: [] }

async function findFirstPrinter() {
  const answer = await listRemotePrinters()
  return isSuccess(answer) ? answer.data[0]?.id : undefined
}

/** Hands a saved bill to the server, which prints it on the chosen printer, else on the first one. */
export async function printRemotely({ billNo, billType, billList = [] }: PrintRequest) {
  const printer = getActiveRemotePrint().id ?? (await findFirstPrinter())
  if (!printer) return toast('请选择打印机')

  const task = (bill: { billNo?: string; billType?: string }): PrintTask => ({
    billNo: bill.billNo,
    billType: getPrintType(bill.billType),
    logicPrinterId: printer,
    taskName: null,
  })
  // A composite bill printed part by part is one task for each part.
  const known = taken.billNo === billNo ? taken.parts : []
  const tasks =
    billType === 'ZHDG'
      ? billList.filter((part) => !known.includes(part.billNo)).map(task)
      : [task({ billNo, billType })]
  if (tasks.some((each) => !each.billType)) return toast('未找到当前单据类型的打印模板')
  if (!tasks.length) return
  const answers = await Promise.allSettled(tasks.map(addPrintTask))
  const failure = answers.find((answer) => answer.status === 'rejected')
  const done = tasks.filter((_, at) => answers[at]!.status === 'fulfilled').map((each) => each.billNo)
  taken = failure ? { billNo, parts: [...known, ...done] } : { parts: [] }
  if (failure) throw failure.reason
  toast('创建打印任务成功，请勿重复提交')
}
