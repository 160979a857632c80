import { smallestUnits, type BillLine } from './book.ts'

export const isSameGoods = (one: BillLine, other: BillLine) =>
  one.goods === other.goods &&
  one.isLargess === other.isLargess &&
  (one.part ?? 'XS') === (other.part ?? 'XS') &&
  (one.flavorDesc ?? '') === (other.flavorDesc ?? '')

const MARKS = ['salOrderMeetID', 'cashBillId', 'causeDesc', 'productionDate', 'returnProductionDate'] as const

/** A driver may have changed the date, the price or the quantity: what he changes least says most. */
function likeness(asked: BillLine, moved: BillLine): number {
  const [wanted, got] = [smallestUnits(asked), smallestUnits(moved)]
  const priceOf = ({ prices, goods }: BillLine) => (prices ?? goods).salUnitPrice
  return [
    ...MARKS.map((mark) => (asked[mark] ?? '') === (moved[mark] ?? '')),
    got <= wanted,
    priceOf(asked) === priceOf(moved),
    got === wanted,
  ].reduce((sum, isSame) => 2 * sum + Number(isSame), 0)
}

/**
 * Finds what has moved for each line that was asked for, also where a bill has several lines of one goods: those that are
 * most alike belong together. `added` is what nobody had asked for.
 */
export function matchLines(asked: readonly BillLine[], moved: readonly BillLine[]) {
  const pairs = asked
    .flatMap((from) => moved.filter((to) => isSameGoods(from, to)).map((to) => [from, to] as const))
    .map(([from, to]) => ({ from, to, likeness: likeness(from, to) }))
    .sort((a, b) => b.likeness - a.likeness)
  const found = new Map<BillLine, BillLine>()
  const taken = new Set<BillLine>()
  for (const { from, to } of pairs)
    if (!found.has(from) && !taken.has(to)) {
      found.set(from, to)
      taken.add(to)
    }
  return { found, added: moved.filter((line) => !taken.has(line)) }
}
