import { numbered, textOf, type BillLayout } from '../layout'
import type { Fields } from '../fields'
import type { Printer } from '../printer'
import type { Receipt } from '../receipt'
import { printUnitBarCode } from './unitBarCode'

/** Writes a receipt down to its sums; what all receipts end with comes after it. */
export type Print = (printer: Printer, receipt: Receipt) => void

type Bill = Pick<Receipt, 'flags' | 'os'>

/**
 * Prints rows written as `BillLayout` tells. On paper there is one more:
 * '#1{salBarCode?}' is the bar code of the large unit, '#3{invBarCode?}' that of the small one.
 */
export function printRows(printer: Printer, bill: Bill, rows: readonly string[], record: Fields) {
  for (const row of rows) {
    if (row === '-' || row === '*') {
      printer.newLine().fillText(row)
      continue
    }
    const [, mark, layout = ''] = /^([*^]|#\d)?(.*)/.exec(row)!
    const texts = layout.split(' | ').map((item) => textOf(item, record, bill.flags))
    if (texts.every((text) => text === undefined)) continue

    const [left = '', right] = texts
    if (mark?.startsWith('#')) printUnitBarCode(printer, bill, { code: left, unit: Number(mark[1]) })
    else if (mark) printer.newLine().printTextFill(left, mark === '*' ? '*' : ' ')
    else if (texts.length > 1) printer.newLine().oneLine(left, right)
    else printer.newLine().printText(left)
  }
}

export const SIGNATURE = '[salesmanPhone]业务电话：{salesmanPhone} | [salesmanPhone,signer]签收人：__________'

/** The first line of most receipts. */
export const printEnterprise = (printer: Printer, { settings }: Receipt) =>
  printer.printTextFill(settings.enterpriseName || '无')

/** The rows once for each line, see `numbered`. */
export function printCards(printer: Printer, bill: Bill, rows: readonly string[], lines: readonly Fields[]) {
  for (const line of numbered(lines, bill.flags)) printRows(printer, bill, rows, line)
}

/** Rows for the head, for each line of goods, and for the end. */
export function printBill(
  printer: Printer,
  bill: Bill,
  layout: BillLayout,
  head: Fields,
  lines: readonly Fields[],
) {
  printRows(printer, bill, layout.head, head)
  printCards(printer, bill, layout.card, lines)
  printRows(printer, bill, layout.foot, head)
}
