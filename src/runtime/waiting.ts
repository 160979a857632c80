import { computed, shallowReactive, shallowRef } from 'vue'

/** Each ends the waiting for something that a tap is to open. */
const waits = shallowReactive(new Set<() => void>())

/** A tap is to open something that isn't there yet. The page takes no other one meanwhile. */
export const isWaiting = computed(() => waits.size > 0)

/** The second tap of a double one comes within this time, and would meet what the first one has opened. */
const DOUBLE_TAP = 300
const isFresh = shallowRef(false)
let timer: ReturnType<typeof setTimeout> | undefined
/** A box or sheet has opened: the next tap may not be meant for it. */
export function passDoubleTap() {
  isFresh.value = true
  clearTimeout(timer)
  timer = setTimeout(() => (isFresh.value = false), DOUBLE_TAP)
}

/** Nothing on the page takes a tap, except the ways out of it. */
export const isShielded = computed(() => isWaiting.value || isFresh.value)

let count = 0
/** How often the user has given up: what he had tapped before must not open any more. */
export const timesGivenUp = () => count

/**
 * Holds the page while `work` brings what a tap needs before it can open something. It answers undefined as soon as the
 * user gives up; the work goes on, so what then opens or writes something asks `markPlace` first. Neither a question to
 * the user nor a save belongs in here.
 */
export const hold = <T>(work: Promise<T>) =>
  new Promise<T | undefined>((resolve, reject) => {
    const end = () => {
      waits.delete(end)
      resolve(undefined)
    }
    waits.add(end)
    // Ended by the time the answer is worked with: that may press something itself, as a photo is asked for.
    work.finally(() => waits.delete(end)).then(resolve, reject)
  })

/**
 * What a tap needs before it can open or write something. Undefined ends the tap: the user has given up, or has been told
 * why it didn't come.
 */
export const bring = <T extends NonNullable<unknown>>(work: Promise<T>) => hold(work).catch(() => undefined)

/** The user has gone back, or elsewhere. */
export function giveUp() {
  count++
  for (const end of [...waits]) end()
}
