import type { Printer } from '../printer'
import type { Receipt } from '../receipt'

/** A bar code on a line of its own; in a receipt made as text, the code with its unit: 1 large, 2 middle, 3 small. */
export const printUnitBarCode = (
  printer: Printer,
  { os }: Pick<Receipt, 'os'>,
  { code, unit }: { code: string; unit: number },
) =>
  os === 'iOS'
    ? printer.newLine().printBarCode(3, 60, code)
    : printer.newLine().printText(`PRINTQR${'大中小'[unit - 1]}:${code}`)
