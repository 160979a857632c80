/*
 * Turns an enterprise's model into calls on the printer. `walkModel` settles what is seen and
 * fills in the values, so only alignment and row breaks are decided here, piece by piece in the
 * model's order. A row is opened before its content and not closed after it, so whatever prints
 * next has to begin with `newLine`.
 */
import type { Printer } from '../printer'
import type { Receipt } from '../receipt'
import { printUnitBarCode } from '../receipts/unitBarCode'
import type { PrintModel } from './model'
import { walkModel, type Aligned } from './walk'

/** Prints the enterprise's own layout. Each element begins a line; one without text leaves none. */
export function printModel(printer: Printer, receipt: Receipt, model: PrintModel): void {
  const put = ({ text, float }: Aligned) =>
    float === 1
      ? printer.printTextFill(text)
      : float === 2
        ? printer.printTextFillLeft(text)
        : printer.printText(text)

  for (const piece of walkModel(model, receipt, 'paper')) {
    switch (piece.kind) {
      case 'text':
        if (!piece.text) break
        printer.newLine()
        put(piece)
        if (piece.barCode) printUnitBarCode(printer, receipt, piece.barCode)
        break
      case 'title':
        if (piece.text) printer.newLine().printTextFill(piece.text, '*')
        break
      case 'line':
        if (!piece.texts.length) break
        printer.newLine()
        piece.texts.filter(({ text }) => text).forEach(put)
        break
      case 'columns': {
        // Missing columns become empty texts, and a fifth or later one is not printed.
        const [a = '', b = '', c = '', d = ''] = piece.texts
        if (a || b || c || d) printer.newLine().multiLine(a, b, c, d)
        break
      }
      case 'divider':
        printer.newLine().fillText('-')
    }
  }
}
