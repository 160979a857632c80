import { computed, ref, shallowRef } from 'vue'
import { fetchBillHead, fetchBillLines, isCounted, type BillData } from '@/api/billData'
import { countPrint, fetchPrintFlags, fetchPrintSettings, listPrintModels } from '@/api/printing'
import { ServerFailure } from '@/common/request'
import { readModel, type PrintModel } from '@/domain/print/models/model'
import { RECEIPTS } from '@/domain/print/receipts'
import { showLoading, toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import type { PrintRequest } from '@/use/print/request'
import type { PrintOptions } from './options'

/** What is printed: fetched for the request, and again when a copy has been counted. */
export function usePrintedBill(options: PrintOptions) {
  const request = shallowRef<PrintRequest>({})
  const billType = computed(() => request.value.billType ?? '')
  const bill = shallowRef<BillData>({ head: {}, lines: [] })
  const model = shallowRef<PrintModel>()
  const state = ref<'empty' | 'loading' | 'ready' | 'failed'>('empty')

  /** By a layout of the enterprise, or one that the app knows. */
  const hasLayout = computed(() => !!model.value || billType.value in RECEIPTS)

  const take = (answer: Partial<BillData>) => (bill.value = { ...bill.value, ...answer })

  async function fetchModel() {
    let refusal: string | undefined
    try {
      const [first] = await listPrintModels(billType.value)
      model.value = readModel(first) ?? model.value
      state.value = 'ready'
    } catch (error) {
      if (error instanceof ServerFailure) refusal = error.message
      // Without an answer the layout that the app knows will do.
      if (state.value === 'loading')
        state.value = refusal === undefined && hasLayout.value ? 'ready' : 'failed'
    }
    if (refusal !== undefined) await confirm({ title: '提示', text: refusal, showCancel: false })
  }

  async function load() {
    const { templateHeadData = {}, templateDetailData = [], isHasData, isLabelBarCode } = request.value
    if (isHasData)
      take({ head: templateHeadData as BillData['head'], lines: templateDetailData as BillData['lines'] })
    if (isLabelBarCode) {
      options.typeFlags.value = { printBarCodeIsShow: 'Y' }
      state.value = 'ready'
      return
    }
    state.value = 'loading'
    const close = showLoading()
    try {
      const [settings, flags, ...answers] = await Promise.all([
        fetchPrintSettings(),
        fetchPrintFlags(billType.value),
        ...(isHasData
          ? []
          : [fetchBillHead(billType.value, request.value), fetchBillLines(billType.value, request.value)]),
      ])
      options.setSettings(settings)
      options.typeFlags.value = flags
      answers.forEach(take)
    } catch {
      // The user has read why.
      state.value = 'failed'
      return
    } finally {
      close()
    }
    await fetchModel()
  }

  /** After every copy: the next one says that it is the second. */
  async function count() {
    const { billNo } = request.value
    if (!billNo || !isCounted(billType.value)) return
    await countPrint(billType.value, billNo).catch(() => toast('打印次数增加失败'))
    await fetchBillHead(billType.value, request.value)
      .then(take)
      .catch(() => {})
    await fetchModel()
  }

  return {
    billType,
    bill,
    model,
    hasLayout,
    state,
    load,
    count,
    async open(given: PrintRequest) {
      request.value = given
      options.start(given.billType, given.selection)
      await load()
    },
  }
}
