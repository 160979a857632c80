import type { PriceField, QtyField } from '@/domain/bill/units'

/** A field of a goods card: in its first entry, or in the one for gifts. */
export interface EntryField {
  entry: 0 | 1
  field: QtyField | PriceField
}

/** The field that the keyboard writes into; without a text the first key replaces what stands there. */
export interface ActiveField extends EntryField {
  text: string
}
