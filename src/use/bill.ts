import { reactive, ref, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { isRefusal, renewing, ServerFailure } from '@/common/request'
import { confirm, type ModalOptions } from '@/runtime/modal'
import { usePage } from '@/runtime/page'
import { hold } from '@/runtime/waiting'
import { renewPages } from './renewal'
import { useSend } from './send'

/** What a word of a bill's menu does. */
export interface Operation<B> {
  /** The question before it; without one it begins at once. */
  ask?: string | ((bill: B) => string)
  /** What is different about its box. */
  box?: Partial<ModalOptions>
  /** Answers false when there was nothing to do after all. */
  run(bill: B): Promise<unknown>
  /** What else has to happen once it is done, though its answer may have been lost. */
  done?(bill: B): unknown
  /** What the user reads then; the server may have said it. */
  success?: string | ((answer: any) => string)
  /** The page closes, so many pages close, the bill is read anew, or the function goes on with it. */
  then?: 'back' | 'reload' | number | ((bill: B) => unknown)
  /** How long he may read it before a page closes. */
  pause?: number
  /** Goes elsewhere in place of closing pages. */
  leave?(): unknown
}

/** What has to be done with a bill before its copy takes the place of anything: once nothing stands against it. */
export type BeforeCopy = () => Promise<unknown>

export type Operations<B> = Partial<Record<string, Operation<B>>>

interface Source<B> {
  load(): Promise<B>
  /** By the words of the menu. */
  operations?: MaybeRefOrGetter<Operations<B>>
  /** What an operation changes: after a lost answer it tells whether the bill was changed. */
  statusOf?(bill: B): unknown
  /** Tells who shows the bill as it was; without it the opener hears "uploadPage", and the pages below read theirs anew. */
  tell?(): void
}

export type BillState<B extends object> = ReturnType<typeof useBill<B>>

/**
 * A saved bill on its page, and what can be done with it. Nothing is asked before the first `reload`.
 * One tap, one request; after a lost answer the bill is read anew before anything can be tried again.
 */
export function useBill<B extends object>({
  load,
  operations = {},
  statusOf = (bill) => (bill as { billStatus?: unknown }).billStatus,
  ...others
}: Source<B>) {
  const { channel } = usePage()
  const {
    tell = () => {
      channel.emit('uploadPage')
      renewPages()
    },
  } = others
  const { isBusy, send } = useSend<unknown>()
  const bill = shallowRef<B>()
  const state = ref<'first' | 'ready' | 'failed'>('first')
  const isUnclear = ref(false)
  let question = 0

  /** Of several answers only that to the latest question counts. Tells whether there was one. */
  async function read(): Promise<boolean> {
    const mine = ++question
    const found = await load().catch(() => undefined)
    if (mine !== question) return false
    state.value = found ? 'ready' : 'failed'
    if (!found) return false
    bill.value = found
    if (isUnclear.value) tell()
    isUnclear.value = false
    return true
  }

  const reload = () => renewing(read)

  /** Somebody else may have been faster with it: then the opener shows it as it was, too. */
  async function catchUp(before: B) {
    if ((await reload()) && statusOf(bill.value!) !== statusOf(before)) tell()
  }

  async function attempt({ run }: Operation<B>): Promise<unknown> {
    const before = bill.value!
    try {
      return await run(before)
    } catch (error) {
      if (isRefusal(error)) {
        if (error instanceof ServerFailure) void catchUp(before)
        throw error
      }
      isUnclear.value = true
      const isRead = await reload()
      // The answer was lost, but the server had done it.
      if (isRead && statusOf(bill.value!) !== statusOf(before)) return
      if (!isRead) tell()
      throw error
    }
  }

  function perform(operation: Operation<B>) {
    const { success = '操作成功', then = 'back', pause = 1000, leave } = operation
    return send(() => attempt(operation), {
      success,
      back: then === 'back' ? 1 : Number(then) || 0,
      pause,
      leave,
      async done() {
        operation.done?.(bill.value!)
        tell()
        // The page stays, with what has become of the bill.
        if (then === 'reload' || typeof then === 'function') await reload()
        if (typeof then === 'function') await then(bill.value!)
      },
    })
  }

  return reactive({
    value: bill,
    /** "failed": the last attempt to read it; an earlier answer may still be there. */
    state,
    isBusy,
    reload,

    /** Before the menu opens: whether it is known what became of the last operation. */
    isClear: async () => !isUnclear.value || hold(read()),

    /** Does what a word of the menu says. Where there is a question, its box stays until the answer is there. */
    async operate(word: string) {
      const operation = toValue(operations)[word]!
      const { ask, box } = operation
      if (!ask) return void perform(operation)
      const text = typeof ask === 'string' ? ask : ask(bill.value!)
      await confirm({ title: '操作', text, closeOnOverlay: false, ...box, run: () => perform(operation) })
    },
  })
}
