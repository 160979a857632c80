import { toFixedRe } from '@/domain/rounding'
import { numbered, type BillLine } from './line'
import type { LineKind } from './lineKind'
import { isPlanLine, type PlanLine } from './plans'
import { markShortages } from './shortage'
import { num, UNITS, type Figure } from './units'

/** A list of an unfinished bill, which has a tab of its own. */
export interface BillPart {
  text: string
  /** The field that holds its lines. */
  list: string
  /** What the server calls them. */
  billType: string
}

export const linesOf = (cart: object, { list }: Pick<BillPart, 'list'>) =>
  (cart as Record<string, BillLine[] | undefined>)[list] ?? []

/** Lines in their order, marked where the stock is short. */
export const countedLines = (
  lines: readonly BillLine[],
  isStockChecked: boolean,
  { isStockShared }: Pick<LineKind, 'isStockShared'>,
): BillLine[] => numbered(markShortages(lines, (line) => isStockChecked && !line.planID, isStockShared))

export type UnitSums = Record<'sal' | 'mid' | 'inv', number>

interface PartTotal {
  amount: number
  sums: UnitSums
}

/** A promotion-set line counts its price for each set and the goods of its members. */
export function totalOf(lines: readonly BillLine[]): PartTotal {
  let amount = 0
  const sums: UnitSums = { sal: 0, mid: 0, inv: 0 }
  for (const line of lines) {
    const members = line.planID ? ((line.itemList as BillLine[] | undefined) ?? []) : [line]
    amount += num(line.totalAmt) * (line.planID ? num(line.qty as Figure) : 1)
    for (const member of members) for (const unit of UNITS) sums[unit.sum] += num(member[unit.qty])
  }
  for (const unit of UNITS) sums[unit.sum] = toFixedRe(sums[unit.sum])
  return { amount: toFixedRe(amount), sums }
}

/** What a bill of sales and returns comes to. */
export function amountsOf(sales: readonly BillLine[], returns: readonly BillLine[]) {
  const saleTotalAmt = totalOf(sales).amount
  const returnTotalAmt = totalOf(returns).amount
  const totalAmtAll = toFixedRe(saleTotalAmt - returnTotalAmt)
  return { saleTotalAmt, returnTotalAmt, totalAmtAll, totalAmt: Math.abs(totalAmtAll) }
}

/** The server's words for what the lists of a bill hold: "salSale" are the large units that are sold. */
const COUNTED: Record<string, string> = {
  saleItemList: 'Sale',
  returnItemList: 'Return',
  exchangeItemList: 'Exchange',
  orderMeetBackItemList: 'ReturnMeet',
}
export const unitCounts = (cart: object, parts: readonly Pick<BillPart, 'list'>[]): Record<string, number> =>
  Object.fromEntries(
    parts.flatMap((part) =>
      Object.entries(totalOf(linesOf(cart, part)).sums).map(([unit, count]) => [
        unit + COUNTED[part.list],
        count,
      ]),
    ),
  )

/** "2大1中3小" */
export const sumsText = ({ sal, mid, inv }: UnitSums) =>
  [sal && `${sal}大`, mid && `${mid}中`, inv && `${inv}小`].filter(Boolean).join('')

/**
 * The same for each kind of goods on a saved bill; `field` is where a line tells its kind. Promotions count as sold,
 * whatever part they stand in.
 */
export function countsOf<K extends string>(
  lines: readonly BillLine[],
  field: string,
  kinds: { sold: string } & Record<K, string>,
) {
  const isCounted = (line: BillLine, kind: string) => (line.planID ? kinds.sold : line[field]) === kind
  return Object.fromEntries(
    Object.entries<string>(kinds).map(([name, kind]) => [
      name,
      sumsText(totalOf(lines.filter((line) => isCounted(line, kind))).sums),
    ]),
  ) as Record<'sold' | K, string>
}

const isEmptyLine = (line: BillLine) =>
  line.planID
    ? line.qty !== undefined && num(line.qty as Figure) === 0
    : line.materialID
      ? num(line.invQty) === 0
      : UNITS.reduce((sum, { qty }) => sum + num(line[qty]), 0) === 0

/** What stands against the checkout, in words: no lines, or one without a quantity. Only tabs that are shown are named. */
export function linesProblem(
  cart: object,
  parts: readonly BillPart[],
  shownParts: readonly BillPart[] = parts,
): string | undefined {
  const lines = parts.flatMap((part) => linesOf(cart, part).map((line) => ({ part, line })))
  if (!lines.length) return '请添加商品'
  const found = lines.find(({ line }) => isEmptyLine(line))
  if (!found) return
  const { part, line } = found
  const place = shownParts.some(({ list }) => list === part.list) ? `${part.text}中` : ''
  const what = line.planID
    ? `促销商品"${line.planDesc}"`
    : line.materialID
      ? `物料"${line.materialName}"`
      : `商品"${line.itemName}"`
  return `${place}第${line.lineNum}行${what}数量不能为0`
}

/** The same of a bill with a single list. */
export const listProblem = (itemList: readonly BillLine[] = []) =>
  linesProblem({ itemList }, [{ text: '', billType: '', list: 'itemList' }], [])

/**
 * Sales as the server takes them: the goods of a promotion stand in its place, and all lines are counted anew.
 * `more` is what the goods take from their promotion besides.
 */
export const flatSales = (
  lines: readonly BillLine[],
  more: (line: PlanLine) => Partial<BillLine> = () => ({}),
): BillLine[] =>
  lines
    .flatMap((line) =>
      isPlanLine(line)
        ? line.itemList.map((goods) => ({
            ...goods,
            planID: line.planID,
            planDesc: line.planDesc,
            ...(line.remark && { remark: line.remark }),
            ...more(line),
          }))
        : [line],
    )
    .map((line, index) => ({ ...line, lineNum: index + 1 }))
