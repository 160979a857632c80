import { hasPage, navigateTo, type Channel, type Query } from '@/runtime/navigation'

interface Options {
  query?: Query
  /** Writes what the function works with. Nothing is written for a page that isn't there yet. */
  prepare?(): void
  /** Where the way ends, if another page stands before it. */
  goal?: string
  /** What the page sends back. */
  answers?: Parameters<typeof navigateTo>[2]
}

/** Opens a function for a shop. */
export async function openFunction(
  route: string,
  { query, prepare, goal = route, answers }: Options = {},
): Promise<Channel> {
  if (!hasPage(goal)) return navigateTo(goal)
  prepare?.()
  return navigateTo(route, query, answers)
}
