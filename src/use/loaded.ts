import { onScopeDispose, reactive, shallowRef } from 'vue'
import { unlessLost } from '@/common/request'
import { usePage } from '@/runtime/page'
import type { SideLoad } from '@/runtime/stack'

/** The page's frame offers to ask again for what got lost beside its content. It is never asked again by itself. */
export function offerRetry(load: SideLoad) {
  const { sideLoads } = usePage()
  sideLoads.push(load)
  onScopeDispose(() => sideLoads.splice(sideLoads.indexOf(load), 1))
}

interface Options {
  start?: 'auto' | 'manual'
  /**
   * What the user calls it, where the page's frame is to offer "点击重试" when the answer got lost. A server that refuses the
   * question leaves the value as it is, which is something then, not `undefined`: it would refuse again.
   */
  name?: string
}

/** What one request answers: `first` until then, and the last good answer after a failure. */
export function useLoaded<T>(load: () => Promise<T>, first: T, { start = 'auto', name }: Options = {}) {
  const value = shallowRef(first)
  let run = 0
  let latest = Promise.resolve(false)

  async function ask() {
    const mine = ++run
    loaded.isLoading = true
    loaded.isFailed = false
    const answer = await (name ? load().catch(unlessLost(value.value)) : load()).catch(() => undefined)
    const isAnswered = answer !== undefined
    if (mine === run) {
      if (isAnswered) value.value = answer
      loaded.isLoading = false
      loaded.isFailed = !isAnswered
    }
    return isAnswered
  }

  /** Whether the question that was asked last has been answered. */
  async function settled(): Promise<boolean> {
    const asked = latest
    const isAnswered = await asked
    return asked === latest ? isAnswered : settled()
  }

  const loaded = reactive({
    value,
    /** The latest question waits for its answer, or got none. */
    isLoading: false,
    isFailed: false,
    /** Of several answers only that to the latest question counts. Tells whether there was one. */
    reload: () => (latest = ask()),
    /** Before anything depends on it. After a failure it is asked for once more; still without, the user knows why. */
    async whenRead(): Promise<T | undefined> {
      if (await settled()) return value.value
      // Somebody else may have asked again.
      if (!loaded.isLoading) void loaded.reload()
      return (await settled()) ? value.value : undefined
    },
    /** The user has chosen it himself: an answer that comes later changes nothing. */
    set(chosen: T) {
      run++
      latest = Promise.resolve(true)
      value.value = chosen
      loaded.isLoading = loaded.isFailed = false
    },
  })
  if (name) offerRetry(Object.assign(loaded, { name }))
  if (start === 'auto') void loaded.reload()
  return loaded
}

export type Loaded<T> = ReturnType<typeof useLoaded<T>>
