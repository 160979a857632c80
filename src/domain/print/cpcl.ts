import { inOneLine } from './columns'

/**
 * Commands of CPCL, the language of label printers. A label begins with `page`, ends with `PRINT`
 * and is measured in dots, 200 to an inch.
 */

/** Pixels as a canvas gives them. */
export interface Picture extends Pick<ImageData, 'data' | 'width' | 'height'> {
  /** What is darker than this is printed black; 180 when left out. */
  threshold?: number
}

/** One bit for each dot, 1 for a black one. Every row begins with a new byte. */
export function dotRows({ data, width, height, threshold }: Picture, isThresholdBlack: boolean): number[][] {
  // In thousandths, as the weights of the colours would else miss the threshold by a hair.
  const limit = (threshold || 180) * 1000 + (isThresholdBlack ? 1 : 0)
  return Array.from({ length: height }, (_, y) => {
    const row = new Array<number>(Math.ceil(width / 8)).fill(0)
    for (let x = 0; x < width; x++) {
      const [red = 0, green = 0, blue = 0] = data.subarray((y * width + x) * 4)
      if (299 * red + 587 * green + 114 * blue < limit) row[x >> 3]! |= 0x80 >> (x & 7)
    }
    return row
  })
}

type Field = string | number

const command = (...fields: Field[]) => `${fields.join(' ')}\n`
/** A label as high as this many dots, `quantity` times. */
export const page = (height: number, quantity = 1, offset = 0) =>
  command('!', offset, 200, 200, height, quantity)
export const align = (side: 'LEFT' | 'CENTER' | 'RIGHT') => command(side)
export const PRINT = command('FORM') + command('PRINT')

type Rotation = 0 | 90 | 180 | 270
const textCommand =
  (name: string, ...end: Field[]) =>
  (x: number, y: number, font: number, size: number, content: string, turned: Rotation = 0) =>
    command(`${name}${turned || ''}`, font, size, x, y, inOneLine(content), ...end)

export const text = textCommand('T', '')
/** White on black. */
export const whiteText = textCommand('BKT')
export const magnify = (width: number, height: number) => command('SETMAG', width, height)
export const bold = (strength: number) => command('SETBOLD', strength)
export const underline = (isOn: boolean) => command('UNDERLINE', isOn ? 'ON' : 'OFF')
export const background = (shade: number) => command('BACKGROUND', shade >= 0 && shade <= 255 ? shade : 255)

/** From corner to corner, in lines of this thickness. */
type Corners = [x0: number, y0: number, x1: number, y1: number, thickness: number]

export const box = (...corners: Corners) => command('BOX', ...corners)
export const line = (...corners: Corners) => command('L', ...corners)
export const inverseLine = (...corners: Corners) => command('IL', ...corners)

/** How the printer finds the end of a label: by the gap, or by a black mark. */
export const GAP = command('GAP-SENSE') + command('FORM')
export const MARK = command('BAR-SENSE') + command('FORM')
export const MARK_LEFT = command('BAR-SENSE LEFT') + command('FORM')

/** A CODE128 bar code. */
export const barCode = (x: number, y: number, height: number, code: string, isVertical = false) =>
  command(isVertical ? 'VB' : 'B', 128, 1, 1, height, x, y, inOneLine(code))

/** A QR code whose modules are `unit` dots wide. */
export const qrCode = (x: number, y: number, unit: number, content: string) =>
  command('B', 'QR', x, y, 'M', 2, 'U', unit) + command(`MA,${inOneLine(content)}`) + command('ENDQR')

export function image(x: number, y: number, picture: Picture) {
  const dots = dotRows(picture, false).flat()
  const hex = dots.map((byte) => byte.toString(16).padStart(2, '0')).join('')
  return command('EG', Math.ceil(picture.width / 8), picture.height, x, y, hex)
}
