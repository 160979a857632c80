import type { Goods } from './bill/line'
import {
  hasQty,
  num,
  qtyText,
  smallestQty,
  UNITS,
  type Figure,
  type QtyField,
  type Quantities,
  type UnitNames,
} from './bill/units'
import { toFixedRe } from './rounding'

/** By the letters of the server: more was found than the books say, less, or as much. */
export const COUNT_RESULTS = { B: '盘盈', A: '盘亏', C: '盘平' } as const
export type CountResult = keyof typeof COUNT_RESULTS

/** Goods of one production date: what the books say, how much of it is free, and how much is reserved. */
export interface CountGoods extends Goods {
  onhandQty?: Figure
  onhandQtyFormat?: string
  onLoadQty?: Figure
  onLoadQtyFormat?: string
}

/** What was counted of one production date. */
export interface CountLine extends CountGoods, Quantities {
  realQty?: number
  realQtyFormat?: string
  /** Counted less booked. */
  adjustQty?: number
  adjustQty4Sal?: number
  adjustQty4Mid?: number
  adjustQty4Inv?: number
  profitAndlossStatus?: CountResult | ''
  /** Less is there than reserved. */
  isLess?: boolean
  /** The books have moved since it was counted: somebody should look again. Never sent. */
  isOutdated?: boolean
  remark?: string
  /** "Y": the user has counted it, be it 0. */
  checkedStatus?: string
  productDateList?: readonly DateCount[]
  lineNum?: number
  amt?: number
  keyValue?: string
}

/** Goods as the older pages count them: with what the books say of each production date. */
export interface OlderGoods extends CountLine {
  itemProductDateList?: readonly Pick<CountGoods, 'productionDate' | 'onhandQty' | 'onhandQtyFormat'>[] | null
  isExpire?: string
  isBigDate?: string
}

/** A quantity in the largest units that it fills; all parts of one below 0 are below 0, too. */
export function unitParts(goods: UnitNames, qty: number): Record<QtyField, number> {
  const large = num(goods.salUnitConversion) || Infinity
  const middle = (goods.midUnitName && num(goods.midUnitConversion)) || Infinity
  const rest = qty % large
  return {
    salUnitQty: toFixedRe(Math.trunc(qty / large)),
    midUnitQty: toFixedRe(Math.trunc(rest / middle)),
    invUnitQty: toFixedRe(rest % middle),
  }
}

/** "0箱0瓶" */
export const nothingOf = (goods: UnitNames) =>
  UNITS.map(({ name }) => (goods[name] ? `0${goods[name]}` : '')).join('')

const everyUnit = (line: UnitNames & Quantities) =>
  UNITS.map(({ name, qty }) => (line[name] ? `${num(line[qty])}${line[name]}` : '')).join('')

const resultOf = (difference: number): CountResult => (difference > 0 ? 'B' : difference < 0 ? 'A' : 'C')

/**
 * A line with everything that follows from its quantities. The older pages name every unit, and the parts of a loss are
 * below 0 there; the newer ones leave out empty units, and have the size of the difference.
 */
export function counted<L extends CountLine>(line: L, isOlder = false): L {
  const realQty = smallestQty(line)
  const adjustQty = toFixedRe(realQty - num(line.onhandQty))
  const parts = unitParts(line, isOlder ? adjustQty : Math.abs(adjustQty))
  return {
    ...line,
    realQty,
    realQtyFormat: isOlder ? everyUnit(line) : qtyText(line) || nothingOf(line),
    adjustQty,
    adjustQty4Sal: parts.salUnitQty,
    adjustQty4Mid: parts.midUnitQty,
    adjustQty4Inv: parts.invUnitQty,
    profitAndlossStatus: resultOf(adjustQty),
    isOutdated: undefined,
    ...(!isOlder && { isLess: realQty < num(line.onLoadQty) }),
  }
}

