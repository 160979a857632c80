import { NotSent, renewing } from '@/common/request'
import { confirm } from '@/runtime/modal'
import { usePage } from '@/runtime/page'
import { useSend } from '@/use/send'

/**
 * Changes to routes: asked about, sent once, told to the user and to the page's opener. `reload` brings the page up to
 * date.
 */
export function useRouteChanges(reload: () => unknown) {
  const { channel } = usePage()
  const { isBusy, send } = useSend({ back: 0 })

  /** The opener shows the routes too. */
  const tell = () => channel.emit('uploadPage', { data: 1 })
  /** Nobody has to wait for the lists. */
  function show(changed: () => unknown) {
    renewing(() => {
      void changed()
      tell()
    })
  }

  interface Change {
    success: string
    /** Without one nothing is asked. */
    question?: string
    done?(): unknown
  }
  /** Tells whether it was made. */
  async function change(call: () => Promise<unknown>, { success, question, done = reload }: Change) {
    if (isBusy.value) return false
    if (question && !(await confirm({ title: '操作', text: question, closeOnOverlay: false }))) return false
    const attempt = () =>
      call().catch((error: unknown) => {
        // It may have been made though its answer was lost, or somebody else has changed the route.
        if (!(error instanceof NotSent)) show(reload)
        throw error
      })
    return send(attempt, { success, done: () => show(done) })
  }
  return { change, tell }
}
