import * as cpcl from './cpcl'
import { cellPieces, inOneLine, piecesOf, printable, spaces, textWidth } from './columns'
import type { Picture } from './cpcl'
import { gbk } from './gbk'

/** ESC/POS, or CPCL with its codes and pictures as small labels between the lines. */
export type Language = 'ESC' | 'CPCL'
export type Os = 'iOS' | 'Android'

const ESC = 0x1b
const GS = 0x1d
const START = [ESC, 0x40]
const ALIGN = { left: [ESC, 0x61, 0], center: [ESC, 0x61, 1], right: [ESC, 0x61, 2] }
const QR = [GS, 0x28, 0x6b]

/** A row of dots as a picture of its own. */
const rasterRow = (dots: number[]) => [
  ...START,
  ...ALIGN.center,
  ...[GS, 0x76, 0x30, 0],
  ...[dots.length & 0xff, dots.length >> 8, 1, 0],
  ...dots,
]

/**
 * One receipt, written from top to bottom in columns of fixed width. Operations put their text where the
 * paper stands: `newLine` comes before each line.
 */
export class Printer {
  /** All bytes for the printer. */
  queue = [...START]
  /** The same piece by piece: texts, and commands as bytes. */
  queue_data: (string | number[])[] = []
  /** Columns in a line. */
  width = 46

  /** For "Android" the receipt is nothing but text, which tests can read. What is sent is made for "iOS". */
  constructor(
    private type: Language = 'ESC',
    private os: Os = 'iOS',
  ) {}

  setPaperWidth(millimetres?: number | string) {
    return this.setPaperWidthOfSize(Number(millimetres) === 80 ? 46 : 32)
  }

  setPaperWidthOfSize(columns: number) {
    this.width = columns
    return this
  }

  pushQueue(item: string | number[]) {
    const clean = typeof item === 'string' ? printable(item) : item
    this.queue_data.push(clean)
    for (const byte of typeof clean === 'string' ? gbk(clean) : clean) this.queue.push(byte)
    return this
  }

  encode() {
    return Uint8Array.from(this.queue)
  }

  newLine() {
    return this.pushQueue('\n')
  }

  printText(text: string) {
    // Pictures and codes leave the printer centred.
    if (this.type === 'ESC' && this.os === 'iOS') this.pushQueue(ALIGN.left)
    return this.pushQueue(text)
  }

  /** The fill as often as it fits into the columns; a whole line of it without them. */
  fillText(fill: string, columns = this.width) {
    const count = Math.floor(columns / textWidth(fill))
    return count > 0 ? this.pushQueue(fill.repeat(count)) : this
  }

  /** Centred, with the fill on both sides. */
  printTextFill(text: string, fill = ' ') {
    const side = (this.width - textWidth(text)) / 2
    return this.fillText(fill, side).printText(text).fillText(fill, side)
  }

  /** At the right edge. */
  printTextFillLeft(text: string, fill = ' ') {
    return this.fillText(fill, this.width - textWidth(text)).printText(text)
  }

  /** The text over as many lines as it needs; gives the columns that are left in the last one. */
  private printWrapped(text: string) {
    const pieces = piecesOf(text, this.width)
    for (const [index, piece] of pieces.entries()) {
      if (index) this.newLine()
      this.printText(piece)
    }
    return this.width - textWidth(pieces.at(-1) ?? '')
  }

  /** One text at the left edge, one at the right; on lines of their own where they don't fit. */
  oneLine(left = '', right = '') {
    if (!left && !right) return this
    const free = this.width - textWidth(left) - textWidth(right)
    if (free >= 0) return this.printText(left + spaces(free) + right)
    if (textWidth(left) <= this.width) return this.printText(left).newLine().printText(right)

    const rest = this.printWrapped(left) - textWidth(right)
    if (rest > 0) return this.printText(spaces(rest) + right)
    for (const piece of piecesOf(right, this.width)) this.newLine().printText(piece)
    return this
  }

  threeLine(a = '', b = '', c = '') {
    if (!a && !b && !c) return this
    const free = this.width - textWidth(a + b)
    const gap = free - textWidth(c)
    if (gap >= 0) return this.printText(a + spaces(gap / 2) + b + spaces(Math.ceil(gap / 2)) + c)
    if (free >= 0)
      return this.printText(a + spaces(free) + b)
        .newLine()
        .printText(c)
    if (textWidth(a) <= this.width) return this.printText(a).newLine().oneLine(b, c)

    const rest = this.printWrapped(a) - textWidth(b + c)
    if (rest < 0) return this.newLine().oneLine(b, c)
    return this.printText(spaces(rest / 2) + b + spaces(rest / 2) + c)
  }

