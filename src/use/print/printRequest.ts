import { onBackPress, usePage } from '@/runtime/page'
import type { PrintRequest } from './request'

/** Hears what a print page was opened for. The way back leads past the pages of a saved bill. */
export function usePrintRequest(receive: (request: Omit<PrintRequest, 'delta'>) => void) {
  const { channel, close } = usePage()
  let pages = 1
  let isLeaving = false

  channel.on('defaultParams', ({ delta, ...request }: PrintRequest) => {
    pages = delta || 1
    receive(request)
  })

  onBackPress(() => {
    if (pages === 1 || isLeaving) return false
    isLeaving = true
    void close(pages)
    return true
  })
}
