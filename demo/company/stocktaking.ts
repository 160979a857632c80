import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { billsMatching } from './billsMatching.ts'
import { SALES_ORDERS } from './billKinds.ts'
import { smallestUnits, type Bill, type BillLine, type Book } from './book.ts'
import { qtyText, type Goods } from './goods.ts'
import { money, sum } from './money.ts'

/** The sheets on which somebody is counting what lies in a warehouse. */
export const openCounts = ({ book }: Pick<Company, 'book'>) =>
  billsMatching(book, { types: ['PKD'], states: ['A'] })
export const openCountIn = (company: Company, warehouseID: unknown) =>
  openCounts(company).find(({ inWarehouseID }) => inWarehouseID === String(warehouseID))
/**
 * Where they count, nothing moves meanwhile, and nobody begins another count. Drafts that no phone can bring to an end hold
 * nothing: the office deals with them when it likes.
 */
export const holdingCounts = (company: Company) =>
  company.settings.isRecordInvCheck === 'N' && company.settings.checkOptimize === 'N'
    ? []
    : openCounts(company)
export const countedHouses = (company: Company) =>
  holdingCounts(company).map(({ inWarehouseID }) => inWarehouseID!)

const told = new WeakSet<Book>()
/** What was being counted when the company opened lies there, but for a bottle here and there. */
export function recallCounts(company: Company, book: Book) {
  if (told.has(book)) return
  told.add(book)
  for (const count of billsMatching(book, { types: ['PKD'], states: ['A'] })) {
    const warehouse = company.warehouses.find(({ warehouseID }) => warehouseID === count.inWarehouseID)!
    const productionDate = dayjs(count.date).subtract(60, 'day').format('YYYY-MM-DD')
    const lines = new Map(count.lines.map((line) => [line.goods, { ...line, productionDate }]))
    count.lines = [...lines.values()]
    company.stock.move(
      count.lines.map((line, at) => {
        const { goods } = line
        return { warehouse, goods, productionDate, qty: smallestUnits(line) + (at % 5 === 1 ? 1 : 0) }
      }),
    )
  }
}

/** A quantity in the largest units that it fills. */
export function inUnits({ salUnitConversion: large, midUnitConversion: middle }: Goods, qty: number) {
  const rest = qty % large
  return {
    salUnitQty: Math.trunc(qty / large),
    midUnitQty: middle ? Math.trunc(rest / middle) : 0,
    invUnitQty: money(middle ? rest % middle : rest),
  }
}

type Stock = 'onhandQty' | 'availableQty' | 'onLoadQty'
function figures<F extends Stock>(field: F, goods: Goods, qty: number) {
  const { salUnitQty, midUnitQty, invUnitQty } = inUnits(goods, qty)
  return {
    [field]: qty,
    [`${field}Format`]: qtyText(goods, qty),
    [`${field}4Sal`]: salUnitQty,
    [`${field}4Mid`]: midUnitQty,
    [`${field}4Inv`]: invUnitQty,
  } as Record<F, number> & Record<`${F}Format`, string>
}

/** What customers have ordered lately and not got yet holds goods in the warehouse that they will come from. */
export const ordersHolding = (
  { book, today }: Company,
  houses: readonly string[],
  goods?: readonly string[],
) =>
  billsMatching(book, {
    from: dayjs(today).subtract(7, 'day').format('YYYY-MM-DD'),
    types: [...SALES_ORDERS, 'FX', 'DH'],
    states: ['A', 'B'],
    out: houses,
    goods,
  })
/** How much an order holds; what the customer gives back doesn't come from there. */
export const heldLines = ({ lines }: Bill) => lines.filter(({ part }) => part !== 'XT')

export function reservedIn(company: Company, ...houses: string[]) {
  const reserved = new Map<Goods, number>()
  for (const line of ordersHolding(company, houses).flatMap(heldLines))
    reserved.set(line.goods, money((reserved.get(line.goods) ?? 0) + smallestUnits(line)))
  return reserved
}

/** The goods of a warehouse by production date; what is reserved leaves the oldest first. */
export function datedStock(
  company: Company,
  warehouseID: string,
  reserved = reservedIn(company, warehouseID),
) {
  return (goods: Goods) => {
    let left = reserved.get(goods) ?? 0
    const lots = company.stock.lotsOf(warehouseID, goods)
    return (lots.length ? lots : [{ productionDate: '', qty: 0 }]).map(({ productionDate, qty }) => {
      const onLoad = Math.min(Math.max(qty, 0), left)
      left -= onLoad
      return {
        productionDate,
        ...figures('onhandQty', goods, qty),
        onhandQtyQtyFormat: qtyText(goods, qty),
        ...figures('availableQty', goods, money(qty - onLoad)),
        ...figures('onLoadQty', goods, onLoad),
      }
    })
  }
}

