/*
 * Turns a goods of the list into the first state of a bill line: it asks the server for the
 * details and, where wanted, the usual remark, fills in the prices, and lets the business reprice
 * before the line is settled.
 */
import { fetchEntryGoods, fetchUsualRemark, type BillHead, type ListedGoods } from '@/api/classicGoods'
import { UNITS } from '@/domain/bill/units'
import { settledLine, type ClassicLine } from '@/domain/classic/line'
import type { GoodsSource } from './goodsList'

/** A goods of the list as its line in a bill begins; undefined after a failure, which the user has been told. */
export async function beginLine(
  { itemID, salOrderMeetID, isLargess, cashBillId }: ListedGoods,
  { customerID, outWarehouseID, warehouseID = outWarehouseID, inWarehouseID, billType }: BillHead,
  { detail, hasUsualRemark, isDelivery = false, priced = (goods) => goods }: GoodsSource,
  options?: { showLoading: boolean },
): Promise<ClassicLine | undefined> {
  const query = {
    ...{ itemID, customerID, warehouseID, inWarehouseID, billType },
    ...(salOrderMeetID && { salOrderMeetID, isLargess }),
    ...(cashBillId && { cashBillId }),
    ...detail,
  }
  // Each request catches its own failure, so a lost remark becomes empty text and doesn't cost the
  // line; only lost goods end it.
  const [line, remark] = await Promise.all([
    fetchEntryGoods(query, options).catch(() => {}),
    hasUsualRemark && fetchUsualRemark().catch(() => ''),
  ])
  if (!line) return
  const isFree = line.isLargess === 'F'
  // A gift, or a unit without a price, gets '0'; spread after the line, these replace the server's
  // prices.
  const prices = Object.fromEntries(UNITS.map(({ price }) => [price, (!isFree && line[price]) || '0']))
  const noted = hasUsualRemark && { remark: remark || '' }
  return settledLine(priced({ ...line, ...prices, ...noted, billType, isDelivery }))
}
