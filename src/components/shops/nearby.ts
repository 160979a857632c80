import { ref } from 'vue'
import { offsetDistance } from '@/domain/distance'
import type { Point } from '@/platform/location'
import { passDoubleTap } from '@/runtime/waiting'
import { getLocationToGaode } from '@/use/location'

/** So many metres change nothing in the order of the shops. */
const NEAR = 50

/** So many milliseconds a list waits for the phone's place, before it comes in the server's own order. */
const PATIENCE = 1000

/** The last fix of this run: the next list begins with it, and its rows stay where they are. */
let last: Point | undefined

/**
 * The nearest shops first. `reload` runs again when the phone finds its place late, or a new one; without one the list
 * keeps the server's own order.
 */
export function useNearby(reload: () => unknown) {
  const isLocating = ref(false)
  let attempt: Promise<Point | undefined> | undefined
  let isLoaded = false

  /** `isAsked`: by the button, which always loads the list anew. */
  async function locate(isAsked = true) {
    if (isLocating.value) return
    isLocating.value = true
    attempt = getLocationToGaode(undefined, undefined, { isUnasked: !isAsked })
    const point = await attempt
    isLocating.value = false
    const hasMoved = point && (!last || offsetDistance(last.lng, last.lat, point.lng, point.lat) > NEAR)
    if (point) last = point
    if (!isAsked && !(hasMoved && isLoaded)) return
    await reload()
    // Another shop may lie under the finger by now.
    passDoubleTap()
  }

  const place = () =>
    last ? { longitude: last.lng, latitude: last.lat, newLocation: 'Y' } : { longitude: '', latitude: '' }

  return {
    isLocating,
    locate,
    /** Where the phone is, as far as it knows. */
    place,
    /** The same for a list to ask with: the first time it gives the phone a moment. */
    async position() {
      if (!last && !isLoaded)
        await Promise.race([attempt, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
      isLoaded = true
      return place()
    },
  }
}
