import { navigateTo, type Query } from '@/runtime/navigation'

/** By the event that brings it, how an answer is read. */
type Answers<A> = Record<string, (given: any) => A>

/**
 * Opens a page that answers its opener, and gives the answer as soon as it has closed; undefined when the user went
 * back without one. `asked`: the event that tells the page what it is about.
 */
export async function askPage<A>(
  route: string,
  query: Query | undefined,
  answers: Answers<A>,
  asked?: readonly [event: string, payload: unknown],
): Promise<A | undefined> {
  let answer: A | undefined
  const listeners = Object.entries(answers).map(([event, read]) => [
    event,
    (given: unknown) => (answer = read(given)),
  ])
  const page = await navigateTo(route, query, Object.fromEntries(listeners))
  if (asked) page.emit(...asked)
  return new Promise((resolve) => page.onClose(() => resolve(answer)))
}
