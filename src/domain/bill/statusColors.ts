import { billTypeOf, type BillType } from './billType'

export type StatusColor = 'orange' | 'green' | 'red' | 'grey' | 'blue'

const LETTERS: Record<string, StatusColor | undefined> = { o: 'orange', g: 'green', r: 'red', x: 'grey' }

/** A letter for each status from A to F; the second text holds where visit-sale orders are in use. */
type Colors = readonly [usual: string, withPromotion?: string]

/** Types that don't stand in it have the basic colours. */
type Table = Partial<Record<BillType, Colors>>

const BASIC: Colors = ['ogrx--']
const ROWS: Table = {
  XSY: ['ooogx-', 'ooo---'],
  HDD: ['ooogx-', 'ooo---'],
  XTY: ['ooggx-', 'oog---'],
  CHDD: ['ooggx-', 'oog---'],
  FYD: ['og-rx-', 'og-r--'],
  DHD: ['ogrxx-', 'ogrx--'],
  FX: ['ooo---', 'oooogx'],
  JOD: ['ooogx-', 'oooogx'],
  FOD: ['oog---', 'oogogx'],
}
const HEADS: Table = {
  XSY: ['ooogx-'],
  HDD: ['ooogx-'],
  XTY: ['ooggx-'],
  CHDD: ['ooggx-'],
  FYD: ['og-rx-'],
  DHD: ['ogrxx-'],
  SKD: ['ogrxx-'],
  FX: ['ooo---', 'oooogx'],
  JOD: ['ooogx-', 'ooogxx'],
  FOD: ['oogg--', 'oogggx'],
}

const colorsOf =
  (table: Table) =>
  (status = '', billType = '', hasPromotion = false) => {
    const type = billTypeOf(billType)
    const [usual, withPromotion = usual] = (type && table[type]) ?? BASIC
    return LETTERS[(hasPromotion ? withPromotion : usual)[[...'ABCDEF'].indexOf(status)] ?? '']
  }

/** The colour of a status in the row of a list. */
export const rowColor = colorsOf(ROWS)
/** The colour of a status on the bill's own page. */
export const headColor = colorsOf(HEADS)
