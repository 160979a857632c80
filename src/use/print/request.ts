/** A way to print a bill. */
export interface PrintRoute {
  name: string
  value: '1' | '2' | '3'
}

/** What the user may tick before printing. */
export interface PrintOption {
  name: string
  /** A line under the name; spelt as the bill pages send it. */
  detial?: string
  value: string
  checked?: boolean
}

/**
 * What a page hands to the print entry. The receipt page posts the whole record to the server,
 * so a page may add the fields of its own query as a filter.
 */
export interface PrintRequest {
  billType?: string
  /** Missing for lists printed without a bill. */
  billNo?: string
  /** After a save: how many pages to go back when the printing has ended. */
  delta?: number
  /** After a save: "1" print, "0" don't. */
  printType?: '0' | '1'
  /** The user pressed a print button: always print, never go back. */
  isPrintBtn?: boolean
  /** The page gives the print data itself. */
  isHasData?: boolean
  templateHeadData?: object
  templateDetailData?: object[]
  isLabelBarCode?: boolean
  printPowerList?: PrintOption[]
  isBatch?: boolean
  billList?: { billNo: string; billType: string }[]
  /** Filled in by the entry and the sheet. */
  btnList?: PrintRoute[]
  printBtnType?: PrintRoute['value']
  selection?: string[]
  [field: string]: unknown
}
