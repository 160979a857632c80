/*
 * Finds what can go into a sales bill: ordinary goods, redemptions, promotion plans and goods
 * still owed from order meetings. findPlans and findOwedGoods work alike: they filter by the
 * search words, cut the page, and then build rows on top of what entryGoods shows. Later spreads
 * win in these rows, so the prices of a plan or the zero prices of an owed gift override the usual
 * ones.
 */
import dayjs from 'dayjs'
import { entryGoods, findGoods } from '../company/entryGoods.ts'
import { pricesOf, qtyText, searchGoods } from '../company/goods.ts'
import { owedAmount, owedUnits } from '../company/orderMeets.ts'
import type { Plan } from '../company/plans.ts'
import { owedMeets } from '../company/visitOrders.ts'
import { amongQuoted, pageOf } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'
import { findRedemptions, REDEMPTIONS } from './materials.ts'

const GIFT = { isLargess: 'L', isLargessFormat: '赠品', priceRatio: 0 }

/**
 * A plan still counts on its last day. One disabled item hides the whole plan, while one item that
 * matches the words shows all of it. A plan without items is never found, since some is false for
 * an empty list.
 */
export function findPlans(call: UserCall, isAsked: (plan: Plan) => boolean) {
  const { company, body } = call
  const isFound = searchGoods(body.keyWords)
  const found = company.plans.filter(
    (plan) =>
      plan.endDate >= company.today &&
      isAsked(plan) &&
      plan.items.every(({ goods }) => goods.isEnabled === 'Y') &&
      plan.items.some(({ goods }) => isFound(goods)),
  )
  const show = entryGoods(call)
  // distanceEndDate counts days from today, so a plan that ends today gives 0.
  const itemSearchList = pageOf(found, body).map(({ items, ...plan }) => ({
    ...plan,
    distanceEndDate: dayjs(plan.endDate).diff(company.today, 'day'),
    itemList: items.map(({ goods, isLargess, salUnitQty, invUnitQty, prices }) => ({
      ...show(goods),
      ...prices,
      ...(isLargess === 'L' && GIFT),
      salUnitQty,
      midUnitQty: 0,
      invUnitQty,
    })),
  }))
  return { itemSearchList }
}

const ORDER_ITEM_TYPES = { A: '定价商品', C: '议价商品' }

/** The meetings from which the customer still has goods to come. */
const meetsOf = ({ company, body }: UserCall) =>
  (body.billType === 'DH'
    ? owedMeets(company, String(body.customerID))
    : (company.orderMeets.get(String(body.customerID)) ?? [])
  )
    .map((meet) => ({ ...meet, items: meet.items.filter(({ qty }) => qty > 0) }))
    .filter(({ items }) => items.length)

function findOwedGoods(call: UserCall) {
  const { body } = call
  // meetsOf has already removed items with nothing left to come, so a meeting that is used up
  // isn't found and gives an empty list.
  const meet = meetsOf(call).find(({ salOrderMeetID }) => salOrderMeetID === body.salOrderMeetID)
  if (!meet) return { itemSearchList: [] }
  const { items, ...head } = meet
  const isFound = searchGoods(body.keyWords)
  const show = entryGoods(call)
  const found = items.filter(({ goods }) => isFound(goods))
  // The fields of the meeting go over those of the goods, and a gift's come after both, so its
  // prices at ratio 0 stand.
  const itemSearchList = pageOf(found, body).map(({ goods, isLargess, qty }) => ({
    ...show(goods),
    ...head,
    ...(isLargess === 'L' && { ...GIFT, ...pricesOf(goods, 0) }),
    onhandQty: qty,
    onhandQtyStr: qtyText(goods, qty),
  }))
  return { itemSearchList }
}

/** What a salesman can put into a bill. */
export default {
  [`${BUSINESS}sale/selectItemListAPP`]: signedIn((call) =>
    call.body.firstValue === REDEMPTIONS.value ? findRedemptions(call) : findGoods(call),
  ),
  [`${BUSINESS}saleMobile/productionDateListAPP`]: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    const stock = company.stock.qtyOf(String(body.warehouseID), goods)
    // The sum in the answer comes from qtyOf above, not from adding up these lots.
    const lots = company.stock.lotsOf(String(body.warehouseID), goods)
    return {
      dateResponseList: lots.map(({ productionDate, qty }) => ({
        productionDate,
        availableQty: qty,
        availableQtyFormat: qtyText(goods, qty),
      })),
      availableQtySum: stock,
      availableQtySumFormat: qtyText(goods, stock),
    }
  }),

  [`${BUSINESS}sale/selectPromotionItemListAPP`]: signedIn((call) =>
    findPlans(call, ({ planID }) => !call.body.planID || planID === call.body.planID),
  ),
  [`${BUSINESS}sale/selectPromotionItemListAPPNew`]: signedIn((call) => {
    // The test is built once and used for all plans. The call above compares a single planID
    // instead and takes an empty one as all plans.
    const isAsked = amongQuoted(call.body.planID)
    return findPlans(call, ({ planID }) => isAsked(planID))
  }),

  [`${BUSINESS}salOrderBackHead/meetListAPP`]: signedIn((call) =>
    meetsOf(call).map(({ items, salOrderMeetID, salOrderMeetName, orderItemType }) => ({
      salOrderMeetID,
      salOrderMeetName,
      orderItemTypeStr: ORDER_ITEM_TYPES[orderItemType],
      onhandQty: `${owedUnits(items, 'Z')}件`,
      largessOnhandQty: `${owedUnits(items, 'L')}件`,
      onhandAmt: owedAmount(items),
    })),
  ),
  [`${BUSINESS}salOrderBackHead/meetItemListAPP`]: signedIn(findOwedGoods),
} satisfies Area
