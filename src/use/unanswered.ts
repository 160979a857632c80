import { customRef, type Ref } from 'vue'
import { isRefusal } from '@/common/request'
import { flushStorage, readStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { writeDraftIn } from '@/store/drafts'

type Notes = Record<string, string>

/**
 * What was sent and had no answer, in words, for all that lies in no cart. `record` holds one note for each `id`, which
 * says what can't be sent again unasked. It outlives the page and the app.
 */
export const useUnansweredIn = (record: string, id: () => string): Ref<string | undefined> =>
  customRef((track, trigger) => ({
    // Always as it is stored: another page may have sent the same.
    get() {
      track()
      return readStored<Notes>(record)?.[id()]
    },
    set(text) {
      writeDraftIn(record, id(), text || undefined, 'waits')
      trigger()
    },
  }))

/** Sends what is noted as `unanswered` before it leaves, and until there is an answer. Whoever saved it drops the note. */
export async function sendNoted<A>(
  unanswered: Ref<string | undefined>,
  text: string,
  call: () => Promise<A>,
): Promise<A> {
  const before = unanswered.value
  unanswered.value = text
  // On the device before it leaves it: the app may be killed at any moment.
  await flushStorage()
  try {
    return await call()
  } catch (error) {
    if (isRefusal(error)) unanswered.value = before
    throw error
  }
}

/** What the user reads of something that may have been saved. `listedIn`: where he finds it, if that needs saying. */
export const lostText = (sent: string, listedIn?: string) =>
  `上一次提交没有收到结果，${sent}。请先${listedIn ? `在${listedIn}中` : ''}核对，确定没有保存再提交。`

/** After a lost answer: whether it may go a second time; false when the user would rather look first. */
export const mayGoAgain = (name: string, listedIn?: string) =>
  confirm({
    title: '提交结果未知',
    text: lostText(`${name}可能已经保存`, listedIn),
    confirmText: '再次提交',
    cancelText: '去核对',
  })
