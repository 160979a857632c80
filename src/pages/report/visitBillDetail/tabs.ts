import type { Family } from './families'

/** The tabs as their user saved them; a kind that he left out has none. What can't be read counts as no order. */
export function inOrder(families: readonly Family[], saved: unknown): readonly Family[] {
  const names = new Set(namesIn(saved))
  const tabs = [...names].flatMap((name) => families.find((family) => family.name === name) ?? [])
  return tabs.length ? tabs : families
}

function namesIn(saved: unknown): unknown[] {
  try {
    const tabs: unknown = JSON.parse(String(saved))
    return Array.isArray(tabs) ? tabs.map((tab) => tab?.name) : []
  } catch {
    return []
  }
}
