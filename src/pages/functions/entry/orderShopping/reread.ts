import { listProductionDates, rereadGoods, rereadPlans, type LineContext } from '@/api/saleEntry'
import { linesOf, PARTS, type Part } from '@/domain/bill/compositeCart'
import { pricedLine, settledLine, type BillLine, type Goods } from '@/domain/bill/line'
import { UNITS } from '@/domain/bill/units'
import { readPower } from '@/store/session'
import type { CompositeBill } from '@/business/compositeBill/cart'

const PRICES = UNITS.map(({ price }) => price)
const REFERENCE_PRICES = UNITS.flatMap(({ definePrice, lastPrice }) => [definePrice, lastPrice])

const pickFields = <K extends string>(record: object, fields: readonly K[]) =>
  Object.fromEntries(fields.map((field) => [field, (record as Record<string, unknown>)[field]]))

/**
 * Brings the lines of a part up to date for their customer and warehouse: stock and price grades, on request also
 * the prices. A line whose goods the server no longer gives is dropped.
 */
export async function rereadLines(lines: readonly BillLine[], context: LineContext, withPrices: boolean) {
  const goodsLines = lines.filter((line) => !line.planID)
  const planLines = lines.filter((line) => line.planID)
  const ids = [...new Set(goodsLines.map((line) => line.itemID))]
  const found = new Map<string, Goods>()
  if (ids.length) for (const goods of await rereadGoods(ids, context)) found.set(goods.itemID, goods)
  const plans = planLines.length
    ? await rereadPlans([...new Set(planLines.map((line) => line.planID!))], context)
    : []

  const renewed = goodsLines.flatMap((line) => {
    const goods = found.get(line.itemID)
    if (!goods) return []
    const { availableQty, availableQtyFormat, priceMap } = goods
    // What is given away stays free.
    const isFree = String(line.priceRatio) === '0'
    const renewedLine = settledLine({
      ...line,
      availableQty,
      availableQtyFormat,
      priceMap,
      ...(withPrices && pickFields(goods, REFERENCE_PRICES)),
      ...(withPrices && !isFree && pickFields(goods, PRICES)),
    })
    return pricedLine(renewedLine, readPower().diffReferencePrice)
  })
  return [...renewed, ...planLines.filter((line) => plans.some((plan) => plan.planID === line.planID))]
}

/** A copied bill has the prices of the old one and the stock of today. */
export async function refreshCopy({ cart, setLines }: CompositeBill) {
  for (const part of PARTS) {
    const lines = linesOf(cart.value, part)
    if (!lines.length) continue
    const { customerID = '', [`${part.slot}WarehouseID` as const]: warehouseID = '' } = cart.value
    setLines(part, await rereadLines(lines, { customerID, warehouseID, billType: part.billType }, false))
  }
}

const AT_A_TIME = 4

/** Runs one task after another, a few side by side. */
async function inTurns<T>(items: readonly T[], task: (item: T) => Promise<void>) {
  const left = [...items]
  const worker = async () => {
    for (let item = left.shift(); item !== undefined; item = left.shift()) await task(item)
  }
  await Promise.all(Array.from({ length: AT_A_TIME }, worker))
}

/**
 * Reads the stock of a part's goods in its new warehouse, each goods once. Answers true when all of it came;
 * lines whose stock didn't come keep the former figures.
 */
export async function refreshStock({ cart, setLines }: CompositeBill, part: Part): Promise<boolean> {
  const warehouseID = cart.value[`${part.slot}WarehouseID`]
  const isCurrent = () => cart.value[`${part.slot}WarehouseID`] === warehouseID
  if (!warehouseID) return false

  const lines = () => cart.value[part.list] ?? []
  const stocks = new Map<string, Awaited<ReturnType<typeof listProductionDates>>>()
  const ids = [...new Set(lines().flatMap((line) => (line.planID ? [] : line.itemID)))]
  await inTurns(ids, async (id) => {
    const stock = await listProductionDates(id, warehouseID).catch(() => undefined)
    if (stock) stocks.set(id, stock)
  })
  if (!isCurrent()) return false

  setLines(
    part,
    lines().map((line) => {
      const stock = stocks.get(line.itemID)
      if (!stock) return line
      const dated = stock.dateResponseList?.find((each) => each.productionDate === line.productionDate)
      return {
        ...line,
        availableQty: dated?.availableQty ?? stock.availableQtySum,
        availableQtyFormat: dated?.availableQtyFormat ?? stock.availableQtySumFormat,
      }
    }),
  )
  return stocks.size === ids.length
}
