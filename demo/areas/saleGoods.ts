import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import type { BillLine } from '../company/book.ts'
import { byName, pricesOf, qtyText, searchGoods, type Goods, type Prices } from '../company/goods.ts'
import { owedAmount, owedUnits } from '../company/orderMeets.ts'
import type { Plan } from '../company/plans.ts'
import { amongQuoted, pageOf } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

/** "1箱=24瓶 1提=6瓶" */
const convertUnit = (goods: Goods) =>
  [
    [goods.salUnitName, goods.salUnitConversion] as const,
    [goods.midUnitName, goods.midUnitConversion] as const,
  ]
    .filter(([, size]) => size > 1)
    .map(([name, size]) => `1${name}=${size}${goods.invUnitName}`)
    .join(' ')

/** The prices of each goods when the customer last bought it. */
function lastPrices({ book }: Company, customerID: string): Map<Goods, Prices> {
  const sold: BillLine[] = book
    .billsWith(customerID)
    .flatMap(({ billType, lines }) => (billType === 'XSD' ? lines : []))
  return new Map(
    sold
      .filter(({ isLargess }) => isLargess === 'Z')
      .reverse()
      .map(({ goods, prices }) => [goods, prices ?? goods]),
  )
}

/** Goods as a bill takes them: their prices for the customer and what lies in the warehouse. */
function entryGoods({ company, body }: UserCall) {
  const { warehouseID = '', customerID = '', billType } = body
  const last = lastPrices(company, String(customerID))

  return (goods: Goods) => {
    const category = company.categories.find(({ text }) => text === goods.typeName)
    const lots = company.stock.lotsOf(String(warehouseID), goods)
    // The date that most of them have; what comes back may have any.
    const [lot] = [...lots].sort((a, b) => b.qty - a.qty)
    const availableQty = lot?.qty ?? 0
    const prices = pricesOf(goods)
    const lastPrice = last.get(goods) ?? prices
    const { costPrice: _, ...shown } = goods
    return {
      ...shown,
      ...prices,
      brandID: category?.value,
      itemTypeID: category?.children.find(({ text }) => text === goods.smallTypeName)?.value,
      convertUnit: convertUnit(goods),
      productionDate: billType === 'XST' ? '' : (lot?.productionDate ?? ''),
      availableQty,
      availableQtyFormat: qtyText(goods, availableQty),
      priceMap: { 标准价: prices, 批发价: pricesOf(goods, 0.95), 会员价: pricesOf(goods, 0.9) },
      salItemDefinePrice: prices.salUnitPrice,
      midItemDefinePrice: prices.midUnitPrice,
      invItemDefinePrice: prices.invUnitPrice,
      salLastPrice: lastPrice.salUnitPrice,
      midLastPrice: lastPrice.midUnitPrice,
      invLastPrice: lastPrice.invUnitPrice,
      isLargess: 'Z',
      isLargessFormat: '正常',
      priceRatio: 1,
      salDefaultUnit: 'S',
      returnDefaultUnit: 'I',
      materialDetail: [],
    }
  }
}

const SORTS: Record<string, (a: Goods, b: Goods) => number> = {
  B: byName,
  C: (a, b) => b.salUnitPrice - a.salUnitPrice,
}

function findGoods(call: UserCall) {
  const { company, body } = call
  const { warehouseID = '', firstValue, secondValue } = body
  const first = company.categories.find(({ value }) => value === firstValue)
  const second = first?.children.find(({ value }) => value === secondValue)
  const isAsked = amongQuoted(body.itemIDs)
  const isFound = searchGoods(body.keyWords)
  const inStock = (goods: Goods) => company.stock.qtyOf(String(warehouseID), goods) > 0
  const goods = company.goods.filter(
    (item) =>
      item.isEnabled === 'Y' &&
      isAsked(item.itemID) &&
      (!first || item.typeName === first.text) &&
      (!second || item.smallTypeName === second.text) &&
      (body.filterInvItem !== 'Y' || inStock(item)) &&
      isFound(item),
  )
  const sort = SORTS[body.itemSort]
  // What is there comes first.
  const sorted = sort
    ? goods.sort(sort)
    : [...goods.filter(inStock), ...goods.filter((item) => !inStock(item))]
  return { itemSearchList: pageOf(sorted, body).map(entryGoods(call)) }
}

const GIFT = { isLargess: 'L', isLargessFormat: '赠品', priceRatio: 0 }

function findPlans(call: UserCall, isAsked: (plan: Plan) => boolean) {
  const { company, body } = call
  const isFound = searchGoods(body.keyWords)
  const found = company.plans.filter(
    (plan) =>
      plan.endDate >= company.today && isAsked(plan) && plan.items.some(({ goods }) => isFound(goods)),
  )
  const show = entryGoods(call)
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
  (company.orderMeets.get(String(body.customerID)) ?? [])
    .map((meet) => ({ ...meet, items: meet.items.filter(({ qty }) => qty > 0) }))
    .filter(({ items }) => items.length)

function findOwedGoods(call: UserCall) {
  const { body } = call
  const meet = meetsOf(call).find(({ salOrderMeetID }) => salOrderMeetID === body.salOrderMeetID)
  if (!meet) return { itemSearchList: [] }
  const { items, ...head } = meet
  const isFound = searchGoods(body.keyWords)
  const show = entryGoods(call)
  const found = items.filter(({ goods }) => isFound(goods))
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
  [`${BUSINESS}sale/selectItemListAPP`]: signedIn(findGoods),
  [`${BUSINESS}saleMobile/productionDateListAPP`]: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    const stock = company.stock.qtyOf(String(body.warehouseID), goods)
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
