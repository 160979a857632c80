import { reactive, shallowRef } from 'vue'

/** What one request answers: `first` until then, and the last good answer after a failure. */
export function useLoaded<T>(load: () => Promise<T>, first: T, { start = 'auto' as 'auto' | 'manual' } = {}) {
  const value = shallowRef(first)
  let run = 0
  const loaded = reactive({
    value,
    /** Of several answers only that to the latest question counts. Tells whether there was one. */
    async reload() {
      const mine = ++run
      const answer = await load().catch(() => undefined)
      if (mine === run && answer !== undefined) value.value = answer
      return answer !== undefined
    },
  })
  if (start === 'auto') void loaded.reload()
  return loaded
}
