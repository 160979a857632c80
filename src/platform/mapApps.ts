import { isIos } from './device'

/** How this app names itself to the map apps. */
const CALLER = import.meta.env.VITE_MAP_CALLER ?? 'com.luhangtong.app'
const APPLE_MAPS = import.meta.env.VITE_APPLE_MAPS ?? 'https://maps.apple.com/'
/** The map that a browser opens. */
const MAP_PAGE = import.meta.env.VITE_MAP_PAGE ?? 'https://uri.amap.com/marker'

interface Point {
  latitude?: number | string
  longitude?: number | string
}

export interface Place extends Point {
  name: string
  /** The same point as Amap counts; unknown when it could not be converted. */
  amap?: Point
}

function link(start: string, fields: Record<string, string>) {
  const query = Object.entries(fields).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `${start}?${query.join('&')}`
}

const text = (value: unknown) => String(value ?? '')

/** The phone's map apps, each with a link that shows the place in it. */
export function mapApps({ name, latitude, longitude, amap }: Place, isApple = isIos) {
  const point = `${latitude},${longitude}`
  const baidu = link('baidumap://map/marker', {
    location: point,
    title: name,
    ...(isApple && { content: name }),
    src: CALLER,
  })
  const gaode = link(isApple ? 'iosamap://viewMap' : 'androidamap://viewMap', {
    sourceApplication: CALLER,
    poiname: name,
    lat: text(amap?.latitude),
    lon: text(amap?.longitude),
    dev: '0',
  })
  return [
    ...(isApple
      ? [{ app: 'Apple地图', url: link(APPLE_MAPS, { q: name, ll: point, spn: '0.008766,0.019441' }) }]
      : []),
    { app: '百度地图', url: baidu },
    { app: '高德地图', url: gaode },
  ]
}

/** How long a phone may take to bring the other app to the front. */
const OPENING = 1500

/**
 * Opens another app by its link; false when no app took it. A phone doesn't tell which apps it has, but one that
 * opens covers this one.
 */
export function openApp(url: string): Promise<boolean> {
  return new Promise((resolve) => {
    const covered = () => document.visibilityState === 'hidden' && end(true)
    const timer = setTimeout(() => end(false), OPENING)
    function end(isOpen: boolean) {
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', covered)
      resolve(isOpen)
    }
    document.addEventListener('visibilitychange', covered)
    location.href = url
  })
}

/** Shows the place on a web map; false when the browser opens no second page. */
export function openMapPage({ name, latitude, longitude, amap }: Place): boolean {
  const point = amap?.longitude ? amap : { latitude, longitude }
  const position = `${point.longitude},${point.latitude}`
  const page = window.open(link(MAP_PAGE, { position, name, src: CALLER, coordinate: 'gaode' }), '_blank')
  if (!page) return false
  page.opener = null
  return true
}
