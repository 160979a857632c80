import { num, UNITS, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { isSameId } from '@/domain/values'
import { isCauseNeeded, type ClassicKind, type ClassicRights } from './kind'
import { fieldsOf, qtySum, type ClassicLine } from './line'

/** Goods that are sold together: one entry of the cart, with a price for each set. */
export interface PromotionSet {
  planID: string
  planDesc: string
  totalNum?: Figure
  /** Of an order that is being delivered: how many sets the customer gets, and whether they were ordered. */
  consignTotalNum?: Figure
  isDelivery?: boolean
  isOldBill?: boolean
  totalAmt?: Figure
  amt?: Figure
  itemList: ClassicLine[]
  keyValue?: string
  lineNum?: number
  [field: string]: unknown
}

export type CartEntry = ClassicLine | PromotionSet

/** Copied order-meeting bills hold the goods of a plan one by one. */
export const isSet = (entry: CartEntry): entry is PromotionSet => !!entry.planID && !entry.itemID

/** How many sets there are, or are handed over. */
export const setCount = ({ isDelivery, consignTotalNum, totalNum }: PromotionSet) =>
  num(isDelivery ? consignTotalNum : totalNum)

/** Whether there is anything of it. */
export const isNothing = (entry: CartEntry) => !(isSet(entry) ? setCount(entry) : qtySum(entry))

/** What a row of a goods list says about which goods it offers. */
export interface GoodsRow {
  itemID?: string
  planID?: string
  salOrderMeetID?: string
  isLargess?: string
  cashBillId?: string
}

/** The fields by which a row knows its entry in the cart: a plan, owed goods, goods of an agreement, any goods. */
const identity = ({ planID, salOrderMeetID, cashBillId }: GoodsRow): readonly (keyof GoodsRow)[] => {
  if (planID) return ['planID']
  if (salOrderMeetID) return ['itemID', 'salOrderMeetID', 'isLargess']
  return cashBillId ? ['itemID', 'cashBillId'] : ['itemID']
}

/** Whether the entry is of what the row offers. */
export const holds = (entry: CartEntry, row: GoodsRow) =>
  identity(row).every((field) => String(entry[field] ?? '') === String(row[field] ?? ''))

/** The lines with one in the place of that of the same goods, or after all others. */
export const withOneLine = <E extends CartEntry>(lines: readonly E[], line: E): E[] =>
  lines.some(({ itemID }) => isSameId(itemID, line.itemID))
    ? lines.map((each) => (isSameId(each.itemID, line.itemID) ? line : each))
    : [...lines, line]

/** The entries with a changed one as it is now, wherever it stands. One that was thrown out doesn't come back. */
export const withChanged = (entries: readonly CartEntry[], changed: CartEntry) =>
  entries.map((entry) => (entry.keyValue === changed.keyValue ? changed : entry))

/** What a cart comes to. */
export interface CartSums {
  /** In the order of the cart, numbered as messages name them. */
  list: CartEntry[]
  /** The goods as they are sent: sets are spread into theirs, and keys are nobody else's business. */
  saleList: ClassicLine[]
  amt: number
  /** Large, middle and smallest units. */
  qty: readonly [number, number, number]
  /** Goods of different kinds; only neighbours are compared. */
  kinds: number
}

/** Units aren't converted. */
export const quantitiesText = ({ qty: [large, middle, small] }: Pick<CartSums, 'qty'>) =>
  `${large}大${middle}中${small}小`

/** Numbers the entries and adds them up. */
export function counted(entries: readonly CartEntry[]): CartSums {
  const list: CartEntry[] = []
  const saleList: ClassicLine[] = []
  const qty = [0, 0, 0]
  let amt = 0
  let kinds = 0
  const take = (line: ClassicLine, quantities: readonly unknown[]) => {
    if (!isSameId(line.itemID, saleList.at(-1)?.itemID)) kinds++
    quantities.forEach((value, at) => (qty[at]! += num(value)))
    const taken = { ...line, lineNum: saleList.length + 1 }
    const { keyValue: _, ...goods } = taken
    saleList.push(goods)
    return taken
  }
  for (const entry of entries) {
    if (isSet(entry)) {
      // What is noted for a set goes out with its goods.
      const noted = entry.remark ? { remark: entry.remark as string } : {}
      for (const member of entry.itemList) {
        const perSet = UNITS.map((unit) => num(member[unit.perSet] ?? member[unit.qty]))
        take(
          { ...member, ...noted, productionDate: member.productionDate ?? '' },
          perSet.map((value) => value * setCount(entry)),
        )
      }
      list.push({ ...entry, lineNum: list.length + 1 })
    } else if (entry.itemID) {
      list.push(
        take(
          entry,
          fieldsOf(entry).map((field) => entry[field.qty]),
        ),
      )
    } else continue
    amt += num(entry.amt)
  }
  const [sal, mid, inv] = qty.map((value) => toFixedRe(value))
  return { list, saleList, amt: toFixedRe(amt), qty: [sal!, mid!, inv!], kinds }
}

/** What stands against sending the cart, in words. */
export function cartProblem(
  list: readonly CartEntry[],
  kind: ClassicKind,
  rights: ClassicRights,
): string | undefined {
  if (!list.length) return '无数据，请先加入购物车'
  for (const entry of list) {
    const place = `第${entry.lineNum}行`
    const goods = isSet(entry) ? `促销商品"${entry.planDesc}"` : `商品"${entry.itemName}"`
    // What was ordered may stay behind.
    const mayBeNothing = entry.isDelivery && entry.isOldBill
    if (isNothing(entry) && !mayBeNothing)
      return `${place}${goods}${entry.isDelivery ? '配送' : ''}数量不能为0`
    if (!isSet(entry) && isCauseNeeded(kind, rights) && !entry.causeDesc)
      return `${place}商品请选择${kind.cause}`
  }
  return undefined
}
