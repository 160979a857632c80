import { watch } from 'vue'
import { isRefusal } from '@/common/request'
import { toast } from '@/platform/feedback'
import { flushStorage, readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { pageStack } from '@/runtime/navigation'
import { onUnload, usePage } from '@/runtime/page'
import { writeDraft } from '@/store/drafts'

interface Draft<T> {
  shopID: string
  typed: T
  /** It has been sent, and no answer has come. */
  isSent?: boolean
}

interface NewRecord<T> {
  /** Where its draft is stored. It waits for its user: he may have sent it without an answer. */
  key: string | (() => string)
  /** What the user calls it. */
  name: string
  /** All that has been filled in so far. */
  typed(): T
  /** Opens the list where it stands once it is saved. */
  look(): unknown
  /** What that list is called, where the record's name doesn't tell. */
  listedIn?: string
  /** Tells who lists such records that there may be a new one; without it the opener hears "uploadPage". */
  tell?(): void
}

/**
 * After a lost answer: whether it may go a second time; false when the user would rather look first. `listedIn`: where
 * he finds it, if he doesn't know that by its name.
 */
export const mayGoAgain = (name: string, listedIn?: string) =>
  confirm({
    title: '提交结果未知',
    text: `上一次提交没有收到结果，${name}可能已经保存。请先${listedIn ? `在${listedIn}中` : ''}核对，确定没有保存再提交。`,
    confirmText: '再次提交',
    cancelText: '去核对',
  })

/**
 * A record that is being filled in at a shop. A killed app and an ended session lose nothing of it; who closes the page
 * drops it. After a lost answer it may have been saved, so the user is asked before it goes a second time.
 */
export function useNewRecord<T>({ key: given, name, typed, look, listedIn, ...others }: NewRecord<T>) {
  const { channel } = usePage()
  const { tell = () => channel.emit('uploadPage') } = others
  const key = () => (typeof given === 'string' ? given : given())
  /** Whose record it is, as soon as that is known; a new shop has no id yet. */
  let shopID: string | undefined

  function find(): Draft<T> | undefined {
    const draft = readStored<Draft<T>>(key())
    return draft?.shopID === shopID ? draft : undefined
  }
  function keep(change: Partial<Draft<T>> = {}) {
    if (shopID !== undefined) writeDraft(key(), { shopID, ...find(), typed: typed(), ...change }, 'waits')
  }
  watch(typed, () => keep())

  function drop() {
    if (find()) removeStored(key())
    shopID = undefined
  }
  const [root] = pageStack()
  onUnload(() => {
    // After an ended session the pages begin anew.
    if (pageStack()[0] === root) drop()
  })

  async function ask() {
    const answer = await mayGoAgain(name, listedIn)
    if (answer === false) void look()
    return !!answer
  }

  /** Answers false when the user would rather not send it again. */
  async function save(call: () => Promise<unknown>): Promise<unknown> {
    const wasSent = find()?.isSent
    if (wasSent && !(await ask())) return false
    keep({ isSent: true })
    // The app may be killed before the answer.
    await flushStorage()
    try {
      await call()
    } catch (error) {
      if (isRefusal(error)) {
        keep({ isSent: wasSent })
        throw error
      }
      // In place of the request client's short word.
      toast('')
      tell()
      return save(call)
    }
    drop()
  }

  /** Answers what was typed for the shop before the app was killed. */
  function begin(id = ''): T | undefined {
    shopID = id
    return find()?.typed
  }
  return { begin, save }
}
