import type { BillName } from '@/api/billData'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { navigateToPrint } from './navigateToPrint'

const MOST = 15
/** Goods paid out for an agreement, and lent ones. */
const WITHOUT_PAPER = ['JOD', 'FOD']

/**
 * Asked before something happens to bills that are to be printed with it: those that can be.
 * Undefined when the user thinks again; then nothing may happen.
 */
export async function choosePrintable(bills: readonly BillName[]): Promise<BillName[] | undefined> {
  if (bills.length > MOST) {
    toast(`每次最多打印${MOST}张`)
    return
  }
  const printable = bills.flatMap(({ billNo, billType }) =>
    WITHOUT_PAPER.includes(billType) ? [] : { billNo, billType },
  )
  const text = '协议兑付单据、借还单据暂不支持打印，打印时将自动跳过'
  if (printable.length < bills.length && !(await confirm({ title: '提示', text }))) return
  return printable
}

/** Opens the print page with all of them, to be printed in one run. */
export async function printBatch(billList: BillName[]) {
  if (billList.length) await navigateToPrint({ billList, isBatch: true, isPrintBtn: true })
}
