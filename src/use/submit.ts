import { ref, shallowRef } from 'vue'
import { isSuccess, NotSent, type Envelope } from '@/common/request'
import { showLoading, toast } from '@/platform/feedback'
import type { LocalFile } from '@/platform/media'
import { confirm } from '@/runtime/modal'
import { onBackPress } from '@/runtime/page'
import { useUploads } from './upload'

interface Submission<A> {
  /** What stands against it, in words; nothing when it may go. */
  check(): string | undefined
  /** Asks in place of the usual question. */
  ask?(): Promise<boolean | undefined>
  /** Customer and amount, for when it is not known whether the bill was saved. */
  describe(): string
  send(photoUrls: string[]): Promise<Envelope<A>>
  /** At once: lines and draft are gone before anything else happens. */
  saved(answer: A): void
  /** Then: pay, print or go back. */
  leave(answer: A): void
}

export type SubmitState = 'editing' | 'asking' | 'uploading' | 'saving' | 'lost' | 'saved'

/**
 * Sends a bill once: from the tap until an answer, and for good after a good one, nothing can send it again.
 * After a lost answer the bill may have been saved, so the user is asked before it goes a second time.
 */
export function useSubmit<A>(page: Submission<A>) {
  const state = ref<SubmitState>('editing')
  const photos = shallowRef<LocalFile[]>([])
  const { uploadAll } = useUploads()
  const isUnderWay = () => state.value === 'uploading' || state.value === 'saving'
  onBackPress(isUnderWay)

  const lostText = () =>
    `上一次提交没有收到结果，单据可能已经保存：${page.describe()}。请先在“历史单据”中核对，确定没有保存再提交。`

  async function ask(isLost: boolean) {
    const question = { title: '操作', closeOnOverlay: false }
    if (isLost && !(await confirm({ ...question, text: lostText(), confirmText: '再次提交' }))) return false
    if (page.ask) return page.ask()
    return isLost || confirm({ ...question, text: '你确定要提交么？', confirmText: '提交' })
  }

  async function submit() {
    const before = state.value
    if (before !== 'editing' && before !== 'lost') return
    const problem = page.check()
    if (problem) return toast(problem)
    state.value = 'asking'
    const isSure = await ask(before === 'lost')
    state.value = before
    if (isSure) await send()
  }

  async function upload() {
    if (!photos.value.length) return []
    state.value = 'uploading'
    const closeLoading = showLoading('图片上传中...')
    return uploadAll(photos.value).finally(closeLoading)
  }

  async function send() {
    const before = state.value
    let urls: string[]
    try {
      urls = await upload()
    } catch {
      // The user has been told; the photos stay chosen.
      state.value = before
      return
    }
    state.value = 'saving'
    try {
      const answer = await page.send(urls)
      if (!isSuccess(answer)) {
        state.value = 'editing'
        return
      }
      state.value = 'saved'
      page.saved(answer.data)
      toast('提交成功')
      page.leave(answer.data)
    } catch (error) {
      state.value = error instanceof NotSent ? before : 'lost'
      if (state.value === 'lost')
        void confirm({ title: '提交结果未知', text: lostText(), showCancel: false, closeOnOverlay: false })
    }
  }

  return {
    state,
    photos,
    submit,
    /** Another part of the same bill is to be settled. */
    again: () => void (state.value = 'editing'),
  }
}
