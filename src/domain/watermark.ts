import { getNowFormatDate } from './dates'

/** Where a photo is taken. A page that has no fix yet holds empty texts. */
export interface LocationInfo {
  address?: string
  lng?: number | string
  lat?: number | string
  /** What the agreement is about that a photo follows up. */
  agreementTheme?: string
}

export interface PhotoFacts {
  /** The kind of photo; without one there is no badge. */
  picType?: string
  userName?: string
  customerName?: string
  locationInfo?: LocationInfo
}

export interface PlacedText {
  text: string
  /** The left end of the baseline. */
  x: number
  y: number
}

/** Where a wrapped text goes on. */
const INDENT = 170
const getWeek = (day: Date) => `星期${'日一二三四五六'[day.getDay()]}`

/**
 * What is written over the lower left corner of a photo, for a picture of this size. `measure` gives the width of a
 * text in letters half as large as those of the lines.
 */
export function layOutWatermark(
  { userName, customerName, locationInfo = {} }: PhotoFacts,
  now: Date,
  { width, height }: { width: number; height: number },
  measure: (text: string) => number,
) {
  const time = `${getNowFormatDate(now, 'yyyy-MM-dd hh:mm')} ${getWeek(now)}`
  const lines = [...labelled('时间', time, height - 84), ...labelled('拍照人', userName, height - 124)]

  let base = height - 124
  for (const [label, text] of [
    ['当前定位：', locationInfo.address],
    ['协议主题：', locationInfo.agreementTheme],
  ]) {
    const parts = wrap(text || '', width / 2 - 100, measure)
    const top = base - 44 * parts.length
    parts.forEach((part, at) =>
      lines.push(at ? { text: part, x: INDENT, y: top + 40 * at } : { text: label + part, x: 30, y: top }),
    )
    base -= 48 * parts.length
  }
  const shop = base - 40
  lines.push(...labelled('门店', customerName, shop))

  return { lines, badgeTop: shop - 94, proof: proofOf(locationInfo), scale: scaleFor(height - shop + 70) }

  /** Towards the corner, so that enough of the picture stays in sight. */
  function scaleFor(overlay: number) {
    if (overlay <= 0.75 * height && width <= height) return 1
    return overlay > height ? 0.5 : 0.75
  }
}

/** The letters of a label are spread, so that all values begin at the same place. */
function labelled(label: string, value = '', y: number): PlacedText[] {
  const places = label.length === 2 ? [30, 114] : [30, 72, 114]
  return places.map((x, at) => ({ text: label[at]! + (x === 114 ? `：${value}` : ''), x, y }))
}

function wrap(text: string, limit: number, measure: (text: string) => number): string[] {
  const lines: string[] = []
  let line = ''
  for (const letter of text) {
    if (measure(line + letter) > limit) {
      lines.push(line)
      line = ''
    }
    line += letter
  }
  return line ? [...lines, line] : lines
}

/** Nothing is called proven that nobody has measured. */
function proofOf({ lng, lat }: LocationInfo) {
  const point = [lng, lat].map(Number)
  return point.every(Boolean)
    ? `已验证时间地点真实 (经纬度：${point.map((degrees) => degrees.toFixed(5)).join('，')})`
    : undefined
}
