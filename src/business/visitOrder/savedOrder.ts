import { fetchCopyMenu } from '@/api/bills'
import type { OrderDetail, OrderGroup, SavedPlan } from '@/api/visitOrders'
import { placeBill, placeCopy } from '@/components/bill/entry/customerBill'
import { asSold, settledLine, type BillLine } from '@/domain/bill/line'
import { perSetLine } from '@/domain/bill/movedLine'
import type { PlanLine } from '@/domain/bill/plans'
import { num } from '@/domain/bill/units'
import { navigateTo } from '@/runtime/navigation'
import { BACK_ORDER_ON_VISIT, BACK_PLACE, ORDER_ON_VISIT, ORDER_PARTS, orderPlace } from './cart'

const isPlan = (line: BillLine | SavedPlan): line is SavedPlan => !!line.planID

/** A promotion as it stands in an unfinished order; its goods were saved with the quantities of all sets. */
function planLineOf({ detail, planTotalAmt, groupCount, planEndDate, ...plan }: SavedPlan) {
  const qty = num(groupCount)
  const itemList = (detail ?? []).map((goods) => settledLine(perSetLine(goods, qty)))
  return { ...plan, itemList, qty, totalAmt: num(planTotalAmt), endDate: planEndDate } as unknown as PlanLine
}

/** The lines of a saved order as an unfinished one holds them. */
export const savedLines = ({ itemDetail, billPromotionType }: OrderGroup): BillLine[] =>
  (itemDetail ?? []).map((line) => ({
    ...(isPlan(line) ? planLineOf(line) : line),
    billType: billPromotionType === 'DH' ? 'DH' : 'FX',
    billPromotionType,
  }))

/** Fills the entry page with a saved order, and opens it there. */
async function begin(order: OrderDetail, menuID: number, isEdit: boolean) {
  const { billType, customerID, customerName, itemDetail, billNo, id, shopSalesBillNo } = order
  const groups = itemDetail ?? []
  const isBack = billType === 'DH'
  const place = isBack ? BACK_PLACE : orderPlace(menuID)

  const lists = place.parts.map(({ list, billType: kind }) => {
    const lines = groups.filter((group) => group.billPromotionType === kind).flatMap(savedLines)
    // The promotions of a copy may have ended.
    const copied = () => lines.filter(({ planID }) => !planID).map(asSold)
    return [list, isEdit || kind !== 'XS' ? lines : copied()]
  })
  const bill = {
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
  }
  const visit = shopSalesBillNo && { shopSalesBillNo }
  if (isEdit) placeBill(place, { ...bill, billNo, id, ...visit, paymentTypeDesc: order.paymentTypeDesc })
  else if (!(await placeCopy(place, bill))) return

  const opening = { menuID, isCopy: 1 }
  if (isBack)
    return navigateTo('/pages/newEntry/orderMeetBack/returnShopping', { ...opening, id: customerID })
  const first = ORDER_PARTS.findIndex((part) => part.billType === groups[0]?.billPromotionType)
  return navigateTo('/pages/newEntry/promotion/promotionShopping', {
    ...opening,
    current: Math.max(0, first),
  })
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
