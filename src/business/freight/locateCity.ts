import { findCity } from '@/api/freight'
import { ServerFailure } from '@/common/request'
import { toast } from '@/platform/feedback'
import { getLocationToGaode } from '@/use/location'

/** Hands over the city where the phone is, unless nobody waits for it any more by then. */
export const locateCity = (coordinateType: 1 | 2, isAwaited: () => boolean, take: (city: string) => void) =>
  getLocationToGaode(async (fix) => {
    try {
      const city = await findCity(fix, coordinateType)
      if (isAwaited()) take(city)
    } catch (error) {
      // Otherwise the user has been told that it is the network.
      if (error instanceof ServerFailure && isAwaited()) toast('失败')
    }
  })
