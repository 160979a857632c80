import { isNative } from './device'
import { askPermission } from './permissions'

export interface Point {
  /** In degrees. */
  lng: number
  lat: number
}

type Fix = (options: PositionOptions) => Promise<{ coords: { longitude: number; latitude: number } }>

/** Where the phone is now (WGS-84). Throws a NotAllowedError when the user has refused. */
export async function locate(): Promise<Point> {
  const fix = isNative ? await fromPhone() : fromBrowser
  // Under a roof the satellites may stay out of reach; then the networks around have to do.
  const { coords } = await fix({ enableHighAccuracy: true, timeout: 5000, maximumAge: 0 }).catch((error) => {
    if (error.name === 'NotAllowedError') throw error
    return fix({ enableHighAccuracy: false, timeout: 5000, maximumAge: 0 })
  })
  return { lng: coords.longitude, lat: coords.latitude }
}

const refusal = () => new DOMException('Refused', 'NotAllowedError')

const fromBrowser: Fix = (options) =>
  new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      resolve,
      (error) => reject(error.code === error.PERMISSION_DENIED ? refusal() : error),
      options,
    ),
  )

async function fromPhone(): Promise<Fix> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const isAllowed = ({
    location,
    coarseLocation,
  }: Awaited<ReturnType<typeof Geolocation.checkPermissions>>) =>
    location === 'granted' || coarseLocation === 'granted'
  if (!isAllowed(await Geolocation.checkPermissions())) {
    const state = await askPermission('android.permission.ACCESS_FINE_LOCATION', async () =>
      isAllowed(await Geolocation.requestPermissions()) ? 'granted' : 'denied',
    )
    if (state === 'denied') throw refusal()
  }
  return (options) => Geolocation.getCurrentPosition(options)
}
