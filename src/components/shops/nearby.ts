import { ref } from 'vue'
import { offsetDistance } from '@/domain/distance'
import type { Point } from '@/platform/location'
import { getLocationToGaode } from '@/use/location'

/** So many metres change nothing in the order of the shops. */
const NEAR = 50

/** The last fix of this run: the next list begins with it, and its rows stay where they are. */
let last: Point | undefined

/**
 * The nearest shops first. The list is there at once and `reload` runs again when the phone knows a new place;
 * without one it keeps the server's own order.
 */
export function useNearby(reload: () => unknown) {
  const isLocating = ref(false)

  /** `isAsked`: by the button, which always loads the list anew. */
  async function locate(isAsked = true) {
    if (isLocating.value) return
    isLocating.value = true
    const point = await getLocationToGaode(undefined, undefined, { isUnasked: !isAsked })
    isLocating.value = false
    const hasMoved = point && (!last || offsetDistance(last.lng, last.lat, point.lng, point.lat) > NEAR)
    if (point) last = point
    if (isAsked || hasMoved) await reload()
  }

  return {
    isLocating,
    locate,
    /** The place as a list asks with it. */
    position: () =>
      last ? { longitude: last.lng, latitude: last.lat, newLocation: 'Y' } : { longitude: '', latitude: '' },
  }
}
