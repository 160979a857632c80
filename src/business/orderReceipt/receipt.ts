import type { DeliveredOrder, Delivery } from '@/api/orderReceipts'
import type { BillId } from '@/api/bills'
import type { OrderedPlan } from '@/api/visitOrders'
import type { BillLine } from '@/domain/bill/line'
import {
  isMovedPlan,
  measuredQty,
  movedLine,
  openedPlan,
  type MovedLine,
  type MovedPlan,
  type MovedRow,
} from '@/domain/bill/movedLine'
import { num } from '@/domain/bill/units'
import {
  depositsOf,
  dividedMaterials,
  isCharged,
  recounted,
  withMaterialsOf,
  withoutRecyclings,
  type MaterialParties,
} from '@/domain/lineMaterials'
import { sumOf } from '@/domain/settlement/amounts'
import { toFixedRe } from '@/domain/rounding'

/** Everything that has left the warehouse is signed for, until the user says otherwise. */
const allLeft = (line: MovedLine) => movedLine(line, measuredQty(line, 'left'))

const noMaterials = { materialDetail: [], materialPlacementContent: '' }

const receivedPlan = (plan: OrderedPlan): MovedPlan => ({
  ...openedPlan(
    plan,
    num(plan.outGroupCount),
    (plan.detail ?? []).map((goods) => ({ ...allLeft(goods), ...noMaterials })),
  ),
  billPromotionType: 'XS',
  billPromotionTypeStr: '销售',
})

/**
 * What the customer gives back has never left the warehouse: it is on the bill. Only what he buys brings display
 * materials.
 */
function receivedLine(line: MovedLine, managesMaterials: boolean): MovedLine {
  const received = line.billPromotionType === 'XT' ? movedLine(line) : allLeft(line)
  const isSold = line.billPromotionType === 'XS'
  return managesMaterials && isSold ? withMaterialsOf(received, line) : { ...received, ...noMaterials }
}

const isPlan = (row: BillLine | OrderedPlan): row is OrderedPlan => !!row.planID && !(row as BillLine).itemID

/** The rows of a delivered order as the customer begins to sign for them. */
export const receivedRows = (
  { itemDetail }: Pick<DeliveredOrder, 'itemDetail'>,
  managesMaterials = false,
): MovedRow[] =>
  (itemDetail ?? [])
    .flatMap((group) => group.itemDetail ?? [])
    .map((row) => (isPlan(row) ? receivedPlan(row) : receivedLine(row, managesMaterials)))

/** A changed row with what its goods bring now. After a new price, materials that were set by hand stay. */
export const withItsMaterials = (row: MovedRow, former: MovedRow): MovedRow =>
  isMovedPlan(row) || isMovedPlan(former) ? row : recounted(row, former, 'bill')

/** Promotions, and all goods of an order; both may have materials. */
const withGoods = (rows: readonly MovedRow[]) =>
  rows.flatMap((row) => (isMovedPlan(row) ? [row, ...row.detail] : [row]))

/** Whether a refusal would throw out what goes to the customer with his goods, or what he gives back. */
export const hasMaterials = (rows: readonly MovedRow[]) =>
  withGoods(rows).some(
    (row) => row.recoveryInfoList?.length || (!isMovedPlan(row) && row.materialDetail?.some(isCharged)),
  )

interface ReceiptTotals {
  /** Without its sign. */
  totalAmt: number
  /** Goods, deposits for materials and both; below 0 the customer gets money. */
  totalAmtAll?: number
  materialAmtAll?: number
  totalAmtAllSum?: number
}

/** What a receipt comes to. Orders of other kinds than "FX" neither sell nor take back: they have one sum. */
export function receiptTotals(rows: readonly MovedRow[], billType: string): ReceiptTotals {
  const goods = rows.filter((row): row is MovedLine => !isMovedPlan(row))
  const sumOfKind = (kind: string) =>
    sumOf(
      goods.filter(({ billPromotionType }) => billPromotionType === kind),
      ({ totalAmt }) => totalAmt,
    )
  if (billType !== 'FX') {
    const others = goods.filter(({ billPromotionType = '' }) => !['XS', 'XT'].includes(billPromotionType))
    return { totalAmt: Math.abs(sumOf(others, ({ totalAmt }) => totalAmt)) }
  }
  const plans = sumOf(rows.filter(isMovedPlan), ({ totalAmt, qty }) => totalAmt * qty)
  const totalAmtAll = toFixedRe(sumOfKind('XS') + plans - sumOfKind('XT'))
  const { placed, refunded } = depositsOf(withGoods(rows))
  const materialAmtAll = toFixedRe(placed - refunded)
  return {
    totalAmtAll,
    totalAmtAllSum: toFixedRe(totalAmtAll + materialAmtAll),
    materialAmtAll,
    totalAmt: Math.abs(totalAmtAll),
  }
}

