import { fetchBatch, type BillName } from '@/api/billData'
import { fetchPrintFlags, listPrintModels } from '@/api/printing'
import { ServerFailure, unlessLost } from '@/common/request'
import { hasLayout } from '@/domain/print/compose'
import { readModel } from '@/domain/print/models/model'
import type { PrintFlags } from '@/domain/print/receipt'
import type { PrintedBill } from './printedBill'

/** How bills of one type are printed. Where the server refuses to tell, the layouts that the app knows will do. */
async function fetchLook(billType: string) {
  let refusal: string | undefined
  // After a lost answer the run is loaded again: its receipts would lack what the company wants on them.
  const [model] = await listPrintModels(billType).catch((error: unknown) => {
    if (error instanceof ServerFailure) refusal = error.message
    return unlessLost([])(error)
  })
  const flags = await fetchPrintFlags(billType).catch(unlessLost<PrintFlags>({}))
  return { model: readModel(model), flags, refusal }
}

/** Everything that a run of many bills needs, in their order; each bill once. */
export async function loadBatch(billList: readonly BillName[]) {
  const types = [...new Set(billList.map(({ billType }) => billType))]
  const [answers, ...found] = await Promise.all([fetchBatch(billList), ...types.map(fetchLook)])
  const looks = new Map(types.map((type, at) => [type, found[at]!]))

  const bills: PrintedBill[] = []
  const leftOut: string[] = []
  for (const { billNo, billType } of new Map(billList.map((bill) => [bill.billNo, bill])).values()) {
    const data = answers.get(billNo)
    const { model } = looks.get(billType)!
    if (data && hasLayout(billType, model)) bills.push({ billNo, billType, ...data, model })
    else leftOut.push(billNo)
  }
  return {
    bills,
    /** The server has nothing to print of them, or nobody knows how they look. */
    leftOut,
    flags: Object.fromEntries(types.map((type) => [type, looks.get(type)!.flags])),
    refusals: new Set(found.flatMap(({ refusal }) => refusal ?? [])),
  }
}
