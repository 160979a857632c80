import { pause } from '@/platform/feedback'
import { navigateToPrint } from './navigateToPrint'
import type { PrintRequest } from './request'

/** Leaves the page of a bill that has just been saved, once the user has read so: the bill is printed, or pages close. */
export async function leaveSaved(request: PrintRequest) {
  await pause()
  await navigateToPrint(request)
}