/** A row with what was signed for, under the names that the server reads. */
const signedRow = ({ notEnough: _, ...row }: MovedLine, at: number) => ({
  ...row,
  lineNum: at + 1,
  consignSalUnitQty: num(row.salUnitQty),
  consignMidUnitQty: num(row.midUnitQty),
  consignInvUnitQty: num(row.invUnitQty),
  salSignPrice: num(row.salUnitPrice),
  midSignPrice: num(row.midUnitPrice),
  invSignPrice: num(row.invUnitPrice),
  signTotalAmt: num(row.totalAmt),
})

const refused = {
  consignSalUnitQty: 0,
  consignMidUnitQty: 0,
  consignInvUnitQty: 0,
  signTotalAmt: 0,
  totalAmt: 0,
  amt: 0,
  ...noMaterials,
}

export interface Signing {
  id: BillId
  order: DeliveredOrder
  rows: readonly MovedRow[]
  /** The customer takes nothing of it. */
  isRejection: boolean
  /** Who brings it, where the order didn't say. */
  delivery?: Delivery
}

const headOf = ({ id: { billNo, billType }, order, isRejection, delivery }: Signing) => ({
  billNo,
  billType,
  customerID: order.customerID,
  deliverUserID: order.deliverUserID,
  deliverUserName: order.deliverUserName,
  vehicleID: order.vehicleID,
  vehicleName: order.vehicleName,
  id: order.id,
  discountAmt: num(order.discountAmt),
  isRejection,
  ...delivery,
})

/** An order that costs nothing at the door is signed for as it stands; a refusal is marked only. */
export const directReceipt = (signing: Signing, remark: string) => ({
  ...headOf(signing),
  ...receiptTotals(signing.rows, signing.id.billType),
  itemList: signing.rows.map((row, at) => signedRow(row as MovedLine, at)),
  remark,
})

/**
 * What was left off a sale is not kept back from a customer who now gives back more than he takes: then nothing is
 * left off until the user says so.
 */
function discountOf({ id, order, rows }: Signing) {
  const isPaidOut = (each: readonly MovedRow[]) => num(receiptTotals(each, id.billType).totalAmtAll) < 0
  return isPaidOut(rows) === isPaidOut(receivedRows(order)) ? num(order.discountAmt) : 0
}

/**
 * What the settlement takes over: promotions are there as their goods, and of a refused order nothing is signed for.
 * Display materials come from the order's warehouse; what the customer gives back goes into the vehicle.
 */
export function receiptToSettle(
  signing: Signing,
  writer: Omit<MaterialParties, 'customerID' | 'customerName'>,
) {
  const { id, order, rows, isRejection } = signing
  const lines = rows.flatMap((row): MovedLine[] => {
    if (!isMovedPlan(row)) return [row]
    const { planID, planDesc, qty: groupCount } = row
    return row.detail.map((goods) => ({ ...goods, planID, planDesc, groupCount }))
  })
  // Only orders of visits are paid for at the door: what others bring was paid for before, or promised.
  const nothing: ReceiptTotals = {
    totalAmt: 0,
    ...(isRejection && { totalAmtAll: 0, totalAmtAllSum: 0, materialAmtAll: 0 }),
  }
  const isDue = id.billType === 'FX' && !isRejection
  const head = headOf(signing)
  const { customerID, customerName, warehouseID, warehouseName } = order
  const signed = dividedMaterials(
    lines.map(signedRow),
    rows.filter(isMovedPlan),
    { customerID, customerName, ...writer },
    {
      from: { warehouseID, warehouseName },
      into: { warehouseID: head.vehicleID, warehouseName: head.vehicleName },
    },
  )
  return {
    ...head,
    discountAmt: discountOf(signing),
    ...(isDue ? receiptTotals(rows, id.billType) : nothing),
    materialPutList: isRejection ? [] : signed.materialPutList,
    materialRecoveryList: isRejection ? [] : signed.materialRecoveryList,
    ...(order.remark && { remark: order.remark }),
    ...(order.annexDetail?.length && { accessoryList: order.annexDetail }),
    itemList: isRejection
      ? signed.lines.map((line) => withoutRecyclings({ ...line, ...refused }))
      : signed.lines,
  }
}

export type Receipt = ReturnType<typeof receiptToSettle>
