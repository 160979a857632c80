import { fetchCopyMenu } from '@/api/bills'
import type { OrderDetail, OrderGroup, SavedPlan } from '@/api/visitOrders'
import { hasBegunBill, placeBill } from '@/components/bill/entry/customerBill'
import type { BillLine } from '@/domain/bill/line'
import type { PlanLine } from '@/domain/bill/plans'
import { amountOf } from '@/domain/bill/prices'
import { num, UNITS } from '@/domain/bill/units'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { BACK_ORDER_ON_VISIT, BACK_PARTS, BACK_PLACE, ORDER_ON_VISIT, ORDER_PARTS, orderPlace } from './cart'

const isPlan = (line: BillLine | SavedPlan): line is SavedPlan => !!line.planID

/** A promotion as it stands in an unfinished order; its goods were saved with the quantities of all sets. */
function planLineOf({ detail, planTotalAmt, groupCount, planEndDate, ...plan }: SavedPlan) {
  const sets = num(groupCount)
  const itemList = (detail ?? []).map((goods) => {
    const perSet = UNITS.map((unit) => [unit.perSet, num(goods[unit.qty]) / (sets || 1)])
    const amt = amountOf(goods)
    return { ...goods, ...Object.fromEntries(perSet), amt, totalAmt: amt }
  })
  return {
    ...plan,
    itemList,
    qty: sets,
    totalAmt: num(planTotalAmt),
    endDate: planEndDate,
  } as unknown as PlanLine
}

/** The lines of a saved order as an unfinished one holds them. */
export const savedLines = ({ itemDetail, billPromotionType }: OrderGroup): BillLine[] =>
  (itemDetail ?? []).map((line) => ({
    ...(isPlan(line) ? planLineOf(line) : line),
    billType: billPromotionType === 'DH' ? 'DH' : 'FX',
    billPromotionType,
  }))

/** A copy sells what was redeemed, and leaves out promotions: they may have ended. */
const copied = (lines: readonly BillLine[]) =>
  lines
    .filter(({ planID }) => !planID)
    .map((line) => (line.isLargess === 'F' ? { ...line, isLargess: 'Z', isLargessFormat: '正常' } : line))

/** Fills the entry page with a saved order, and opens it there. */
async function begin(order: OrderDetail, menuID: number, isEdit: boolean) {
  const { billType, customerID, customerName, itemDetail, billNo, id, shopSalesBillNo } = order
  const groups = itemDetail ?? []
  const isBack = billType === 'DH'
  const parts = isBack ? BACK_PARTS : ORDER_PARTS
  const place = isBack ? BACK_PLACE : orderPlace(menuID)
  const question = {
    title: '提示',
    text: `${customerName ?? ''}有未提交的单据，复制后将被替换，是否继续？`,
    confirmText: '继续',
  }
  if (!isEdit && hasBegunBill(place, customerID) && !(await confirm(question))) return

  const lists = parts.map(({ list, billType: kind }) => {
    const lines = groups.filter((group) => group.billPromotionType === kind).flatMap(savedLines)
    return [list, isEdit ? lines : copied(lines)]
  })
  placeBill(place, {
    isEditCustomer: false,
    customerID,
    customerName,
    warehouseID: order.warehouseID ?? '',
    warehouseName: order.warehouseName ?? '',
    isOverOut: order.warehouseIsOverOut ?? '',
    isOverInv: order.warehouseIsOverInv ?? '',
    accessoryList: order.annexDetail ?? [],
    remark: order.remark ?? '',
    discountAmt: num(order.discountAmt),
    ...Object.fromEntries(lists),
    ...(isEdit && {
      billNo,
      id,
      ...(order.paymentTypeDesc && { paymentTypeDesc: order.paymentTypeDesc }),
      ...(shopSalesBillNo && { shopSalesBillNo }),
    }),
  })
  const opening = { menuID, isCopy: 1 }
  if (isBack)
    return navigateTo('/pages/newEntry/orderMeetBack/returnShopping', { ...opening, id: customerID })
  const current = Math.max(
    0,
    ORDER_PARTS.findIndex((part) => part.billType === groups[0]?.billPromotionType),
  )
  return navigateTo('/pages/newEntry/promotion/promotionShopping', { ...opening, current })
}

const MENUS = { FX: [84, ORDER_ON_VISIT], DH: [98, BACK_ORDER_ON_VISIT] } as const
const menusOf = ({ billType }: OrderDetail) => MENUS[billType === 'DH' ? 'DH' : 'FX']

export async function copyOrder(order: OrderDetail) {
  const { billNo, billType } = order
  await begin(order, (await fetchCopyMenu({ billNo, billType })) || menusOf(order)[0], false)
}

/** An order that was taken on a visit stays with it. */
export const editOrder = (order: OrderDetail) =>
  begin(order, menusOf(order)[order.shopSalesBillNo ? 1 : 0], true)