/** "1箱2瓶", the size of a difference; nothing where there is none. */
export const differenceText = (line: CountLine) =>
  qtyText({ ...line, ...unitParts(line, Math.abs(num(line.adjustQty))) })
/** The same with the sign of each unit: "-1箱-2瓶". */
export const signedDifference = (line: CountLine) =>
  qtyText({ ...line, ...unitParts(line, num(line.adjustQty)) })

const STOCKS = ['onhandQty', 'availableQty', 'onLoadQty'] as const
const DATE_FIELDS = [
  'productionDate',
  'realQty',
  'realQtyFormat',
  'adjustQty',
  'adjustQty4Sal',
  'adjustQty4Mid',
  'adjustQty4Inv',
  'profitAndlossStatus',
  'isLess',
  'salUnitQty',
  'midUnitQty',
  'invUnitQty',
  'remark',
  ...STOCKS.flatMap(
    (stock) => [stock, `${stock}Format`, `${stock}4Sal`, `${stock}4Mid`, `${stock}4Inv`] as const,
  ),
] as const

/** What a line knows of its production date. */
export type DateCount = Partial<Pick<CountLine, (typeof DATE_FIELDS)[number]>>
export const dateCount = (line: CountLine): DateCount =>
  Object.fromEntries(DATE_FIELDS.map((field) => [field, line[field]]))

const dateOf = ({ productionDate }: { productionDate?: string }) => productionDate ?? ''
export const isSameDate = (one: { productionDate?: string }, other: { productionDate?: string }) =>
  dateOf(one) === dateOf(other)

/** The line with its own date among those that were counted through it. */
export function withDateCount<L extends CountLine>(line: L): L {
  const dates = line.productDateList ?? []
  const own = dateCount(line)
  const isKnown = dates.some((date) => isSameDate(date, line))
  return {
    ...line,
    productDateList: isKnown ? dates.map((date) => (isSameDate(date, line) ? own : date)) : [...dates, own],
  }
}

/** One of the stocks that a line tells of, as the server names its parts. */
function stockOf(line: UnitNames, stock: (typeof STOCKS)[number], qty: number) {
  const parts = unitParts(line, qty)
  return {
    [stock]: qty,
    [`${stock}Format`]: qtyText({ ...line, ...parts }) || nothingOf(line),
    [`${stock}4Sal`]: parts.salUnitQty,
    [`${stock}4Mid`]: parts.midUnitQty,
    [`${stock}4Inv`]: parts.invUnitQty,
  }
}

/** The line moved to a production date of which the books know nothing. */
export const onNewDate = <L extends CountLine>(line: L, productionDate: string): L => ({
  ...line,
  ...Object.assign({}, ...STOCKS.map((stock) => stockOf(line, stock, 0))),
  ...{ productionDate, remark: '', salUnitQty: 0, midUnitQty: 0, invUnitQty: 0 },
})

/** Lines that were counted earlier, with what the books say now; `rows` has all goods that lie there. */
export function withBooks(
  lines: readonly CountLine[],
  rows: readonly CountGoods[],
  isOlder = false,
): CountLine[] {
  const booked = new Map(rows.map((row) => [countKey(row), num(row.onhandQty)]))
  return lines.map((line) => {
    const onhandQty = booked.get(countKey(line)) ?? 0
    const moved = toFixedRe(onhandQty - num(line.onhandQty))
    if (!moved) return line
    const stocks = {
      ...stockOf(line, 'onhandQty', onhandQty),
      ...(!isOlder && stockOf(line, 'availableQty', toFixedRe(num(line.availableQty) + moved))),
    }
    const renewed = counted({ ...line, ...stocks }, isOlder)
    return { ...(isOlder ? renewed : withDateCount(renewed)), isOutdated: true }
  })
}

/**
 * The same on the older pages, where the server has told what the books say of each date. Only quantities that were found
 * there (`isFound`) go along.
 */
