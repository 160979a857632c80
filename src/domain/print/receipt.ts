import type { Power } from '@/api/enterprise'
import type { Picture } from './cpcl'
import type { Fields } from './fields'
import type { Language, Os } from './printer'

/** What the server keeps for all receipts of the enterprise, print flags among it. */
export interface PrintSettings extends Fields {
  enterpriseName?: string
  /** Width of the paper in millimetres: 58 or 80. */
  printspecs?: number | string
  /** Stands at the foot. */
  remark?: string
}

/** What is to be printed, by the name of the item and "IsShow"; only "Y" switches it on. */
export type PrintFlags = Fields

/** A bill with all that its receipt depends on. */
export interface Receipt {
  billType: string
  head: Fields
  lines: Fields[]
  flags: PrintFlags
  settings: PrintSettings
  power: Power
  /** Who prints. */
  userName: string
  now: Date
  language: Language
  /** "iOS" for every real printer, see `Printer`. */
  os: Os
  /** One of many bills in a run. */
  isBatch?: boolean
  /** The enterprise's seal, drawn 200 dots wide on white. */
  seal?: Picture
  /** Where the server is, like "https://erp.example.com"; the trace code leads there. */
  serverOrigin?: string
}

/** The flags that the user ticks on the print page. */
export const PRINT_ITEMS = [
  'printBarCodeTextIsShow',
  'salBarCodeIsShow',
  'midBarCodeIsShow',
  'invBarCodeIsShow',
  'printBarCodeIsShow',
]

/** The enterprise may forbid bar codes as pictures. */
const allowed = (flags: PrintFlags): PrintFlags =>
  flags.isShowPrintBarcodeIsShow === 'Y' ? { ...flags, printBarCodeIsShow: 'N' } : flags

/** The flags after the user has ticked these of the items. */
export const withItems = (flags: PrintFlags, ticked: readonly string[]): PrintFlags =>
  allowed({
    ...flags,
    ...Object.fromEntries(PRINT_ITEMS.map((item) => [item, ticked.includes(item) ? 'Y' : 'N'])),
  })

/** All flags of a receipt. Later sources win, in whatever order they came: the same receipt every time. */
export function printFlags(sources: {
  /** Ticked in the sheet before the page, without "IsShow". */
  selection?: readonly string[]
  /** Ticked on the page. */
  items: readonly string[]
  settings: PrintSettings
  /** The server's flags for the bill type. */
  billType: PrintFlags
}): PrintFlags {
  const selected = Object.fromEntries((sources.selection ?? []).map((item) => [`${item}IsShow`, 'Y']))
  const { enterpriseName: _name, printspecs: _width, remark: _remark, ...settings } = sources.settings
  return allowed({ ...withItems(selected, sources.items), ...settings, ...sources.billType })
}
