import { columnsOf, millimetresOf } from './columns'
import { Printer } from './printer'

/** What stands above or below the table of a form. */
export interface TemplateText {
  text: string
  align?: string
  /** Headings and paragraphs; all else goes on in the same line. */
  startsLine: boolean
}

/** A column as wide as it was drawn, or as it was meant to be. */
export interface TemplateColumn {
  pixels: number
  percent?: number
}

/** An HTML form of the enterprise, filled in for a bill, as it stands on the screen. */
export interface TemplateBlock {
  head: TemplateText[]
  columns: TemplateColumn[]
  rows: string[][]
  foot: TemplateText[]
}

/** The form for a dot-matrix printer, which knows nothing but letters in columns. */
export function printTemplate(blocks: readonly TemplateBlock[], millimetres: number): Printer {
  const printer = new Printer('ESC', 'iOS').setPaperWidthOfSize(columnsOf(millimetres))
  for (const { head, columns, rows, foot } of blocks) {
    printTexts(printer, head)
    if (columns.length) {
      const widths = columns.map(({ pixels, percent = 100 / columns.length }) =>
        pixels ? columnsOf(millimetresOf(pixels)) : Math.floor((printer.width * percent) / 100),
      )
      printer.newLine().printTable(rows, widths, true)
    }
    printTexts(printer, foot)
  }
  return printer.newLine()
}

function printTexts(printer: Printer, texts: readonly TemplateText[]) {
  for (const { text, align, startsLine } of texts) {
    if (startsLine) printer.newLine()
    if (!text) continue
    if (align === 'center') printer.printTextFill(text)
    else if (align === 'right') printer.printTextFillLeft(text)
    else printer.printText(text)
  }
}
