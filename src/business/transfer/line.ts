import { entryQty, isFilled, type Entry, type PickedGoods } from '@/domain/bill/entries'
import type { BillLine, Goods } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { num, smallestQty, UNITS, type Figure, type Quantities } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { isSameId } from '@/domain/values'

/** What lies in the warehouse that gives the goods and in the one that gets them, in smallest units and in words. */
export interface TransferStock {
  outUseAvailableQty?: Figure
  outUseAvailableQtyFormat?: string
  inUseAvailableQty?: Figure
  inUseAvailableQtyFormat?: string
}

/** The same of one production date. */
export interface DateStock extends TransferStock {
  productionDate?: string
}

export interface TransferGoods extends Goods, DateStock {
  /** Which of its prices the goods are moved at: "A" cost, "B" sale, "C" contract. */
  moneyType?: string
  /** "Y": there are several production dates. */
  isMoreProductDate?: string
  productDateList?: readonly DateStock[] | null
}

type TransferPrices = Record<'salUnitPrice1' | 'midUnitPrice1' | 'invUnitPrice1', Figure>

export type TransferLine = BillLine & TransferGoods & TransferPrices

/** The lines of a transfer: goods without a partner, gifts or prices of their own. */
export const TRANSFER_LINE: LineKind = {
  billType: 'DBD',
  text: '调拨',
  hasPrices: false,
  hasAmount: false,
  hasFlavours: false,
  hasGifts: () => false,
  hasFreeDate: () => false,
}

const BASES: Partial<Record<string, string>> = { A: 'Cost', B: 'Unit', C: 'Contract' }

/** What goods are moved at. Older editions know the sale price only. */
export function transferPrices(
  goods: Pick<TransferGoods, 'moneyType'> & Record<string, unknown>,
  edition: Figure,
): TransferPrices {
  const basis = (num(edition) > 99 && BASES[goods.moneyType ?? '']) || 'Unit'
  const [salUnitPrice1, midUnitPrice1, invUnitPrice1] = ['sal', 'mid', 'inv'].map(
    (unit) => (goods[`${unit}${basis}Price`] as Figure) || '0',
  )
  return { salUnitPrice1, midUnitPrice1, invUnitPrice1 }
}

/** The line after a change of its quantities or prices. */
export const withAmount = <L extends Quantities & TransferPrices>(line: L) => ({
  ...line,
  totalAmt: toFixedRe(
    UNITS.reduce((sum, { qty, price }) => sum + num(line[qty]) * num(line[`${price}1`]), 0),
  ),
})

/** Goods with quantities, as the server gives them, become a line. */
export const pricedLine = (row: TransferGoods & Quantities, edition: Figure): TransferLine =>
  withAmount({ ...row, ...transferPrices(row, edition), billType: TRANSFER_LINE.billType })

/** What was entered for one production date, and what lies there of it. */
export type DateEntry = Entry & { stock?: DateStock }

/** The lines of picked goods, one for each date. */
export const pickedLines = ({ goods, entries }: PickedGoods, edition: Figure): TransferLine[] =>
  entries.filter(isFilled).map((entry: DateEntry) => {
    const prices = transferPrices(goods, edition)
    return withAmount({
      ...goods,
      ...entry.stock,
      salUnitPrice1: num(prices.salUnitPrice1),
      midUnitPrice1: num(prices.midUnitPrice1),
      invUnitPrice1: num(prices.invUnitPrice1),
      ...entryQty(entry),
      productionDate: entry.productionDate ?? '',
      remark: entry.remark ?? '',
      billType: TRANSFER_LINE.billType,
    })
  })

/** Whether a line asks for more than lies in the warehouse; one that may be overdrawn is the server's business. */
export const isShort = (line: TransferLine, outIsOverOut?: string) =>
  outIsOverOut === 'Y' ? !!line.notEnough : smallestQty(line) > num(line.outUseAvailableQty)

const withMore = <L extends Quantities>(line: L, more: Quantities): L => ({
  ...line,
  ...Object.fromEntries(UNITS.map(({ qty }) => [qty, toFixedRe(num(line[qty]) + num(more[qty]))])),
})

/** Lines that come all at once go into the first line of the same goods; the others stand on top. */
export function mergedBy<L extends Quantities>(
  lines: readonly L[],
  more: readonly L[],
  isSame: (line: L, row: L) => boolean,
  settled: (line: L) => L,
): L[] {
  const merged = [...lines]
  const others = more.filter((row) => {
    const at = merged.findIndex((line) => isSame(line, row))
    if (at < 0) return true
    merged[at] = settled(withMore(merged[at]!, row))
    return false
  })
  return [...others, ...merged]
}

/** Only goods of the same date are the same. */
export const mergedLines = (lines: readonly TransferLine[], more: readonly TransferLine[]) =>
  mergedBy(
    lines,
    more,
    (line, row) => isSameId(line.itemID, row.itemID) && dateOf(line) === dateOf(row),
    withAmount,
  )
const dateOf = ({ productionDate }: TransferLine) => productionDate ?? ''

/** Without production dates goods have one line each. */
export function undatedLines(lines: readonly TransferLine[]): TransferLine[] {
  const found = new Map<string, TransferLine>()
  for (const line of lines) {
    const [id, undated] = [String(line.itemID), { ...line, productionDate: '' }]
    const former = found.get(id)
    const remark = former?.remark || line.remark
    found.set(id, former ? withAmount({ ...withMore(former, line), remark }) : undated)
  }
  return [...found.values()]
}

/** The same lines with what lies there of all dates. */
export function restocked(lines: readonly TransferLine[], goods: readonly TransferGoods[]): TransferLine[] {
  const rows = new Map(goods.map((row) => [String(row.itemID), row]))
  return lines.map((line) => {
    const row = rows.get(String(line.itemID))
    return row ? { ...line, ...stockFor(line, row, true) } : line
  })
}

/** The lines after a change of warehouses, in the order of the goods that the new ones can move; others are gone. */
export const renewedLines = (
  lines: readonly TransferLine[],
  goods: readonly TransferGoods[],
  edition: Figure,
  isUndated: boolean,
): TransferLine[] =>
  goods.flatMap((row) =>
    lines
      .filter(({ itemID }) => String(itemID) === String(row.itemID))
      .map((line) =>
        withAmount({
          ...line,
          ...stockFor(line, row, isUndated),
          productDateList: row.productDateList,
          moneyType: row.moneyType,
          ...transferPrices(row, edition),
        }),
      ),
  )

function stockFor(line: TransferLine, row: TransferGoods, isUndated: boolean): TransferStock {
  const dates = row.productDateList ?? []
  const found =
    isUndated || !dates.length ? row : dates.find((date) => (date.productionDate ?? '') === dateOf(line))
  const nothing = UNITS.map(({ name }) => (row[name] ? `0${row[name]}` : '')).join('')
  const {
    outUseAvailableQty = 0,
    outUseAvailableQtyFormat = nothing,
    inUseAvailableQty = 0,
    inUseAvailableQtyFormat = nothing,
  } = found ?? {}
  return { outUseAvailableQty, outUseAvailableQtyFormat, inUseAvailableQty, inUseAvailableQtyFormat }
}
