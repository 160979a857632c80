import { listProductionDates } from '@/api/saleEntry'
import type { BillLine } from '@/domain/bill/line'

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
 * Reads what lies of the lines' goods in a warehouse, each goods once. `renew` gives a line its new figures; one
 * whose stock didn't come, or that is a promotion, stays as it is.
 */
export async function readStock(lines: readonly BillLine[], warehouseID: string) {
  const stocks = new Map<string, Awaited<ReturnType<typeof listProductionDates>>>()
  const ids = [...new Set(lines.flatMap((line) => (line.planID ? [] : line.itemID)))]
  await inTurns(ids, async (id) => {
    const stock = await listProductionDates(id, warehouseID).catch(() => undefined)
    if (stock) stocks.set(id, stock)
  })
  return {
    isComplete: stocks.size === ids.length,
    renew(line: BillLine): BillLine {
      const stock = stocks.get(line.itemID)
      if (!stock) return line
      const dated = stock.dateResponseList?.find((each) => each.productionDate === line.productionDate)
      return {
        ...line,
        availableQty: dated?.availableQty ?? stock.availableQtySum,
        availableQtyFormat: dated?.availableQtyFormat ?? stock.availableQtySumFormat,
      }
    },
  }
}
