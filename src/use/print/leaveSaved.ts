import { emitAppEvent } from '@/runtime/appEvents'
import { navigateToPrint } from './navigateToPrint'
import type { PrintRequest } from './request'

/**
 * Leaves the page of a bill that has just been saved, once the user has read so: the bill is printed, or pages close.
 * `isTold`: lists that lie below show the bill.
 */
export async function leaveSaved(request: PrintRequest, { isTold = true } = {}) {
  if (isTold) emitAppEvent('updateSign', { msg: '页面更新' })
  await new Promise((resolve) => setTimeout(resolve, 1200))
  await navigateToPrint(request)
}