  fourLine(a = '', b = '', c = '', d = '') {
    if (!a && !b && !c && !d) return this
    const two = this.width - textWidth(a + b)
    const three = two - textWidth(c)
    const four = three - textWidth(d)
    if (four >= 0) return this.printText([a, b, c, d].join(spaces(four / 3)))
    if (three >= 0)
      return this.printText([a, b, c].join(spaces(three / 2)))
        .newLine()
        .printText(d)
    if (two >= 0)
      return this.printText(a + spaces(two) + b)
        .newLine()
        .oneLine(c, d)
    return this.printText(a).newLine().threeLine(b, c, d)
  }

  /** Two columns or as many as there are texts. */
  multiLine(a = '', b = '', c = '', d = '') {
    return d ? this.fourLine(a, b, c, d) : c ? this.threeLine(a, b, c) : this.oneLine(a, b)
  }

  /** Cells in columns of these widths; a row that is one text stands in the first of them. */
  printTable(
    rows: (string | (string | null | undefined)[])[],
    widths: readonly number[],
    isBordered = false,
  ) {
    const borders = isBordered ? widths.length + 1 : 0
    const excess = widths.reduce((sum, width) => sum + width, borders) - this.width
    // The last column gives way, down to one Chinese character.
    const columns = widths.map((width, index) =>
      excess > 0 && index === widths.length - 1 ? Math.max(2, width - excess) : width,
    )
    const border = `+${columns.map((width) => `${'-'.repeat(width)}+`).join('')}`
    const lineOf = (pieces: string[]) => (isBordered ? `|${pieces.join('|')}|` : pieces.join(''))

    if (isBordered) this.printText(border)
    for (const row of rows) {
      const cells =
        typeof row === 'string'
          ? [cellPieces(row, columns[0]!)]
          : columns.map((width, index) => cellPieces(row[index] ?? '', width))
      const height = Math.max(...cells.map((pieces) => pieces.length))
      const lines = Array.from({ length: height }, (_, line) =>
        lineOf(cells.map((pieces, index) => pieces[line] ?? spaces(columns[index]!))),
      )
      this.newLine().printText(lines.join('\n'))
      if (isBordered) this.newLine().printText(border)
    }
    return this
  }

  /** A page of CPCL among the lines. */
  private printLabel(height: number, command: string) {
    return this.pushQueue(gbk(cpcl.page(height) + cpcl.align('CENTER') + command + cpcl.PRINT))
  }

  printImage(picture: Picture) {
    if (this.type === 'CPCL') {
      const paper = this.width === 32 ? 464 : 640
      return this.printLabel(210, cpcl.image((paper - picture.width) / 2 - 24, 0, picture))
    }
    return this.pushQueue(cpcl.dotRows(picture, true).flatMap(rasterRow))
  }

  /** A CODE128 bar code; a printer of labels has its own size for it. */
  printBarCode(moduleWidth: number, height: number, content: string) {
    if (this.type === 'CPCL') return this.printLabel(60, cpcl.barCode(0, 0, 60, content))
    // The length is a single byte.
    const code = gbk(inOneLine(content)).slice(0, 0xff)
    return this.pushQueue([
      ...START,
      ...ALIGN.center,
      ...[GS, 0x77, moduleWidth],
      ...[GS, 0x68, height],
      ...[GS, 0x6b, 0x49, code.length, ...code],
      ...ALIGN.left,
    ])
  }

  printQRCode(moduleSize: number, content: string) {
    if (this.type === 'CPCL') return this.printLabel(210, cpcl.qrCode(0, 0, 6, content))
    const code = gbk(content)
    const size = code.length + 3
    return this.pushQueue([
      ...START,
      ...ALIGN.center,
      ...[...QR, 3, 0, 0x31, 0x43, moduleSize],
      // Error correction M, then the content, then print.
      ...[...QR, 3, 0, 0x31, 0x45, 0x31],
      ...[...QR, size & 0xff, size >> 8, 0x31, 0x50, 0x30, ...code],
      ...[...QR, 3, 0, 0x31, 0x51, 0x30],
    ])
  }
}
