import { computed, reactive, ref, shallowRef } from 'vue'
import { takeOrder } from '@/api/bills'
import type { OrderRow } from '@/api/orderManagement'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { isRefusal } from '@/use/bill'
import { choosePrintable, printBatch } from '@/use/print/batch'
import { useSend } from '@/use/send'

interface Taking {
  /** The orders in the list. */
  rows(): readonly OrderRow[]
  /** Who takes them, and on which vehicle. */
  deliverer(): object
  /** The list is no longer right. */
  changed(): void
}

/** The orders that a driver ticks, to take them all on his vehicle. */
export function useTaking({ rows, deliverer, changed }: Taking) {
  /** In the order in which they were ticked. */
  const ticked = shallowRef<readonly string[]>([])
  const isAll = computed(() => rows().length > 0 && ticked.value.length === rows().length)
  const isTicked = ({ billNo }: OrderRow) => ticked.value.includes(billNo)
  const isPrinted = ref(false)
  const { isBusy, send } = useSend({ success: '操作成功', back: 0 })

  async function take() {
    const billNos = ticked.value
    if (!billNos.length) return toast('请先选择单据')
    if (!(await confirm({ title: '提示', text: '你确定要接单么？' }))) return
    const orders = billNos.map((billNo) => rows().find((order) => order.billNo === billNo)!)
    const printable = isPrinted.value ? await choosePrintable(orders) : []
    if (!printable) return
    const call = () =>
      takeOrder({ billNo: billNos.join(',') }, deliverer()).catch((error) => {
        // They may be taken: the list tells.
        if (!isRefusal(error)) changed()
        throw error
      })
    await send(call, {
      done() {
        changed()
        return printBatch(printable)
      },
    })
  }

  return reactive({
    ticked,
    isAll,
    isTicked,
    isPrinted,
    isBusy,
    take,
    toggle(order: OrderRow) {
      const { billNo } = order
      ticked.value = isTicked(order)
        ? ticked.value.filter((each) => each !== billNo)
        : [...ticked.value, billNo]
    },
    toggleAll: () => (ticked.value = isAll.value ? [] : rows().map(({ billNo }) => billNo)),
  })
}
