/*
 * Turns a receipt into rows for the screen. With a model, `walkModel` yields pieces and `rowOf`
 * maps them one to one. Without it, the bill type picks either a layout, which `billRows` fills,
 * or a function that builds its rows itself, and the signature and remarks follow.
 */
import type { ByBillType } from '../../bill/billType'
import { fullHead } from '../fullHead'
import { MODEL_ONLY, type BillLayout } from '../layout'
import type { PrintModel } from '../models/model'
import { walkModel, type Piece } from '../models/walk'
import type { Receipt } from '../receipt'
import { signedFoot } from '../sharedRows'
import { BILLS } from './bills'
import { billRows, cardsOf, rowsOf, type Row, type Side } from './rows'
import { SIGNATURE, VISITS, type Section } from './visits'

/**
 * Later tables win where a type stands in more than one of them.
 */
const PREVIEWS: ByBillType<BillLayout | Section | undefined> = { ...MODEL_ONLY, ...BILLS, ...VISITS }

/** The receipt as the screen shows it: by the enterprise's own model, or as bills of this type look. */
export function previewRows(receipt: Receipt, model?: PrintModel): Row[] {
  if (model) return walkModel(model, receipt, 'screen').map(rowOf)

  const { billType, lines, flags } = receipt
  const head = fullHead(receipt)
  const layout = PREVIEWS[billType]
  // The remark needs both its flag and a value. `{publicRemark}` has no such mark, so an empty one
  // leaves a blank row.
  const foot = ['[billRemark]整单备注：{billRemark?}', '-', '{publicRemark}']
  return [
    ...(typeof layout === 'function' ? layout(receipt, head) : []),
    ...(typeof layout === 'object' ? billRows(layout, head, lines, flags) : []),
    ...rowsOf([...signedFoot(billType, SIGNATURE), ...foot], head, flags),
    // Labels hold three texts each.
    ...(billType === 'SPDA' ? cardsOf(['{number}.', '^{0}', '^{1}', '^{2}', '-'], lines, flags) : []),
  ]
}

const sideOf = (float?: number): Side | undefined =>
  float === 1 ? 'center' : float === 2 ? 'right' : undefined

function rowOf(piece: Piece): Row {
  switch (piece.kind) {
    case 'text':
      return { kind: 'text', text: piece.text, side: sideOf(piece.float) }
    case 'line':
      // The parts are joined without a gap: '小计：' and '90.00' become '小计：90.00'.
      return { kind: 'text', text: piece.texts.map(({ text }) => text).join(''), side: sideOf(piece.float) }
    case 'title':
      return { kind: 'rule', text: piece.text, side: sideOf(piece.float) }
    case 'columns':
      return { kind: 'spread', texts: piece.texts }
    case 'divider':
      return { kind: 'rule' }
  }
}
