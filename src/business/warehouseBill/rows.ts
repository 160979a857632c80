import type { WarehouseBillDetail, WarehousePlan } from '@/api/warehouseBills'
import {
  isMovedPlan,
  measuredQty,
  movedLine,
  openedPlan,
  type MovedLine,
  type MovedPlan,
  type MovedRow,
} from '@/domain/bill/movedLine'
import { num, type Quantities } from '@/domain/bill/units'
import type { WarehouseKind } from './kinds'

type Rows = Pick<WarehouseBillDetail, 'detail'>

const rowsOf = ({ detail }: Rows, planRow: (plan: WarehousePlan) => MovedPlan): MovedRow[] =>
  (detail ?? []).map((row) =>
    isMovedPlan(row as MovedRow) ? planRow(row as WarehousePlan) : (row as MovedLine),
  )

/** The rows of a bill that waits, as the keeper begins with them: all of it moves. */
export const waitingRows = (bill: Rows) =>
  rowsOf(bill, (plan) =>
    openedPlan(
      plan,
      num(plan.groupCount),
      (plan.detail ?? []).map((goods) => movedLine(goods)),
    ),
  )

/** What was moved with an old bill. */
export const movedRows = (bill: Rows, { type }: WarehouseKind) =>
  rowsOf(bill, (plan) =>
    openedPlan(plan, num(type === 'CK' ? plan.outGroupCount : plan.inGroupCount), plan.detail ?? []),
  )

/** The same with as much as the bill says, whatever the server proposes. */
export const rowsOnBill = (bill: Rows) =>
  waitingRows(bill).map((row) => (isMovedPlan(row) ? row : { ...row, ...measuredQty(row, 'source') }))

const sentRow = ({ notEnough: _, ...row }: MovedLine, moved: Quantities) => ({
  ...row,
  outWarehouseSalNumber: num(moved.salUnitQty),
  outWarehouseMidNumber: num(moved.midUnitQty),
  outWarehouseInvNumber: num(moved.invUnitQty),
})

/** What has moved, as the server reads it: promotions are there as their goods. `isAsOnBill`: whatever was typed. */
export const sentRows = (rows: readonly MovedRow[], isAsOnBill: boolean): object[] =>
  rows.flatMap((row): object[] => {
    if (!isMovedPlan(row)) return [sentRow(row, isAsOnBill ? measuredQty(row, 'source') : row)]
    const { planID, planDesc, qty, groupCount } = row
    return row.detail.map((goods, at) => ({
      ...sentRow(goods, isAsOnBill ? row.whole[at]! : goods),
      ...{ planID, planDesc, groupCount: isAsOnBill ? num(groupCount) : qty },
    }))
  })
