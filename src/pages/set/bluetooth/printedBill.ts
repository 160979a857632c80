/*
 * Holds the bills to be printed and a state that tells how far their loading has come. open stores
 * the request, starts the options for its type and loads; load takes the way for one bill or for a
 * batch and turns whatever is thrown into 'failed'. A single bill grows in place, as head, lines
 * and model are merged into the first entry of bills. count reports printed copies by the stored
 * request, and for a single bill it then fetches head and model again.
 */
import { ref, shallowRef } from 'vue'
import { fetchBillHead, fetchBillLines, hasPaper, isCounted, type BillData } from '@/api/billData'
import { countBatch, countPrint, fetchPrintFlags, fetchPrintSettings, listPrintModels } from '@/api/printing'
import { ServerFailure } from '@/common/request'
import { hasLayout } from '@/domain/print/compose'
import { readModel, type PrintModel } from '@/domain/print/models/model'
import { showLoading, toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import type { PrintRequest } from '@/use/print/request'
import { tellPrinted } from '@/use/renewal'
import { loadBatch } from './batch'
import type { PrintOptions } from './options'

export interface PrintedBill extends BillData {
  billType: string
  billNo?: string
  model?: PrintModel
}

const NOTHING: PrintedBill = { billType: '', head: {}, lines: [] }

const tell = (text: string) => void confirm({ title: '提示', text, showCancel: false })

/** What is printed: a bill, fetched for the request and again when a copy has been counted, or many at once. */
export function usePrintedBill(options: PrintOptions) {
  const request = shallowRef<PrintRequest>({})
  const bills = shallowRef([NOTHING])
  /** Numbers of those that can't be printed. */
  const leftOut = shallowRef<string[]>([])
  const state = ref<'empty' | 'loading' | 'ready' | 'failed'>('empty')

  // Makes a new object in a new array: a shallowRef reacts only to a new value, and the shared
  // NOTHING stays as it is.
  const take = (answer: Partial<PrintedBill>) => (bills.value = [{ ...bills.value[0]!, ...answer }])

  // During loading this settles the state: a refusal gives 'failed', a lost answer gives 'ready'
  // only if the app has a layout, as for XSD but not for ZHD. After a count the state is no longer
  // 'loading', so a failure leaves it alone.
  async function fetchModel() {
    const { billType, model } = bills.value[0]!
    let refusal: string | undefined
    try {
      const [first] = await listPrintModels(billType)
      // An empty list leaves first undefined; where readModel yields nothing, the model held so
      // far stays.
      take({ model: readModel(first) ?? model })
      state.value = 'ready'
    } catch (error) {
      if (error instanceof ServerFailure) refusal = error.message
      // Without an answer the layout that the app knows will do.
      if (state.value === 'loading')
        state.value = refusal === undefined && hasLayout(billType, model) ? 'ready' : 'failed'
    }
    if (refusal !== undefined) tell(refusal)
  }

  async function loadBill() {
    const { templateHeadData = {}, templateDetailData = [], isHasData, isLabelBarCode } = request.value
    const { billType, billNo } = bills.value[0]!
    // Such a type is not fetched at all. The bill is named in leftOut, by its type if it has no
    // number, and the state is 'ready' because nothing failed.
    if (!isHasData && !hasPaper(billType)) {
      bills.value = []
      leftOut.value = [billNo || billType]
      state.value = 'ready'
      return
    }
    if (isHasData)
      take({ head: templateHeadData as BillData['head'], lines: templateDetailData as BillData['lines'] })
    // Labels end here: one fixed flag takes the place of the server's, and neither settings nor
    // models are asked for.
    if (isLabelBarCode) {
      options.typeFlags.value = { [billType]: { printBarCodeIsShow: 'Y' } }
      state.value = 'ready'
      return
    }
    // One rejection rejects them all, so load ends in 'failed' before a model is asked for. When
    // the request brings its own data, answers is empty.
    const [settings, flags, ...answers] = await Promise.all([
      fetchPrintSettings(),
      fetchPrintFlags(billType),
      ...(isHasData ? [] : [fetchBillHead(billType, request.value), fetchBillLines(billType, request.value)]),
    ])
    options.setSettings(settings)
    options.typeFlags.value = { [billType]: flags }
    answers.forEach(take)
    await fetchModel()
  }

  async function loadBills() {
    const [settings, batch] = await Promise.all([
      fetchPrintSettings(),
      loadBatch(request.value.billList ?? []),
    ])
    options.setSettings(settings)
    options.typeFlags.value = batch.flags
    bills.value = batch.bills
    leftOut.value = batch.leftOut
    state.value = 'ready'
    // Types refused in the same words share one line, and all refusals share one dialog.
    if (batch.refusals.size) tell([...batch.refusals].join('\n'))
  }

  async function load() {
    state.value = 'loading'
    const close = showLoading()
    try {
      await (request.value.isBatch ? loadBills() : loadBill())
    } catch {
      // The user has read why.
      state.value = 'failed'
    } finally {
      close()
    }
  }

  /** After every copy: the next one says that it is the second. */
  async function countBill({ billType, billNo }: PrintedBill) {
    if (!billNo || !isCounted(billType)) return
    // A failed count only shows a toast; the head is fetched all the same.
    await countPrint(billType, billNo).then(tellPrinted, () => toast('打印次数增加失败'))
    await fetchBillHead(billType, request.value)
      .then(take)
      .catch(() => {})
    await fetchModel()
  }

  /** Once for all that were printed, named as they were ordered. */
  async function countBills(printed: readonly PrintedBill[]) {
    const numbers = printed.map(({ billNo }) => billNo)
    // Filters the request, not the printed bills, since loadBatch keeps each number once: of an
    // order 1, 2, 1 with bill 1 printed, both entries of 1 are counted.
    const named = request.value.billList!.filter(({ billNo }) => numbers.includes(billNo))
    await countBatch(named).then(tellPrinted, () => toast('打印次数增加失败'))
  }

  return {
    bills,
    leftOut,
    state,
    load,
    count: (printed: readonly PrintedBill[]) =>
      request.value.isBatch ? countBills(printed) : countBill(printed[0]!),
    async open(given: PrintRequest) {
      const { billType = '', billNo, isBatch, selection } = given
      request.value = given
      // loadBill reads type and number from this bare bill, and take fills it, so it must stand
      // before load runs.
      bills.value = isBatch ? [] : [{ ...NOTHING, billType, billNo }]
      options.start(billType, selection)
      await load()
    },
  }
}
