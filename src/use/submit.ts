import { computed, ref, shallowRef, type Ref } from 'vue'
import { isRefusal, isSuccess, renewing, ServerFailure, type Envelope } from '@/common/request'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { onBackPress, onUnload, useLock } from '@/runtime/page'
import { useComplaints, type Complaint } from './complaint'
import type { Photo } from './previewPhotos'
import { renewPages } from './renewal'
import { lostText, sendNoted } from './unanswered'
import { useUploads } from './upload'

interface Submission<A> {
  /** What stands against it, in words; nothing when it may go. */
  check(): Complaint | string | undefined
  /** Asks in place of the usual question. */
  ask?(): Promise<boolean | undefined>
  /** Customer and amount. */
  describe(): string
  /** Where the user sees whether such a bill was saved, if not among the bills of all kinds. */
  listedIn?: string
  /**
   * What was sent and had no answer, in the words of `describe`. Kept with the draft: neither a closed page nor a
   * killed app may forget that the bill can have been saved.
   */
  unanswered: Ref<string | undefined>
  send(photoUrls: string[]): Promise<Envelope<A>>
  /** The answer was lost: what the page itself shows of the server may be old. The pages below read theirs anew. */
  lost?(): void
  /** The same after the server refused it, perhaps because somebody else was quicker. */
  refused?(): void
  /** What the user reads of a saved bill; "提交成功". */
  success?(answer: Envelope<A>): string | undefined
  /** At once: lines and draft are gone before anything else happens. */
  saved(answer: A): void
  /** Then: pay, print or go back. The page can't be closed meanwhile. */
  leave(answer: A): Promise<void>
}

export type SubmitState = 'editing' | 'asking' | 'uploading' | 'saving' | 'leaving' | 'saved'

/**
 * Sends a bill once: from the tap until an answer, and for good after a good one, nothing can send it again.
 * After a lost answer the bill may have been saved, so the user is asked before it goes a second time.
 */
export function useSubmit<A>(page: Submission<A>) {
  const state = ref<SubmitState>('editing')
  /** Those of a saved bill are stored already. */
  const photos = shallowRef<Photo[]>([])
  const { storePhotos } = useUploads()
  const complain = useComplaints()
  const isBusy = computed(() => ['uploading', 'saving', 'leaving'].includes(state.value))
  onBackPress(() => isBusy.value)
  useLock(() => state.value === 'leaving')
  let isClosed = false
  onUnload(() => void (isClosed = true))

  const warning = (bill: string) => lostText(`单据可能已经保存：${bill}`, page.listedIn ?? '“历史单据”')

  async function ask(): Promise<boolean | undefined> {
    const question = { title: '操作', closeOnOverlay: false }
    const lost = page.unanswered.value
    if (lost && !(await confirm({ ...question, text: warning(lost), confirmText: '再次提交' }))) return false
    if (page.ask) return page.ask()
    return !!lost || confirm({ ...question, text: '你确定要提交么？', confirmText: '提交' })
  }

  /** Tells the user what stands against it, if anything does. */
  function isStopped(): boolean {
    const problem = page.check()
    if (problem) complain(problem)
    return !!problem
  }

  async function submit() {
    if (state.value !== 'editing' || isStopped()) return
    state.value = 'asking'
    let answer: Envelope<A> | undefined
    try {
      // By the time of his answer the page may have closed, or its bill have gone.
      if ((await ask()) && !isClosed && !isStopped()) answer = await send()
    } finally {
      state.value = answer ? 'leaving' : 'editing'
    }
    if (!answer) return
    try {
      renewing(() => page.saved(answer.data))
      renewPages()
      toast(page.success?.(answer) || '提交成功')
      await page.leave(answer.data)
    } finally {
      if (state.value === 'leaving') state.value = 'saved'
    }
  }

  async function upload() {
    if (photos.value.some((photo) => typeof photo !== 'string')) state.value = 'uploading'
    return storePhotos(photos.value)
  }

  /** The answer to a saved bill; otherwise the user has been told why there is none. */
  async function send(): Promise<Envelope<A> | undefined> {
    const urls = await upload().catch(() => undefined)
    if (!urls) return
    state.value = 'saving'
    const bill = page.describe()
    try {
      return await sendNoted(page.unanswered, bill, async () => {
        const answer = await page.send(urls)
        if (isSuccess(answer)) return answer
        throw new ServerFailure(answer)
      })
    } catch (error) {
      if (isRefusal(error)) {
        if (error instanceof ServerFailure) {
          renewPages()
          renewing(() => page.refused?.())
        }
        return
      }
      // In place of the request client's short word.
      toast('')
      renewPages()
      page.lost?.()
      void confirm({ title: '提交结果未知', text: warning(bill), showCancel: false, closeOnOverlay: false })
    }
  }

  return {
    state,
    /** Nothing on the page may change now. */
    isBusy,
    photos,
    submit,
    /** Another bill, or another part of this one, is on the page. */
    again: () => void (state.value = 'editing'),
  }
}
