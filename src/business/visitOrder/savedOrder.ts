/*
 * Puts a saved order back into entry, to be edited or copied. Its groups are sorted into the lists
 * of an unfinished order, that order is placed in storage, and then the page that loads it is
 * opened. Edits and copies share this path: an edit keeps number, visit and promotions, while a
 * copy starts as a new order and may be refused by the user.
 */
import { fetchCopyMenu } from '@/api/bills'
import type { OrderDetail, OrderedPlan, OrderGroup } from '@/api/visitOrders'
import { placeBill, placeCopy } from '@/components/bill/entry/customerBill'
import { cutText } from '@/components/bill/entry/reread'
import { asSold, type BillLine } from '@/domain/bill/line'
import { planAgain } from '@/domain/bill/plans'
import { num } from '@/domain/bill/units'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import type { BeforeCopy } from '@/use/bill'
import { BACK_ORDER_ON_VISIT, BACK_PLACE, ORDER_ON_VISIT, ORDER_PARTS, orderPlace } from './cart'

const isPlan = (line: BillLine | OrderedPlan): line is OrderedPlan => !!line.planID
/**
 * The goods are handed over apart from the plan, since a saved plan lists them for all its sets: 6
 * pieces in 3 sets become 2 a set.
 */
const planLineOf = ({ detail, ...plan }: OrderedPlan) => planAgain(plan, detail ?? [])

/** The lines of a saved order as an unfinished one holds them. */
export const savedLines = ({ itemDetail, billPromotionType }: OrderGroup): BillLine[] =>
  (itemDetail ?? []).map((line) => ({
    ...(isPlan(line) ? planLineOf(line) : line),
    billType: billPromotionType === 'DH' ? 'DH' : 'FX',
    billPromotionType,
  }))

/** Fills the entry page with a saved order, and opens it there. */
async function begin(order: OrderDetail, menuID: number, isEdit: boolean, first?: BeforeCopy) {
  const { billType, customerID, customerName, itemDetail, billNo, id, shopSalesBillNo } = order
  const groups = itemDetail ?? []
  const isBack = billType === 'DH'
  const place = isBack ? BACK_PLACE : orderPlace(menuID)

  // The promotions of a copy may have ended. What was left off the whole order was for them, too.
  const isCut = !isEdit && groups.some(({ itemDetail }) => itemDetail?.some(isPlan))
  // Goes by the parts of the entry page and not by the groups, so a part without goods still gets
  // an empty list, and several groups of one type are joined.
  const lists = place.parts.map(({ list, billType: kind }) => {
    const lines = groups.filter((group) => group.billPromotionType === kind).flatMap(savedLines)
    // An edit keeps every line. A copy loses the promotions among the goods sold, and what was
    // promised is sold anew; returns and exchanges stay as they are.
    return [list, isEdit || kind !== 'XS' ? lines : lines.filter(({ planID }) => !planID).map(asSold)]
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
    discountAmt: isCut ? 0 : num(order.discountAmt),
    ...Object.fromEntries(lists),
  }
  // Without a visit nothing is spread below, so the bill gets no such field at all.
  const visit = shopSalesBillNo && { shopSalesBillNo }
  // Number and id go with an edit alone; with them a copy would pass for the saved order.
  if (isEdit) placeBill(place, { ...bill, billNo, id, ...visit, paymentTypeDesc: order.paymentTypeDesc })
  else if (!(await placeCopy(place, bill, first))) return

  if (isCut) toast(cutText('促销商品未复制，请重新添加', order.discountAmt))
  const opening = { menuID, isCopy: 1 }
  if (isBack)
    return navigateTo('/pages/newEntry/orderMeetBack/returnShopping', { ...opening, id: customerID })
  // The page opens at the type of the first saved group: 'XH' gives tab 2. No group, or an unknown
  // type, gives -1, which becomes 0 below.
  const tab = ORDER_PARTS.findIndex((part) => part.billType === groups[0]?.billPromotionType)
  return navigateTo('/pages/newEntry/promotion/promotionShopping', {
    ...opening,
    current: Math.max(0, tab),
  })
}

/**
 * The first menu is for orders outside a visit, the second for those on one.
 */
const MENUS = { FX: [84, ORDER_ON_VISIT], DH: [98, BACK_ORDER_ON_VISIT] } as const
const menusOf = ({ billType }: OrderDetail) => MENUS[billType === 'DH' ? 'DH' : 'FX']

export async function copyOrder(order: OrderDetail, first?: BeforeCopy) {
  const { billNo, billType } = order
  const menuID = await hold(fetchCopyMenu({ billNo, billType }))
  // Undefined ends the copy, but 0 is an answer and means the first menu, hence the two different
  // checks.
  if (menuID !== undefined) await begin(order, menuID || menusOf(order)[0], false, first)
}

/** An order that was taken on a visit stays with it. */
export const editOrder = (order: OrderDetail) =>
  begin(order, menusOf(order)[order.shopSalesBillNo ? 1 : 0], true)
