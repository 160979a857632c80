import { computed, shallowRef } from 'vue'

/**
 * The rows of a list that the user has ticked. They count as long as the list holds them; when they are unticked is
 * for the page to say. Rows with the same id are ticked together.
 */
export function useTicks<R>(rows: () => readonly R[], idOf: (row: R) => string) {
  const ids = shallowRef<ReadonlySet<string>>(new Set())
  const byId = computed(() => {
    const found = new Map<string, R[]>()
    for (const row of rows()) {
      const same = found.get(idOf(row))
      if (same) same.push(row)
      else found.set(idOf(row), [row])
    }
    return found
  })
  /** In the order in which they were ticked. */
  const ticked = computed(() => [...ids.value].flatMap((id) => byId.value.get(id) ?? []))
  const isAll = computed(() => ticked.value.length > 0 && ticked.value.length === rows().length)
  const tick = (some: readonly R[]) => void (ids.value = new Set(some.map(idOf)))

  return {
    ticked,
    isAll,
    isTicked: (row: R) => ids.value.has(idOf(row)),
    toggle(row: R) {
      const next = new Set(ids.value)
      if (!next.delete(idOf(row))) next.add(idOf(row))
      ids.value = next
    },
    /** These and no others. */
    tick,
    toggleAll: () => tick(isAll.value ? [] : rows()),
  }
}
