/*
 * Answers what an entry page asks while a bill is filled in: which goods can be picked, the detail
 * of one, promotion sets, price grades, earlier sales and the ways a line can be sold. A list
 * request is matched by bill type and search type against LISTS, and listGoods takes what nothing
 * there claims. Rows share the shape of rowOf, to which debts from order meetings, promises or
 * production dates are added. When one goods is opened, detailOf looks up the debt or promise
 * again from the company's data, so the request merely names it and can't set its quantity or
 * price.
 */
import dayjs from 'dayjs'
import { SALE_TYPES, priceRatioOf } from '../company/billTexts.ts'
import { entryGoods, findGoods } from '../company/entryGoods.ts'
import { costPrices, pricesOf, qtyText, searchGoods, type Goods } from '../company/goods.ts'
import { gradeFor, gradesOf, pricesFor } from '../company/goodsFile.ts'
import { money } from '../company/money.ts'
import type { OrderMeet, OwedGoods } from '../company/orderMeets.ts'
import type { Plan } from '../company/plans.ts'
import { prizesOf } from '../company/prizes.ts'
import { hasGifts } from '../company/sales.ts'
import { datedStock } from '../company/stocktaking.ts'
import { transferPrices } from '../company/transferPrices.ts'
import { owedMeets } from '../company/visitOrders.ts'
import { pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { findPlans } from './saleGoods.ts'
import { findRedemptions } from './materials.ts'
import { isQuickSearch, olderQuickGoods } from './transfers.ts'

/** The goods lists of the older bills: sales orders, direct bills, vehicle sales. */
const ENTRY = `${BUSINESS}mobile/enterSearch/`

/**
 * The value comes back as searchType, and listGoods then narrows the list to goods on the
 * customer's XSD bills.
 */
const BOUGHT = { value: 'C', text: '历史' }
const PROMOTIONS = { value: 'Z', text: '促销' }
const PROMISED = { value: 'DF', text: '商品兑付' }
const isSold = ({ body }: UserCall) => body.billType === 'XSY' || body.billType === 'XSD'
const GIFT = { isLargess: 'L', isLargessFormat: '赠品' }
const NORMAL = { isLargess: 'Z', isLargessFormat: '正常' }

/** Goods that are paid for at an order meeting are handed over, not sold. */
const isOwed = ({ body }: UserCall) => body.billType === 'HDD' || body.billType === 'HHD'

/** What sells for half a year is near its end after four months. */
function ageOf({ company, body }: UserCall, goods: Goods) {
  // The first lot is taken for the oldest, so this relies on lotsOf giving lots in order of
  // production date.
  const [oldest] = company.stock.lotsOf(String(body.warehouseID), goods)
  // Goods without a lot or a date count as 0 days old and get neither mark.
  const days = oldest?.productionDate ? dayjs(company.today).diff(oldest.productionDate, 'day') : 0
  // The marks exclude each other: 120 days gives neither, 121 to 180 gives isBigDate, and from 181
  // on isExpire alone.
  return { isExpire: days > 180 ? 'Y' : 'N', isBigDate: days > 120 && days <= 180 ? 'Y' : 'N' }
}

/** A transfer names two warehouses; what can be moved lies in the first. */
const toOneHouse = (call: UserCall): UserCall => {
  // The fallback applies when warehouseID is null or undefined; a blank one is kept, and stockOf
  // then reports no stock.
  const { warehouseID, outWarehouseID } = call.body
  return { ...call, body: { ...call.body, warehouseID: warehouseID ?? outWarehouseID } }
}
const isMoved = ({ body }: UserCall) => body.billType === 'DBD'
const isBought = ({ billType }: UserCall['body']) => billType === 'CGD' || billType === 'CGT'

/** What else is told of goods that are moved or bought. */
function businessFields(call: UserCall, goods: Goods) {
  const { company, body } = call
  if (isMoved(call)) {
    // Stock at the receiving warehouse, shown beside availableQtyFormat, which rowOf takes from
    // the sending one.
    const caronhandQty = company.stock.qtyOf(String(body.inWarehouseID), goods)
    return { ...transferPrices(goods), caronhandQtyFormat: qtyText(goods, caronhandQty) }
  }
  if (!isBought(body)) return {}
  const prizeQty = prizesOf(company, String(body.customerID), goods)
  // Prizes are priced with ratio 0 and ordinary purchases with 1. The prize quantity below is left
  // out when it is 0.
  return {
    ...costPrices(goods, isWon(call) ? 0 : 1),
    ...(prizeQty && { prizeQty, prizeQtyFormat: qtyText(goods, prizeQty) }),
  }
}

const stockOf = ({ company, body }: UserCall, goods: Goods) => {
  // What is ordered at a meeting comes later, from wherever it lies then.
  if (!body.warehouseID) return { availableQty: 0, availableQtyFormat: '' }
  const availableQty = company.stock.qtyOf(String(body.warehouseID), goods)
  return { availableQty, availableQtyFormat: qtyText(goods, availableQty) }
}

/**
 * Takes the call first, so that the result can be handed to map. The fields of businessFields are
 * spread last and win over a field of the same name.
 */
const rowOf = (call: UserCall) => (goods: Goods) => ({
  itemID: goods.itemID,
  itemName: goods.itemName,
  itemSpec: goods.itemSpec,
  picUrl: '',
  hasSubCompany: goods.moreCodeList.length ? 'Y' : 'N',
  availableQtyFormat: stockOf(call, goods).availableQtyFormat,
  ...ageOf(call, goods),
  ...businessFields(call, goods),
})

/**
 * Whatever isn't a gift "L" is told as normal "Z", the same two letters by which detailOf finds
 * the debt again.
 */
const owedFields = (
  { salOrderMeetID, salOrderMeetName }: OrderMeet,
  { goods, qty, isLargess }: OwedGoods,
) => ({
  salOrderMeetID,
  salOrderMeetName,
  orderMeetInvQtyFormat: qtyText(goods, qty),
  ...(isLargess === 'L' ? GIFT : NORMAL),
})

/**
 * Pairs each open item with its meeting, because the same goods may be owed from several meetings,
 * or both as a sale and as a gift. Items with nothing left to hand over drop out here, which is
 * why detailOf can treat a failed search as settled.
 */
const owedTo = ({ company, body }: UserCall) =>
  owedMeets(company, String(body.customerID)).flatMap((meet) =>
    meet.items.filter(({ qty }) => qty > 0).map((item) => ({ meet, item })),
  )

function listOwed(call: UserCall) {
  const isFound = searchGoods(wordsIn(call))
  // The words are applied before paging; otherwise a page could come out short while matches wait
  // on later ones.
  const found = owedTo(call).filter(({ item }) => isFound(item.goods))
  return pageOf(found, call.body).map(({ meet, item }) => ({
    ...rowOf(call)(item.goods),
    ...owedFields(meet, item),
  }))
}

/** What was typed and what was scanned. */
const wordsIn = ({ body }: UserCall) => [body.keyWords, body.barCode].filter(Boolean).join(' ')

/**
 * Turns the request into the field names that findGoods reads, then builds the rows anew from the
 * goods file, taking just the itemID from what was found.
 */
function listGoods(call: UserCall) {
  const { company, body } = call
  // A set, since the same goods is usually on many bills. It stays empty when history isn't asked
  // for.
  const bought = new Set(
    body.searchType === BOUGHT.value
      ? company.book
          .billsWith(String(body.customerID))
          .flatMap(({ billType, lines }) =>
            billType === 'XSD' ? lines.map(({ goods }) => goods.itemID) : [],
          )
      : [],
  )
  // Without this a customer with no history would send a blank itemIDs, just like a request that
  // doesn't ask for history, and would get goods he never bought.
  if (body.searchType === BOUGHT.value && !bought.size) return []
  const { itemSearchList } = findGoods({
    ...call,
    body: {
      ...body,
      keyWords: wordsIn(call),
      firstValue: body.brandID,
      secondValue: body.itemTypeID,
      itemIDs: [...bought].map((id) => `'${id}'`).join(','),
    },
  })
  return itemSearchList.map(({ itemID }) => rowOf(call)(company.goodsWith(itemID)))
}

/** Goods to be counted: each production date by itself. */
const isCounted = ({ body }: UserCall) => body.billType === 'PKD'

/** Goods that a supplier gives as prizes; the page lists only these. */
const isWon = (call: UserCall) => isBought(call.body) && call.body.searchType === 'A'
/**
 * Goes through the goods file itself rather than findGoods, because what decides is the prize
 * quantity this supplier still has for a goods. A goods with 0 is left out even if the words
 * match.
 */
const listPrizes = (call: UserCall) => {
  const isFound = searchGoods(wordsIn(call))
  const won =
    ({ company, body }: UserCall) =>
    (goods: Goods) =>
      prizesOf(company, String(body.customerID), goods) > 0 && isFound(goods)
  return pageOf(call.company.goods.filter(won(call)), call.body).map(rowOf(call))
}
/**
 * Prepares the dated stock of the warehouse once and returns a function to call per goods, passing
 * on three fields of each date.
 */
function datesToCount({ company, body }: UserCall) {
  const datesOf = datedStock(company, String(body.warehouseID), new Map())
  return (goods: Goods) =>
    datesOf(goods).map(({ productionDate, onhandQty, onhandQtyFormat }) => ({
      ...{ productionDate, onhandQty, onhandQtyFormat },
    }))
}
function listToCount(call: UserCall) {
  const datesOf = datesToCount(call)
  // A goods gives as many rows as it has dates: three goods with 2, 1 and 0 dates make three rows,
  // and the last goods doesn't appear.
  return listGoods(call).flatMap((row) => {
    const goods = call.company.goodsWith(row.itemID)
    const { salUnitConversion, midUnitConversion } = goods
    const units = { ...unitNames(goods), salUnitConversion, midUnitConversion }
    return datesOf(goods).map((date) => ({ ...row, ...units, ...date, checkedStatus: 'N' }))
  })
}

/** Lists of a business that don't hold all goods. */
const LISTS: [isAsked: (call: UserCall) => boolean, list: (call: UserCall) => unknown][] = [
  [isOwed, listOwed],
  [isCounted, listToCount],
  [(call) => isMoved(call) && isQuickSearch(call), olderQuickGoods],
  [isWon, listPrizes],
]

/** Sets, with what each of their goods costs. */
function listPlans(call: UserCall, isAsked: (plan: Plan) => boolean = () => true) {
  // The amount adds both units: 2 at 30 and 3 at 2.5 give 67.5. Lines repeat the planID because
  // selectPromotionPlanItemList returns them without their plan.
  return findPlans(call, isAsked).itemSearchList.map((plan) => ({
    ...plan,
    remark: '',
    itemList: plan.itemList.map((line) => ({
      ...line,
      planID: plan.planID,
      amt: money(line.salUnitQty * line.salUnitPrice + line.invUnitQty * line.invUnitPrice),
      availableQtyFormat: stockOf(call, call.company.goodsWith(line.itemID)).availableQtyFormat,
    })),
  }))
}

/** What a customer is promised for display materials that he gave back. */
function listPromised(call: UserCall) {
  // The cashBillId in a row is what promiseOf later compares with the billNo of a promise.
  return findRedemptions(call).itemSearchList.map(
    ({ itemID, cashBillId, cashBillNo, cashMaterialContext }) => ({
      ...rowOf(call)(call.company.goodsWith(itemID)),
      ...{ cashBillId, cashBillNo, cashMaterialContext },
    }),
  )
}
function promiseOf({ company, body }: UserCall, goods: Goods) {
  const { cashBillId } = body
  if (!cashBillId) return {}
  // Goods are compared as objects, so the goods passed in must come from the company's own file,
  // as goodsWith gives it.
  const promise = company.materials
    .promisedTo(String(body.customerID))
    .find((each) => each.goods === goods && each.billNo === cashBillId)
  // A bill that is named but holds no such promise is refused, rather than shown at the usual
  // price.
  if (!promise) throw new Refusal('该商品不能兑付')
  const unCashNum = qtyText(goods, promise.qty)
  return { cashBillId, unCashNum, isLargess: 'F', isLargessFormat: '兑付', ...pricesOf(goods, 0) }
}

const unitNames = ({ salUnitName, midUnitName, invUnitName }: Goods) => ({
  salUnitName,
  midUnitName,
  invUnitName,
})

/** What the customer bought of a goods, the latest first. */
const listEarlier = ({ company, body }: UserCall) =>
  company.book.billsWith(String(body.customerID)).flatMap((bill) =>
    bill.billType === 'XSD'
      ? bill.lines
          // What was promised to him has no price.
          .filter(({ goods, isLargess }) => goods.itemID === String(body.itemID) && isLargess !== 'F')
          .map(({ goods, prices = pricesOf(goods), isLargess, productionDate, ...line }) => ({
            itemID: goods.itemID,
            itemName: goods.itemName,
            recordedDate: `${bill.date} ${bill.time}`,
            ...unitNames(goods),
            ...{ salUnitQty: line.salUnitQty, midUnitQty: line.midUnitQty, invUnitQty: line.invUnitQty },
            ...prices,
            isLargessFormat: isLargess === 'L' ? GIFT.isLargessFormat : NORMAL.isLargessFormat,
            productionDate: productionDate ?? '',
          }))
      : [],
  )

/**
 * Builds the answer in layers, where a later spread replaces an earlier one. Keep the order when
 * adding fields: prices of a gift or a promise must come after the entry prices.
 */
function detailOf(call: UserCall) {
  const { company, body } = call
  const goods = company.goodsWith(body.itemID)
  // These two are taken out of the entry goods; productionDate is set again below as blank,
  // meaning that no date is chosen yet.
  const { productionDate: _, priceMap: __, ...shown } = entryGoods(call)(goods)
  // Meeting, goods and kind must all agree, since one meeting can owe the same goods as a sale and
  // as a gift. A request without isLargess means "Z".
  const owed = owedTo(call).find(
    ({ meet, item }) =>
      meet.salOrderMeetID === body.salOrderMeetID &&
      item.goods === goods &&
      item.isLargess === (body.isLargess || 'Z'),
  )
  // Other bill types go on without a debt; for HDD and HHD there would be nothing to hand over.
  if (isOwed(call) && !owed) throw new Refusal('该订货会商品已还清')
  const lots = company.stock.lotsOf(String(body.warehouseID), goods)
  const stock = stockOf(call, goods)
  return {
    ...shown,
    ...rowOf(call)(goods),
    ...stock,
    priceType: gradeFor(company, body.customerID, goods),
    productionDate: '',
    itemProductDateList: [
      { productionDate: '', productionDateStr: '不限日期', ...stock },
      ...lots.map(({ productionDate, qty }) => ({
        productionDate,
        productionDateStr: productionDate,
        availableQty: qty,
        availableQtyFormat: qtyText(goods, qty),
      })),
    ],
    ...businessFields(call, goods),
    flavorList: goods.moreCodeList.map(({ flavorID, flavorDesc }) => ({ value: flavorID, text: flavorDesc })),
    ...(owed && owedFields(owed.meet, owed.item)),
    ...(owed?.item.isLargess === 'L' && pricesOf(goods, 0)),
    ...promiseOf(call, goods),
    ...(isCounted(call) && { itemProductDateList: datesToCount(call)(goods), checkedStatus: 'N' }),
  }
}

const WAYS = ['Z', 'S', 'L'].map((isLargess) => ({
  isLargess,
  isLargessFormat: SALE_TYPES[isLargess],
  priceRatio: priceRatioOf(isLargess),
}))

export default {
  [`${ENTRY}selectEnterItemList.html`]: signedIn((call) =>
    (LISTS.find(([isAsked]) => isAsked(call))?.[1] ?? listGoods)(toOneHouse(call)),
  ),
  [`${ENTRY}selectInvCheckItemCount.html`]: signedIn(
    (call) => listToCount({ ...call, body: { ...call.body, isPage: 'N' } }).length,
  ),
  [`${ENTRY}selectEnterItemDetail.html`]: signedIn(detailOf),
  [`${ENTRY}selectPromotionPlanListNew.html`]: signedIn((call) => listPlans(call)),
  [`${ENTRY}selectPromotionPlanItemList.html`]: signedIn((call) => {
    // At most the first set with this planID is used; one that findPlans no longer returns leaves
    // plan undefined and is refused.
    const [plan] = listPlans(call, ({ planID }) => planID === call.body.planID)
    if (!plan) throw new Refusal('促销已结束')
    return plan.itemList
  }),
  [`${BUSINESS}mobile/materialRecovery/selectReceivableOrderDetail`]: signedIn(listPromised),
  [`${ENTRY}selectItemPriceGradeList.html`]: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    // The position makes the key unique within a goods: for itemID 57 the keys are 570, 571 and so
    // on.
    return Object.entries(gradesOf(goods)).map(([priceType, prices], at) => ({
      priceType,
      uniqueKey: `${goods.itemID}${at}`,
      ...prices,
    }))
  }),
  [`${BUSINESS}common/selectItemhistoryList.html`]: signedIn(listEarlier),
  [`${ENTRY}selectOrderMeetList.html`]: signedIn((call) =>
    owedTo(call)
      .filter(({ item }) => item.goods.itemID === String(call.body.itemID))
      .map(({ meet, item }) => ({
        ...rowOf(call)(item.goods),
        ...owedFields(meet, item),
        ...pricesOf(item.goods, item.isLargess === 'L' ? 0 : 1),
      })),
  ),
  [`${ENTRY}selectItemTypeSmalNoAllList.html`]: signedIn((call) => [
    { value: call.body.searchType, text: '全部' },
    ...(isSold(call) ? [PROMOTIONS] : []),
    ...(call.body.billType ? [BOUGHT] : []),
    ...(isSold(call) ? [PROMISED] : []),
    ...call.company.categories.map(({ value, text, children }) => ({ value, text, subList: children })),
  ]),
  ['/Account/mobileSearch/selectSalTypeListByAuth.html']: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    // Purchases start from cost, other bills from the price for this customer; the ratio of the
    // way of selling is applied to either.
    const priced = (ratio: number) =>
      isBought(body) ? costPrices(goods, ratio) : pricesFor(company, body.customerID, goods, ratio)
    // "Z" passes both conditions, so the list can't be empty. Gifts need the page's wish and
    // hasGifts for this bill type: with isShowGiveaway unset and onlyShowNormalAndLargess "Y", "Z"
    // alone is left.
    return WAYS.filter(
      ({ isLargess }) =>
        (isLargess !== 'L' || (body.isShowGiveaway === 'Y' && hasGifts(company, body.billType))) &&
        (isLargess !== 'S' || body.onlyShowNormalAndLargess !== 'Y'),
    ).map((way) => ({
      ...way,
      ...priced(way.priceRatio),
      text: way.isLargessFormat,
      uniqueKey: `${goods.itemID}${way.isLargess}`,
    }))
  }),
} satisfies Area
