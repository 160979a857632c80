/**
 * One run for a burst of calls that follow each other within the wait (in ms): the first runs at once, so that a
 * button answers the tap, the rest are dropped.
 */
export function debounce<This, Args extends unknown[]>(
  action: (this: This, ...args: Args) => void,
  wait: number,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (this: This, ...args: Args) {
    const isFirst = timer === undefined
    clearTimeout(timer)
    timer = setTimeout(() => (timer = undefined), wait)
    if (isFirst) action.apply(this, args)
  }
}
