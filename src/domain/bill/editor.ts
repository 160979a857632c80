import { toFixedRe } from '@/domain/rounding'
import { isSameId } from '@/domain/values'
import { emptyCells, entryQty, isFilled, startEntries, type Cell, type Entry } from './entries'
import { settledLine, type BillLine, type Goods } from './line'
import type { Cause, LineKind } from './lineKind'
import { pricesOf } from './prices'
import { num, smallestQty, UNITS, type Figure, type Prices } from './units'

/**
 * One way in which goods can stand in a bill: a sale type, for returns also with a cause. The line editor has one
 * entry for each.
 */
export interface Way extends Prices {
  billType: string
  isLargess: string
  isLargessFormat: string
  priceRatio?: Figure
  causeID?: string
  causeDesc?: string
}

export const isWay = (way: Way, entry: Entry) =>
  way.billType === entry.billType && way.isLargess === entry.isLargess && isSameId(way.causeID, entry.causeID)

function blankEntry(goods: Goods, way: Way, kind: LineKind): Entry {
  const { availableQty, availableQtyFormat } = goods
  const isOnCard = startEntries(goods, kind).some((entry) => isWay(way, entry))
  const productionDate = kind.startsUndated && !isOnCard ? '' : goods.productionDate
  return {
    ...way,
    ...pricesOf(way, goods),
    productionDate,
    returnProductionDate: '',
    availableQty,
    availableQtyFormat,
    remark: '',
    cells: emptyCells(goods, kind),
  }
}

/** An entry that came without a cause, from a goods card, goes under the first one where every line needs one. */
export function withCause(entry: Entry, kind: LineKind, causes: readonly Cause[]): Entry {
  const cause = findCause(entry, causes) ?? causes[0]
  return entry.causeID || !cause || !kind.causes || kind.causes.isOptional
    ? entry
    : { ...entry, causeID: cause.causeID, causeDesc: cause.causeDesc }
}

/** The cause of a line. A saved one may know it by its words alone. */
export const findCause = ({ causeID, causeDesc }: Partial<Cause>, causes: readonly Cause[]) =>
  causes.find((each) => (causeID ? isSameId(each.causeID, causeID) : each.causeDesc === causeDesc))

export const entryOf = (goods: Goods, way: Way, kind: LineKind, entries: readonly Entry[]): Entry =>
  entries.find((entry) => isWay(way, entry)) ?? blankEntry(goods, way, kind)

/** The entries after one of them was changed; their order stays. */
export function putEntry(entries: readonly Entry[], changed: Entry): Entry[] {
  const at = entries.findIndex((entry) => isWay(changed, entry))
  return at < 0 ? [...entries, changed] : entries.map((entry, index) => (index === at ? changed : entry))
}

/** The entries as a goods card holds them: the two of its fields first, then what else holds a quantity. */
export function cardEntries(goods: Goods, kind: LineKind, entries: readonly Entry[]): Entry[] {
  const fields = startEntries(goods, kind)
  const others = entries.filter((entry) => isFilled(entry) && !fields.some((field) => isWay(field, entry)))
  const [own, gift] = fields.map((field) => entries.find((entry) => isWay(field, entry)) ?? field)
  // What is a gift by itself stands in the first field only.
  return [own!, own === gift ? fields[1]! : gift!, ...others]
}

/** Whether the entries of one date ask for more than there is, together with other lines of the cart. */
export function isShort(
  goods: Goods,
  entries: readonly Entry[],
  active: Entry,
  others: readonly BillLine[] = [],
): boolean {
  if (active.availableQty === undefined || active.availableQty === null) return false
  const same = entries.filter(
    (entry) => entry.billType === active.billType && entry.productionDate === active.productionDate,
  )
  const asked = same.reduce((sum, entry) => sum + smallestQty({ ...goods, ...entryQty(entry) }), 0)
  const dated = others.filter(
    (line) => isSameId(line.itemID, goods.itemID) && line.productionDate === active.productionDate,
  )
  const stock = dated[0] ? dated[0].availableQty : active.availableQty
  return toFixedRe(asked + dated.reduce((sum, line) => sum + smallestQty(line), 0)) > num(stock)
}

/** A cart line as the editor works on it: one entry with one cell. */
export function entryFromLine(line: BillLine, { billType }: Pick<LineKind, 'billType'>): Entry {
  const cell: Cell = { flavorID: line.flavorID ?? '', flavorDesc: line.flavorDesc ?? '' }
  for (const { qty } of UNITS) cell[qty] = num(line[qty])
  return {
    billType,
    isLargess: line.isLargess ?? 'Z',
    isLargessFormat: line.isLargessFormat ?? '',
    priceRatio: line.priceRatio,
    salUnitPrice: line.salUnitPrice,
    midUnitPrice: line.midUnitPrice,
    invUnitPrice: line.invUnitPrice,
    causeID: line.causeID,
    causeDesc: line.causeDesc,
    productionDate: line.productionDate,
    returnProductionDate: line.returnProductionDate,
    availableQty: line.availableQty,
    availableQtyFormat: line.availableQtyFormat,
    remark: line.remark,
    batchName: line.batchName,
    cells: [cell],
  }
}

/** The line with what was changed in the editor; it keeps its key and its goods. */
export function lineFromEntry(
  line: BillLine,
  { cells: [cell], ...entry }: Entry,
  { fields, isExchange }: Pick<LineKind, 'fields' | 'isExchange'>,
): BillLine {
  return settledLine({
    ...line,
    ...entry,
    ...fields,
    ...cell,
    ...(isExchange && { saleProductionDate: entry.productionDate }),
  })
}
