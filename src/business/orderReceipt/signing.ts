import { signOrder } from '@/api/orderReceipts'
import { emitAppEvent } from '@/runtime/appEvents'
import { usePage } from '@/runtime/page'
import { useSubmit } from '@/use/submit'
import { useUnansweredOrder } from '@/use/unansweredOrder'

interface Page extends Pick<Parameters<typeof useSubmit>[0], 'check' | 'ask' | 'describe'> {
  receipt(photoUrls: string[]): object
  /** How many pages lie over the list of orders. */
  back: number
}

/** Sends the receipt of an order once, and goes back to the list. */
export function useSigning(billNo: string, { receipt, back, ...page }: Page) {
  const { close } = usePage()
  const unanswered = useUnansweredOrder(billNo)
  const renewLists = () => emitAppEvent('updateSign', { msg: '页面更新' })
  return useSubmit({
    ...page,
    unanswered,
    send: (photoUrls) => signOrder(receipt(photoUrls)),
    // Somebody else may have signed for it, or the office has taken it back.
    refused: renewLists,
    saved() {
      unanswered.value = undefined
      renewLists()
    },
    async leave() {
      await new Promise((resolve) => setTimeout(resolve, 1200))
      await close(back)
    },
  })
}
