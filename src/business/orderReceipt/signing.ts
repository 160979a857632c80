import { signOrder } from '@/api/orderReceipts'
import { pause } from '@/platform/feedback'
import { usePage } from '@/runtime/page'
import { useSubmit } from '@/use/submit'
import { unansweredOrder } from '@/use/unansweredOrder'

interface Page extends Pick<Parameters<typeof useSubmit>[0], 'check' | 'ask' | 'describe'> {
  receipt(photoUrls: string[]): object
  /** How many pages lie over the list of orders. */
  back: number
}

/** Sends the receipt of an order once, and goes back to the list. */
export function useSigning(billNo: string, { receipt, back, ...page }: Page) {
  const { close } = usePage()
  const unanswered = unansweredOrder(billNo)
  return useSubmit({
    ...page,
    unanswered,
    send: (photoUrls) => signOrder(receipt(photoUrls)),
    saved: () => void (unanswered.value = undefined),
    async leave() {
      await pause()
      await close(back)
    },
  })
}
