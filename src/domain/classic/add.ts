import { num, type Figure, type Quantities } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { isCauseNeeded, type ClassicKind, type ClassicRights } from './kind'
import {
  countedQty,
  fieldsOf,
  GIVEN,
  noQuantities,
  qtySum,
  settledLine,
  valuedLine,
  withDate,
  type ClassicLine,
} from './line'

/** A goods that is being added to a bill, and how much of it is given besides. */
export interface Entry {
  /** As the server gave it. */
  goods: ClassicLine
  /** With what was entered. */
  line: ClassicLine
  gifts: Record<string, Figure>
  /** Of goods that are entered by flavour: how much of each. The line itself then has prices only. */
  flavours?: Record<string, Quantities>
}

/** A goods as it is opened, with nothing entered yet. */
export function entryOf(goods: ClassicLine, kind: ClassicKind): Entry {
  const { productionDate, itemProductDateList } = goods
  // What lies of the day that it names, where such days can be chosen.
  const stock =
    kind.hasStockDate && itemProductDateList?.find((each) => each.productionDate === productionDate)
  const line = kind.isPrize ? { ...goods, isLargess: 'D', isLargessFormat: '兑奖' } : goods
  return { goods, line: settledLine(stock ? withDate(line, stock) : line), gifts: {} }
}

/** What is given is a line of its own: of the same day, flavour and order meeting, without a price. */
function giftLine({ goods, line, gifts }: Entry): ClassicLine {
  const { productionDate, availableQty, availableQtyFormat, flavorID, flavorDesc } = line
  const { salOrderMeetID, salOrderMeetName } = line
  const same = {
    ...{ productionDate, availableQty, availableQtyFormat, flavorID, flavorDesc },
    ...(salOrderMeetID && { salOrderMeetID, salOrderMeetName }),
  }
  return { ...goods, ...same, ...noQuantities(goods), ...gifts, ...GIVEN }
}

/** Each flavour is a line of its own too. */
const flavourLines = ({ line, flavours = {} }: Entry): ClassicLine[] =>
  (line.flavorList ?? []).map(({ value: flavorID, text: flavorDesc }) => ({
    ...line,
    ...noQuantities(line),
    ...flavours[flavorID],
    flavorID,
    flavorDesc,
  }))

/**
 * The lines that an entry adds to the cart. None is ever merged with one that is there. Of a flavour the whole amount is
 * rounded, not that of each unit.
 */
export const linesOf = (entry: Entry, { hasPrices, mayBeNothing }: ClassicKind): ClassicLine[] =>
  (entry.flavours ? flavourLines(entry) : [entry.line, giftLine(entry)])
    .filter((line) => qtySum(line) > 0 || (mayBeNothing && line === entry.line))
    .map(hasPrices && !entry.flavours ? settledLine : valuedLine)

/** What stands against adding a goods, in words. */
export function entryProblem(
  entry: Entry,
  kind: ClassicKind,
  rights: ClassicRights,
  { mayExceedStock = false } = {},
): string | undefined {
  const { line } = entry
  const lines = linesOf(entry, kind)
  const isSold = lines.some(({ isLargess }) => isLargess === 'Z')
  const hasFreeUnit = fieldsOf(line).some(({ name, price }) => line[name] && !num(line[price]))
  const isPriceChecked = kind.isPriceNeeded && rights.isAllowPriceIsZero === 'N'
  if (isPriceChecked && isSold && hasFreeUnit) return '销售价格不允许为0'
  if (kind.isOwed && !line.salOrderMeetID) return '请选择订货会'
  const missing = [
    isCauseNeeded(kind, rights) && !line.causeDesc && `请选择${kind.cause}`,
    !lines.length && '请填写商品数量',
  ]
  const first = (kind.isCauseLast ? missing.reverse() : missing).find(Boolean)
  if (first) return first

  if (kind.isPrize && countedQty(line) > num(line.prizeQty)) return '可用兑奖数量不足'
  const asked = toFixedRe(lines.reduce((sum, each) => sum + countedQty(each), 0))
  const isChecked = kind.isStockChecked && (line.isDelivery || !mayExceedStock)
  return isChecked && asked > num(line.availableQty) ? '库存不足' : undefined
}
