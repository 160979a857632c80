import { rereadGoods, rereadPlans, type LineContext } from '@/api/saleEntry'
import { linesOf, PARTS, type Part } from '@/domain/bill/compositeCart'
import { pricedLine, settledLine, type BillLine, type Goods } from '@/domain/bill/line'
import { UNITS } from '@/domain/bill/units'
import { readPower } from '@/store/session'
import type { CompositeBill } from '@/business/compositeBill/cart'
import { readStock } from '@/use/lineStock'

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

/**
 * Reads the stock of a part's goods in its new warehouse. Answers true when all of it came; lines whose stock
 * didn't come keep the former figures.
 */
export async function refreshStock({ cart, setLines }: CompositeBill, part: Part): Promise<boolean> {
  const warehouseID = cart.value[`${part.slot}WarehouseID`]
  if (!warehouseID) return false
  const stock = await readStock(linesOf(cart.value, part), warehouseID)
  if (cart.value[`${part.slot}WarehouseID`] !== warehouseID) return false
  setLines(part, linesOf(cart.value, part).map(stock.renew))
  return stock.isComplete
}
