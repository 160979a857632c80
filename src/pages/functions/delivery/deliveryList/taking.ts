import { computed, reactive, ref, shallowRef } from 'vue'
import { takeOrder } from '@/api/bills'
import type { OrderRow } from '@/api/orderManagement'
import { ServerFailure } from '@/common/request'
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
  /** Brings the list up to date where it stands. */
  renew(): Promise<void>
}

/** The orders that a driver ticks, to take them all on his vehicle. */
export function useTaking({ rows, deliverer, changed, renew }: Taking) {
  const ticks = shallowRef<readonly string[]>([])
  /** Those that are still in the list, in the order in which they were ticked. */
  const ticked = computed(() => {
    const orders = new Map(rows().map((order) => [order.billNo, order]))
    return ticks.value.flatMap((billNo) => orders.get(billNo) ?? [])
  })
  const isAll = computed(() => rows().length > 0 && ticked.value.length === rows().length)
  const isTicked = ({ billNo }: OrderRow) => ticks.value.includes(billNo)
  const isPrinted = ref(false)
  const { isBusy, send } = useSend({ success: '操作成功', back: 0 })

  /** Another driver was faster with some of them. What still waits stays ticked. */
  async function leaveOutTaken() {
    const kept = ticks.value
    await renew()
    ticks.value = kept
  }

  async function take() {
    const orders = ticked.value
    if (!orders.length) return toast('请先选择单据')
    if (!(await confirm({ title: '提示', text: '你确定要接单么？' }))) return
    const printable = isPrinted.value ? await choosePrintable(orders) : []
    if (!printable) return
    const billNo = orders.map((order) => order.billNo).join(',')
    const call = () =>
      takeOrder({ billNo }, deliverer()).catch(async (error) => {
        // They may be taken: the list tells.
        if (!isRefusal(error)) changed()
        else if (error instanceof ServerFailure) await leaveOutTaken()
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
      ticks.value = isTicked(order) ? ticks.value.filter((each) => each !== billNo) : [...ticks.value, billNo]
    },
    toggleAll: () => (ticks.value = isAll.value ? [] : rows().map(({ billNo }) => billNo)),
    clear: () => (ticks.value = []),
  })
}
