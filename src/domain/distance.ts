const EARTH_RADIUS = 6378137
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Metres between two points in degrees; 0 when the first has no position. */
export function offsetDistance(
  longitude1: number | null | undefined,
  latitude1: number | null | undefined,
  longitude2: number,
  latitude2: number,
): number {
  if (!longitude1 || !latitude1) return 0
  const [from, to] = [radians(latitude1), radians(latitude2)]
  const across = radians(longitude1 - longitude2)
  const chord = Math.sin((from - to) / 2) ** 2 + Math.cos(from) * Math.cos(to) * Math.sin(across / 2) ** 2
  return 2 * EARTH_RADIUS * Math.asin(Math.sqrt(chord))
}