/** The lots that a line is about: that of its date. One that names none means all, unless some have no date. */
function lotsMeant({ stock }: Company, warehouseID: string, { goods, productionDate = '' }: BillLine) {
  const lots = stock.lotsOf(warehouseID, goods)
  const own = lots.filter((lot) => lot.productionDate === productionDate)
  return own.length || productionDate ? own : lots
}
/** What the books hold of a line. */
export const bookedQty = (company: Company, warehouseID: string, line: BillLine) =>
  sum(lotsMeant(company, warehouseID, line), ({ qty }) => qty)

export type Result = 'A' | 'B' | 'C'
/** How much of a line was found, and how much more or less that is than the books say. */
export function resultOf(company: Company, { inWarehouseID }: Bill, line: BillLine) {
  const counted = smallestUnits(line)
  const booked = line.bookQty ?? bookedQty(company, inWarehouseID!, line)
  const difference = money(counted - booked)
  const result: Result = difference > 0 ? 'B' : difference < 0 ? 'A' : 'C'
  return { counted, booked, difference, result }
}

/** The lines of a count with what the books say, as the server names it. */
export function countedLines(company: Company, bill: Bill) {
  const reserved = reservedIn(company, bill.inWarehouseID!)
  return (line: BillLine) => {
    const { goods } = line
    const { counted, booked, difference, result } = resultOf(company, bill, line)
    const onLoad = Math.min(Math.max(booked, 0), reserved.get(goods) ?? 0)
    const { salUnitQty, midUnitQty, invUnitQty } = inUnits(goods, difference)
    return {
      newItemSpec: goods.itemSpec,
      ...figures('onhandQty', goods, booked),
      ...figures('onLoadQty', goods, onLoad),
      availableQtyShow: money(booked - onLoad),
      availableQtyFormatShow: qtyText(goods, money(booked - onLoad)),
      onhandQtyStr: qtyText(goods, booked),
      realQty: counted,
      realQtyFormat: qtyText(goods, counted),
      realQtyStr: qtyText(goods, counted),
      adjustQty: difference,
      adjustQtyStr: qtyText(goods, difference),
      ...{ adjustQty4Sal: salUnitQty, adjustQty4Mid: midUnitQty, adjustQty4Inv: invUnitQty },
      profitAndlossStatus: result,
      checkedStatus: 'Y',
    }
  }
}

export function resultCounts(company: Company, bill: Bill) {
  const results = bill.lines.map((line) => resultOf(company, bill, line).result)
  const count = (wanted: Result) => results.filter((result) => result === wanted).length
  return { plusCount: count('B'), reduceCount: count('A'), equalsCount: count('C') }
}

const UNITS = ['salUnitQty', 'midUnitQty', 'invUnitQty'] as const

/** What was found is worth so much more than what the books say or, below 0, less. */
export const adjustedAmt = (company: Company, bill: Bill) =>
  sum(bill.lines, (line) => resultOf(company, bill, line).difference * line.goods.invUnitPrice)

/** The lines that a client sends: nothing may have been found of a goods. */
export function countLinesIn(company: Company, itemList: unknown): BillLine[] {
  const rows: Record<string, unknown>[] = itemList ? JSON.parse(String(itemList)) : []
  if (!rows.length) throw new Refusal('请添加商品')
  const keys = new Set<string>()
  return rows.map((row, at) => {
    const goods = company.goodsWith(row.itemID)
    const productionDate = String(row.productionDate ?? '')
    const [salUnitQty, midUnitQty, invUnitQty] = UNITS.map((field) => Number(row[field] ?? 0))
    const place = `第${at + 1}行“${goods.itemName}”`
    if (![salUnitQty, midUnitQty, invUnitQty].every((qty) => Number.isFinite(qty)))
      throw new Refusal(`${place}的数量不正确`)
    if (keys.has(goods.itemID + productionDate)) throw new Refusal(`${place}重复盘点`)
    keys.add(goods.itemID + productionDate)
    const line: BillLine = {
      goods,
      isLargess: 'Z',
      salUnitQty: salUnitQty!,
      midUnitQty: midUnitQty!,
      invUnitQty: invUnitQty!,
      totalAmt: 0,
      productionDate,
      remark: String(row.remark ?? ''),
    }
    // The difference that was found holds, also when goods have come or gone since.
    const difference = parseFloat(String(row.adjustQty))
    return Number.isNaN(difference) ? line : { ...line, bookQty: money(smallestUnits(line) - difference) }
  })
}

/** What becomes of goods that nobody has counted: "B" none of them is there, "C" nothing is said, else all are. */
export function uncountedLines(
  company: Company,
  warehouseID: string,
  lines: readonly BillLine[],
): BillLine[] {
  const { unCheckItem } = company.settings
  if (unCheckItem === 'C') return []
  const counted = new Set(lines.flatMap((line) => lotsMeant(company, warehouseID, line)))
  return company.goods.flatMap((goods) =>
    company.stock.lotsOf(warehouseID, goods).flatMap((lot) => {
      if (counted.has(lot)) return []
      const found = inUnits(goods, unCheckItem === 'B' ? 0 : lot.qty)
      return { goods, isLargess: 'Z', ...found, totalAmt: 0, productionDate: lot.productionDate, remark: '' }
    }),
  )
}
