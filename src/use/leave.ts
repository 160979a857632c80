import { navigateBack } from '@/runtime/navigation'
import { onUnload } from '@/runtime/page'

/** Long enough to read that it worked. */
const PAUSE = 1200

/** Closes the page a moment after a success, unless the user has closed it himself by then. */
export function useLeaving(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  onUnload(() => clearTimeout(timer))
  return () => {
    clearTimeout(timer)
    timer = setTimeout(navigateBack, PAUSE)
  }
}
