import { reactive, shallowRef } from 'vue'

/** What one request answers: `first` until then, and the last good answer after a failure. */
export function useLoaded<T>(load: () => Promise<T>, first: T, { start = 'auto' as 'auto' | 'manual' } = {}) {
  const value = shallowRef(first)
  let run = 0
  const loaded = reactive({
    value,
    /** The latest question waits for its answer, or got none. */
    isLoading: false,
    isFailed: false,
    /** Of several answers only that to the latest question counts. Tells whether there was one. */
    async reload() {
      const mine = ++run
      loaded.isLoading = true
      loaded.isFailed = false
      const answer = await load().catch(() => undefined)
      const isAnswered = answer !== undefined
      if (mine === run) {
        if (isAnswered) value.value = answer
        loaded.isLoading = false
        loaded.isFailed = !isAnswered
      }
      return isAnswered
    },
  })
  if (start === 'auto') void loaded.reload()
  return loaded
}
