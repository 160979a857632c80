import { navigateBack } from '@/runtime/navigation'
import { onBackPress, usePage } from '@/runtime/page'
import type { PrintRequest } from './request'

/** Hears what a print page was opened for. The way back leads past the pages of a saved bill. */
export function usePrintRequest(receive: (request: Omit<PrintRequest, 'delta'>) => void) {
  let pages = 1
  let isLeaving = false

  usePage().channel.on('defaultParams', ({ delta, ...request }: PrintRequest) => {
    pages = delta || 1
    receive(request)
  })

  onBackPress(() => {
    if (pages === 1 || isLeaving) return false
    isLeaving = true
    void navigateBack(pages)
    return true
  })
}
