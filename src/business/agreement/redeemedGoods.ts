import type { RedeemableGoods, RunningAgreement } from '@/api/agreements'
import { fetchEntryGoods } from '@/api/classicGoods'
import { num, UNITS } from '@/domain/bill/units'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { settledLine, withCounted, type ClassicLine } from '@/domain/classic/line'
import { ofOnePeriod } from './terms'

const [CHOSEN, FIXED] = CLASSIC_KINDS.redeemedGoods

/** The agreement itself says which goods a period is paid with. */
export const hasFixedGoods = ({ assignWay }: Pick<RunningAgreement, 'assignWay'>) => num(assignWay) === 1
export const redeemedKind = (agreement: Pick<RunningAgreement, 'assignWay'>) =>
  (hasFixedGoods(agreement) ? FIXED : CHOSEN)!

/** Fixed goods as a period is paid with them, unless the user changes it. */
export const fixedLine = (goods: RedeemableGoods): ClassicLine => ({
  ...withCounted(settledLine(ofOnePeriod(goods) as ClassicLine)),
  amt: num(goods.totalAmt),
})

/** A line as it is sent, after it was entered. */
export const enteredLine = (line: ClassicLine): ClassicLine => ({ ...withCounted(line), totalAmt: line.amt })

/** A goods as it lies in the warehouse, with what the agreement or an earlier line says of it. */
export async function redeemableLine(
  { itemID, unitState, productionDate, ...line }: ClassicLine,
  { customerID, assignWay }: Pick<RunningAgreement, 'customerID' | 'assignWay'>,
  warehouseID: string,
): Promise<ClassicLine> {
  const goods = await fetchEntryGoods({ customerID, itemID, warehouseID })
  const figures = UNITS.flatMap(({ qty, price }) => [
    [qty, num(line[qty])],
    [price, (line[price] ?? goods[price]) || '0'],
  ])
  const { flavorID = '', flavorDesc = '', remark = '' } = line
  return {
    ...goods,
    ...Object.fromEntries(figures),
    ...{ flavorID, flavorDesc, remark, assignWay },
    // Fixed goods are counted in all their units.
    ...(!hasFixedGoods({ assignWay }) && { unitState }),
    productionDate: productionDate || goods.productionDate,
  }
}
