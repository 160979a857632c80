import { reactive, ref } from 'vue'
import { takeOrder } from '@/api/bills'
import type { OrderRow } from '@/api/orderManagement'
import { isRefusal, ServerFailure } from '@/common/request'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { choosePrintable, printBatch } from '@/use/print/batch'
import { useSend } from '@/use/send'
import { useTicks } from '@/use/ticks'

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
  const { ticked, isAll, isTicked, toggle, toggleAll, tick } = useTicks(rows, ({ billNo }) => billNo)
  const isPrinted = ref(false)
  const { isBusy, send } = useSend({ success: '操作成功', back: 0 })

  /** Another driver was faster with some of them. What still waits stays ticked. */
  async function leaveOutTaken() {
    const kept = ticked.value
    await renew()
    tick(kept)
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
    toggle,
    toggleAll,
    clear: () => tick([]),
  })
}
