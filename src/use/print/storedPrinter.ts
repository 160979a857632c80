import type { PrinterAddress } from '@/platform/printer/port'
import { readStored, writeStored } from '@/platform/storage'

/** The receipt printer has no name; the other one is the "needle" printer. */
export type PrinterKind = '' | 'needle'

/** In place of a printer that the user wants to use but has yet to choose. */
export const WANTED: PrinterAddress = { deviceId: '1', serviceId: '1', writeId: '1' }

const FIELDS = ['deviceId', 'serviceId', 'writeId'] as const
const keyOf = (field: string, kind: PrinterKind) => (kind ? `${field}_${kind}` : field)

/** The device that the user chose, or the mark that he wants one; empty when there is none. */
export const readPrinter = (kind: PrinterKind = '') =>
  FIELDS.every((field) => readStored(keyOf(field, kind)))
    ? (readStored<string>(keyOf('deviceId', kind)) ?? '')
    : ''

export function storePrinter(address: PrinterAddress | undefined, kind: PrinterKind = '') {
  for (const field of FIELDS) writeStored(keyOf(field, kind), address?.[field] ?? '')
}
