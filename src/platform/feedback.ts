import { computed, shallowReactive, shallowRef } from 'vue'

/** What FeedbackLayer draws. */
export const toastText = shallowRef('')
interface Loading {
  text: string
  isBlocking: boolean
}
const loadings = shallowReactive(new Map<symbol, Loading>())
export const loadingText = computed(() => [...loadings.values()].at(-1)?.text)
export const isBlocked = computed(() => [...loadings.values()].some((loading) => loading.isBlocking))

let timer: ReturnType<typeof setTimeout> | undefined

/** Plain text in the middle of the screen. A newer one takes the place of an older one. */
export function toast(text: string, ms = 2000) {
  clearTimeout(timer)
  toastText.value = text
  timer = setTimeout(() => (toastText.value = ''), ms)
}

/** Long enough to read what a save has brought, before its page closes. */
export const pause = (ms = 1200) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/**
 * Shown until the returned function is called; touches are blocked meanwhile, unless the user may go on.
 * Several may be open; each closes its own.
 */
export function showLoading(text = '加载中...', { isBlocking = true } = {}): () => void {
  const id = Symbol()
  loadings.set(id, { text, isBlocking: false })
  // The tap that leaves a field may begin the work: it still reaches its button.
  setTimeout(() => loadings.has(id) && loadings.set(id, { text, isBlocking }))
  return () => void loadings.delete(id)
}
