/**
 * Sends the moves of a list one after another, so that they arrive in the order in which they were made. After one that
 * failed, `renew` brings back the order that the server has; what was moved until then is void.
 */
export function queueMoves<M>(send: (move: M) => Promise<unknown>, renew: () => Promise<unknown>) {
  let last: Promise<unknown> = Promise.resolve()
  let isVoid = false

  async function make(move: M) {
    if (isVoid) return
    try {
      await send(move)
    } catch {
      isVoid = true
      void renew().finally(() => (isVoid = false))
    }
  }
  return {
    add: (move: M) => void (last = last.then(() => make(move))),
    /** When all have been answered. */
    done: () => last,
  }
}
