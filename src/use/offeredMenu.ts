import { computed, shallowRef, watch } from 'vue'

/**
 * What the opener of a saved bill lets its page do, as far as the bill's state still allows it: somebody else may have
 * dealt with it meanwhile, and then whoever shows it as it was is told.
 */
export function useOfferedMenu(isPossible: (word: string) => boolean, tell: () => void) {
  const offered = shallowRef<readonly string[]>([])
  const menu = computed(() => offered.value.filter(isPossible))
  watch(
    () => menu.value.length < offered.value.length,
    (isLess) => isLess && tell(),
  )
  return { menu, offer: (words: readonly string[] = []) => void (offered.value = words) }
}
