import { isOn, listOf, type Fields } from '../fields'
import { fullHead } from '../fullHead'
import type { Receipt } from '../receipt'
import type { ModelElement, ModelText, PrintModel, Submodel } from './model'
import { fieldsIn, filledText, isMissing } from './text'

export interface Aligned {
  text: string
  float?: number
}

/** One element with the bill's values in it, ready to be printed or drawn. */
export type Piece =
  | ({ kind: 'text'; barCode?: { code: string; unit: number } } & Aligned)
  | ({ kind: 'title' } & Aligned)
  | { kind: 'line'; texts: Aligned[]; float?: number }
  | { kind: 'columns'; texts: string[] }
  | { kind: 'divider' }

export type Surface = 'paper' | 'screen'

/** Elements for one row of a loop. */
interface Round {
  elements: readonly ModelElement[]
  row: Fields
  /** What stands before the texts that ask for the row's number. */
  number: string
  isDivided: boolean
}

const BAR_CODES = ['salBarCode', 'midBarCode', 'invBarCode']

/** The model with the bill's values in it. Paper and screen number and divide the rows of submodels differently. */
export function walkModel(
  { elements, isMultilayer }: PrintModel,
  receipt: Receipt,
  surface: Surface,
): Piece[] {
  const { lines, flags } = receipt
  /** Only the end of a list has a divider. */
  const isClosedOnly = isOn(flags, 'itemDashed')

  /** A loop goes over the bill's lines, a loop in it over the goods of one line. */
  function flatRounds(loop: ModelElement, row: Fields, depth: number): Round[] {
    const rows = [lines, listOf(row.printItemDetailModels)][depth] ?? []
    return rows.map((each, index) => ({
      elements: listOf(loop.value),
      row: each,
      number: `(${index + 1})`,
      isDivided: !isClosedOnly || index === rows.length - 1,
    }))
  }

  const isSeen = ({ show, hide }: Submodel) => (!show || isOn(flags, show)) && !(hide && isOn(flags, hide))

  function submodelRounds(submodel: Submodel | undefined, rows: readonly Fields[], place = 0): Round[] {
    if (!submodel || !isSeen(submodel)) return []
    return rows.map((row, index) => {
      const number = place + index + 1
      return {
        elements: listOf(submodel.model),
        row,
        number: surface === 'paper' ? `(${number})` : `${number}.`,
        isDivided: surface === 'screen' || !isClosedOnly || index === lines.length - 1,
      }
    })
  }

  /** A loop has one submodel for all rows, one for each place in the list, or one for each kind of row. */
  function multilayerRounds({ value, valueType, valueKey = '' }: ModelElement, row: Fields, depth: number) {
    const rowsOf = ({ source = '' }: Submodel) => (depth ? row[source] : lines)
    if (valueType === 'Array')
      return listOf<Submodel>(value).flatMap((submodel, place) => {
        const rows = rowsOf(submodel)
        // A place without a row is walked all the same, for its labels.
        return Array.isArray(rows) ? submodelRounds(submodel, [rows[place] ?? {}], depth && place) : []
      })
    const submodels = (value ?? {}) as Record<string, Submodel> & Submodel
    if (valueType !== 'Object') return submodelRounds(submodels, listOf(rowsOf(submodels)))
    return depth ? [] : lines.flatMap((line) => submodelRounds(submodels[String(line[valueKey])], [line]))
  }

  const roundsOf = isMultilayer ? multilayerRounds : flatRounds

  const piecesOf = (all: readonly ModelElement[], row: Fields, depth = 0, round?: Round): Piece[] =>
    all.flatMap((element) =>
      element.type === 'loop'
        ? roundsOf(element, row, depth).flatMap((each) => piecesOf(each.elements, each.row, depth + 1, each))
        : (pieceOf(element, row, round) ?? []),
    )

  function pieceOf(element: ModelElement, row: Fields, round?: Round): Piece | undefined {
    const fill = (text: ModelText): Aligned => ({ text: filledText(text, row, flags), float: text.float })
    switch (element.type) {
      case 'text':
        return { kind: 'text', ...fill(element), barCode: round && barCodeOf(element, row) }
      case 'dividerConter':
        return { kind: 'title', ...fill(element) }
      case 'oneLineText':
        return { kind: 'line', texts: listOf<ModelText>(element.value).map(fill), float: element.float }
      case 'textarea':
        return {
          kind: 'columns',
          texts: listOf<ModelText>(element.value).map((entry) => {
            const { text } = fill(entry)
            return text && round && entry.isShowIndex ? round.number + text : text
          }),
        }
      case 'divider':
        return !round || round.isDivided ? { kind: 'divider' } : undefined
    }
  }

  /** The first field of a text decides whether its bar code stands below. */
  function barCodeOf(element: ModelElement, row: Fields) {
    const [field = ''] = fieldsIn(element)
    const unit = BAR_CODES.indexOf(field) + 1
    const code = row[field]
    if (unit && code && !isMissing(code) && isOn(flags, 'printBarCode')) return { code: String(code), unit }
  }

  return piecesOf(elements, fullHead(receipt))
}
