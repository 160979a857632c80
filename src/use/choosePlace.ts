import type { Point } from '@/platform/location'
import { fetchOverlay } from '@/runtime/overlay'

/** A place on a Chinese map (GCJ-02). */
export interface ChosenPlace {
  address: string
  longitude: number
  latitude: number
}

/** Lets the user choose a place on a map, which begins near a point; undefined when he closed it without one. */
export const choosePlace = (near?: Point) =>
  fetchOverlay<ChosenPlace>(() => import('@/components/PlaceChooser.vue'), { near })
