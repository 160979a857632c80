import { navigateBack, pageStack } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'

/** Long enough to read that it worked. */
const PAUSE = 1200

/** Closes the page a moment after a success. Who has closed it himself by then stays where he is. */
export function useLeaving(): () => void {
  const page = usePage()
  return () => void setTimeout(() => pageStack().at(-1) === page && navigateBack(), PAUSE)
}
