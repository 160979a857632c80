import { computed, shallowReactive, shallowRef } from 'vue'

/** What FeedbackLayer draws. */
export const toastText = shallowRef('')
const loadings = shallowReactive(new Map<symbol, string>())
export const loadingText = computed(() => [...loadings.values()].at(-1))

let timer: ReturnType<typeof setTimeout> | undefined

/** Plain text in the middle of the screen. A newer one takes the place of an older one. */
export function toast(text: string, ms = 2000) {
  clearTimeout(timer)
  toastText.value = text
  timer = setTimeout(() => (toastText.value = ''), ms)
}

/** Blocks touches until the returned function is called. Several may be open; each closes its own. */
export function showLoading(text = '加载中...'): () => void {
  const id = Symbol()
  loadings.set(id, text)
  return () => void loadings.delete(id)
}
