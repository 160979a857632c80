import { reactive } from 'vue'
import { findAddress, toShopPoint, type VisitPoint } from '@/api/visits'
import { offsetDistance } from '@/domain/distance'
import type { LocationInfo } from '@/domain/watermark'
import type { Point } from '@/platform/location'
import { getLocationToGaode } from './location'

interface Place {
  latitude?: number | string
  longitude?: number | string
}

/** Where the phone is, for signing in and for the watermarks of photos. Nothing is known before the first `locate`. */
export function usePlace() {
  const place = reactive({
    /** For the watermark of a photo: the fix, and its address as soon as that is there. */
    info: { address: '', lng: '', lat: '' } as LocationInfo,
    /** As signing in sends it: counted as the server counts the places of shops. */
    point: undefined as Required<VisitPoint> | undefined,
    locate,
    distanceTo,
  })

  /**
   * Takes a fix; `use` works with it while "定位中..." is shown. Undefined when there is none, and then the user has
   * been told why. The address follows later.
   */
  function locate(use?: (fix: Point) => unknown): Promise<Point | undefined> {
    return getLocationToGaode(async (fix) => {
      const info: LocationInfo = { address: '', ...fix }
      place.info = info
      findAddress(fix).then(
        (address) => {
          // A later fix has an address of its own.
          if (place.info.lng === fix.lng && place.info.lat === fix.lat) place.info.address = address
        },
        () => {},
      )
      await use?.(fix)
    })
  }

  /**
   * Metres from here to a shop, 0 for one without a place; `point` is set with it. Undefined when the phone doesn't
   * know where it is, which the user has been told.
   */
  async function distanceTo(shop: Place): Promise<number | undefined> {
    let distance: number | undefined
    await locate(async (fix) => {
      const { longitude, latitude } = await toShopPoint(fix)
      place.point = { singeLongitude: longitude, singeLatitude: latitude }
      const [shopLongitude, shopLatitude] = [Number(shop.longitude), Number(shop.latitude)]
      distance = offsetDistance(shopLongitude, shopLatitude, Number(longitude), Number(latitude))
    }).catch(() => {
      // The request client has told why the point could not be converted.
    })
    return distance
  }

  return place
}
