import type { HandInOperation } from '@/api/handIn'
import { isRefusal, renewing } from '@/common/request'
import { showLoading, toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { onUnload, usePage } from '@/runtime/page'
import type { useTicks } from '@/use/ticks'
import { useSend } from '@/use/send'

/** By the words of their buttons. */
export const OPERATIONS: Record<string, HandInOperation> = {
  交单: { operateType: 'A', billType: 'A' },
  交款: { operateType: 'A', billType: 'B' },
  交单并交款: { operateType: 'A', billType: 'C' },
  撤销交单: { operateType: 'B', billType: 'A' },
  撤销交款: { operateType: 'B', billType: 'B' },
  全部撤销: { operateType: 'B', billType: 'C' },
}

interface Batch {
  question: string
  /** Shown until the answer is there. */
  busy: string
  /** Answers what the server says to it. */
  run(): Promise<string>
}

/** How long the user may read what came of it before the list is read anew. */
const PAUSE = 1000

/**
 * What the owner does with ticked bills: he is asked first, and the opener hears of it. After a lost answer the list is
 * read before anything else can be done, because the bills may be handed in.
 */
export function useBatch<R>({ ticked, tick }: ReturnType<typeof useTicks<R>>, restart: () => unknown) {
  const { channel } = usePage()
  const { send } = useSend<string>({ back: 0 })
  let timer: ReturnType<typeof setTimeout> | undefined

  /** The bills are no longer what the list and its opener show. */
  function renew() {
    clearTimeout(timer)
    timer = undefined
    return renewing(() => {
      channel.emit('uploadPage')
      return restart()
    })
  }
  // Who goes back at once finds the new figures there, too.
  onUnload(() => {
    if (timer) channel.emit('uploadPage')
    clearTimeout(timer)
  })

  async function operate(batchOf: (rows: readonly R[]) => Batch) {
    if (!ticked.value.length) return toast('请先选择单据')
    const { question, busy, run } = batchOf(ticked.value)
    const attempt = () => {
      const closeLoading = showLoading(busy)
      return run()
        .finally(closeLoading)
        .catch((error) => {
          if (!isRefusal(error)) void renew()
          throw error
        })
    }
    const done = () => {
      tick([])
      clearTimeout(timer)
      timer = setTimeout(renew, PAUSE)
    }
    await confirm({
      title: '提示',
      text: question,
      closeOnOverlay: false,
      run: () => send(attempt, { success: (message) => message, done }),
    })
  }
  return { operate, renew }
}
