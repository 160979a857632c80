import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import { flatSales } from '@/domain/bill/parts'
import type { Recycling } from '@/domain/lineMaterials'
import { compositeMaterials } from './materials'

interface Context {
  /** "2024-05-17" */
  today: string
  user: { id?: string; userName?: string }
}

/** Members of a promotion come with the quantities of all its sets. */
function printedLine(line: BillLine): BillLine {
  if (!line.planID) return line
  const { planID: _, planDesc: __, ...goods } = line
  return { ...goods, sal: goods.salUnitQty, mid: goods.midUnitQty, inv: goods.invUnitQty }
}

/** What came back with a line is printed like a line; a record of several materials has its money in the total. */
const printedRecycling = (record: Recycling): Recycling =>
  record.queryType === 'B'
    ? {
        ...record,
        totalAmt: (record.convertContentMoney as number | undefined) ?? record.totalAmt,
        invUnitQty: record.recoveryNum,
        invUnitName: record.unitName,
      }
    : record

/** What the server makes a receipt of: the bill as it lies in the cart, its display materials apart. */
export function printBody({ unanswered: _, ...cart }: CompositeCart, { today, user }: Context) {
  const lines = flatSales(cart.saleItemList ?? []).map(printedLine)
  const { materialRecoveryList, ...materials } = compositeMaterials(cart, lines, today, user)
  return {
    ...cart,
    billType: 'ZHD',
    ...materials,
    materialRecoveryList: materialRecoveryList.map(printedRecycling),
  }
}
