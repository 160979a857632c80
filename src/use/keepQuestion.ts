import { confirm } from '@/runtime/modal'
import { onBackPress, usePage } from '@/runtime/page'

interface Unfinished {
  /** Whether there is something to lose. */
  isBegun(): boolean
  /** Its answer is on its way. */
  isBusy?(): boolean
  drop(): void
}

/** Whoever goes back from an unfinished bill says whether it waits for him. */
export function useKeepQuestion({ isBegun, isBusy = () => false, drop }: Unfinished) {
  const { close } = usePage()
  onBackPress(() => {
    if (isBusy() || !isBegun()) return false
    void leave()
    return true
  })

  async function leave() {
    const isKept = await confirm({
      title: '提示',
      text: '你有未提交的单据，是否保留单据？',
      confirmText: '保留',
      cancelText: '不保留',
    })
    // It may have been sent while the question was open.
    if (isKept === undefined || isBusy()) return
    if (!isKept && isBegun()) drop()
    await close()
  }
}
