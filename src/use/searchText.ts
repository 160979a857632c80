import { onScopeDispose, ref, watch } from 'vue'

const PAUSE = 500

/**
 * A search field: it searches half a second after the last key, or at once when told to. With `isLive` off it waits to be
 * told. Emptied, it shows everything again at once.
 */
export function useSearchText(search: (text: string) => void, first = '', { isLive = true } = {}) {
  const text = ref(first)
  let searched = first
  let timer: ReturnType<typeof setTimeout> | undefined

  function now(wanted = text.value) {
    clearTimeout(timer)
    text.value = wanted
    searched = wanted
    search(wanted)
  }
  watch(text, (typed) => {
    clearTimeout(timer)
    if (typed === searched) return
    if (!typed) now()
    else if (isLive) timer = setTimeout(now, PAUSE)
  })
  onScopeDispose(() => clearTimeout(timer))
  return { text, now }
}
