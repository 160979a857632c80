import { rereadTransferGoods, type WarehousePair } from '@/api/transfers'
import { restocked, undatedLines, type TransferLine } from '@/business/transfer/line'

/** Lines that came with production dates, for who doesn't tell them apart. */
export async function withoutDates(
  lines: readonly TransferLine[],
  { outWarehouseID, inWarehouseID }: WarehousePair,
) {
  const undated = undatedLines(lines)
  const invMoveItemIDList = undated.map(({ itemID }) => itemID)
  const query = { invMoveItemIDList, outWarehouseID, inWarehouseID, filterInvItem: '' }
  return restocked(undated, await rereadTransferGoods(query))
}
