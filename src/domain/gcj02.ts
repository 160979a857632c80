interface Point {
  lng: number
  lat: number
}

const { PI, abs, cos, sin, sqrt } = Math
/** Semi-major axis in metres and squared eccentricity of the ellipsoid. */
const A = 6378245
const EE = 0.006693421622965943

const waves = (degrees: number, height: number) =>
  20 * sin(PI * degrees) +
  40 * sin((PI * degrees) / 3) +
  height * (sin((PI * degrees) / 12) + 2 * sin((PI * degrees) / 30))

/** The satellites' datum (WGS-84) to that of Chinese maps (GCJ-02), in degrees. Far from China nothing changes. */
export function toGcj02({ lng, lat }: Point): Point {
  if (lng < 72.004 || lng > 137.8347 || lat < 0.8293 || lat > 55.8271) return { lng, lat }
  const x = lng - 105
  const y = lat - 35
  const ripple = 20 * sin(6 * PI * x) + 20 * sin(2 * PI * x)
  // In metres.
  const north =
    -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * sqrt(abs(x)) + ((ripple + waves(y, 160)) * 2) / 3
  const east =
    300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * sqrt(abs(x)) + ((ripple + waves(x, 150)) * 2) / 3
  const radLat = (lat / 180) * PI
  const magic = 1 - EE * sin(radLat) ** 2
  return {
    lng: lng + (east * 180) / ((A / sqrt(magic)) * cos(radLat) * PI),
    lat: lat + (north * 180) / (((A * (1 - EE)) / (magic * sqrt(magic))) * PI),
  }
}
