import { reactive, shallowRef } from 'vue'
import { completeCriterion } from '@/components/filter/presets'
import type { Choice } from '@/domain/choice'
import { requestFields, resetEntry, type Criterion, type FilterEntry } from '@/domain/filterCriteria'
import { activeCount, filterSummary } from '@/domain/filterSummary'

/**
 * The filters of a list, from one record that describes them. `fields`, `chosen`, `summary` and `count` tell what is in
 * force since the last apply; `criteria` holds what the user has chosen, and a page may change it and apply.
 */
export function useFilters<Key extends string>(map: Record<Key, Criterion>) {
  const criteria = reactive(
    Object.fromEntries(
      Object.entries<Criterion>(map).map(([key, criterion]) => [key, completeCriterion(criterion, key)]),
    ),
  ) as Record<Key, FilterEntry>
  const entries = () => Object.values<FilterEntry>(criteria)
  const inForce = () => ({
    fields: requestFields(entries()),
    chosen: Object.fromEntries(
      Object.entries<FilterEntry>(criteria).map(([key, { hide, list }]) => [key, hide ? [] : list]),
    ) as Record<Key, Choice[]>,
    summary: filterSummary(entries()),
    count: activeCount(entries()),
  })

  const now = shallowRef(inForce())
  const listeners = new Set<() => void>()

  return reactive({
    criteria,
    /** For the request. */
    get fields() {
      return now.value.fields
    },
    /** The rows behind them, for a page that writes them in a way of its own. */
    get chosen() {
      return now.value.chosen
    },
    get summary() {
      return now.value.summary
    },
    /** How many filters of the panel are in force. */
    get count() {
      return now.value.count
    },
    onApply(listener: () => void) {
      listeners.add(listener)
    },
    /** What stands in the fields is in force, though nobody has confirmed it: for lists that always ask by it. */
    take() {
      now.value = inForce()
    },
    apply() {
      now.value = inForce()
      listeners.forEach((listener) => listener())
    },
    reset() {
      entries().forEach((entry) => resetEntry(entry, new Date()))
    },
  })
}

export type Filters = ReturnType<typeof useFilters>