export function onOtherDate(line: OlderGoods, productionDate: string, isFound: boolean): OlderGoods {
  const booked = line.itemProductDateList?.filter((date) => date.productionDate === productionDate).at(-1)
  const { onhandQty = 0, onhandQtyFormat = nothingOf(line) } = booked ?? {}
  const moved = { ...line, productionDate, onhandQty, onhandQtyFormat, checkedStatus: 'Y' }
  const isKept = isFound && hasQty(moved)
  return counted(isKept ? moved : { ...moved, ...unitParts(moved, num(onhandQty)) }, true)
}

/** Counts are told apart by goods and production date. */
export const countKey = ({ itemID, productionDate }: Pick<CountLine, 'itemID' | 'productionDate'>) =>
  `${itemID}${productionDate ?? ''}`

/** The lines in their order, each with what its difference is worth. */
export const countLines = (lines: readonly CountLine[]): CountLine[] =>
  lines.map((line, at) => {
    const lineNum = at + 1
    const amt = num(line.adjustQty) * num(line.invUnitPrice)
    const keyValue = countKey(line)
    // One that stays as it is need not be drawn again.
    if (line.lineNum === lineNum && line.amt === amt && line.keyValue === keyValue) return line
    const quantities = Object.fromEntries(UNITS.map(({ qty }) => [qty, num(line[qty])]))
    return { ...line, ...quantities, lineNum, amt, keyValue }
  })

/** A count as the server takes it: its lines, their sums, and what was gained or lost in all. */
export function sentCount(lines: readonly CountLine[]) {
  const list = countLines(lines)
  const sum = (valueOf: (line: CountLine) => Figure) =>
    toFixedRe(list.reduce((total, line) => total + num(valueOf(line)), 0))
  const totalAmt = sum(({ amt }) => amt)
  return {
    totalAmt,
    billSalQty: sum((line) => line.salUnitQty),
    billMedQty: sum((line) => line.midUnitQty),
    billInvQty: sum((line) => line.invUnitQty),
    itemList: list.length ? JSON.stringify(list.map(({ keyValue: _, isOutdated: __, ...line }) => line)) : '',
    ...(totalAmt > 0 && { invCheckProfitAmt: totalAmt }),
    ...(totalAmt < 0 && { invCheckLossAmt: totalAmt }),
  }
}

/** What lines say, by goods and date. */
export type Counts = Readonly<Record<string, string>>
const sayingOf = (line: CountLine) => `${smallestQty(line)} ${line.remark ?? ''}`
export const countsOf = (lines: readonly CountLine[]): Counts =>
  Object.fromEntries(lines.map((line) => [countKey(line), sayingOf(line)]))
export const isSaid = (counts: Counts, line: CountLine) => counts[countKey(line)] === sayingOf(line)
/** Whether they say these lines and no others. */
export const areSaid = (counts: Counts, lines: readonly CountLine[]) =>
  Object.keys(counts).length === lines.length && lines.every((line) => isSaid(counts, line))

/**
 * What two phones have counted of one warehouse: `own` lines, and those that others have `saved`. `known` is what was
 * saved when the own ones were begun: of each line holds what has changed since. Where both have, and found another
 * quantity, it is `disputed`, and the own line stands.
 */
export function mergedCounts(own: readonly CountLine[], saved: readonly CountLine[], known: Counts = {}) {
  const theirs = new Map(saved.map((line) => [countKey(line), line]))
  const mine = new Set(own.map(countKey))
  const disputed: { own: CountLine; saved: CountLine }[] = []
  const lines = own.flatMap((line) => {
    const other = theirs.get(countKey(line))
    if (isSaid(known, line) && (!other || !isSaid(known, other))) return other ?? []
    if (!other || isSaid(known, other)) return line
    if (smallestQty(other) === smallestQty(line)) return line.remark ? line : other
    disputed.push({ own: line, saved: other })
    return line
  })
  const added = saved.filter((line) => !mine.has(countKey(line)) && !isSaid(known, line))
  return { lines: [...lines, ...added], disputed }
}
