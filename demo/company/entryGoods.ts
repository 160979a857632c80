/*
 * Searches the company's goods and turns what it finds into the records that a bill takes.
 * findGoods filters and orders the goods, cuts a page and maps it through the function that
 * entryGoods returns. entryGoods reads the partner's past lines once, up front; its inner function
 * then works out prices, lots and category for one goods at a time. A Pricing decides where the
 * prices come from, and without one both work as for a sale.
 */
import type { Company } from '../company.ts'
import { amongQuoted, pageOf } from '../lists.ts'
import type { UserCall } from '../route.ts'
import type { BillType } from './billKinds.ts'
import type { BillLine } from './book.ts'
import { byName, convertUnit, qtyText, searchGoods, type Goods, type Prices } from './goods.ts'
import { gradesOf, pricesFor } from './goodsFile.ts'
import { materialRules } from './materials.ts'

/** The prices of each goods when it was last traded with a partner. */
function lastPrices({ book }: Company, partnerID: string, type: BillType): Map<Goods, Prices> {
  const sold: BillLine[] = book
    .billsWith(partnerID)
    .flatMap(({ billType, lines }) => (billType === type ? lines : []))
  // A Map keeps the last entry for a key, so after the reversal the line that stood first in the
  // order of billsWith decides: prices of 50, then 48 turn into 48, then 50, and 50 stays. A line
  // without prices falls back to those of the goods.
  return new Map(
    sold
      .filter(({ isLargess }) => isLargess === 'Z')
      .reverse()
      .map(({ goods, prices }) => [goods, prices ?? goods]),
  )
}

/** How a kind of bill prices its goods: as bought or sold, in which grades, and by which bills the last price is told. */
export interface Pricing {
  pricesFor(company: Company, partnerID: string, goods: Goods): Prices
  gradesOf(goods: Goods): Record<string, Prices>
  tradedBy: BillType
}
/**
 * Compared by identity further down: an equal copy of this object would get an empty
 * materialDetail.
 */
const SELLING: Pricing = { pricesFor, gradesOf, tradedBy: 'XSD' }

/** Goods as a bill takes them: their prices for the partner and what lies in the warehouse. */
export function entryGoods({ company, body }: UserCall, pricing = SELLING) {
  const { warehouseID = '', customerID = '', billType } = body
  const last = lastPrices(company, String(customerID), pricing.tradedBy)

  return (goods: Goods) => {
    const category = company.categories.find(({ text }) => text === goods.typeName)
    const lots = company.stock.lotsOf(String(warehouseID), goods)
    // The date that most of them have; what comes back may have any.
    const [lot] = [...lots].sort((a, b) => b.qty - a.qty)
    // The quantity of one lot, not the sum: lots of 30 and 12 give 30, and no lot gives 0.
    const availableQty = lot?.qty ?? 0
    const prices = pricing.pricesFor(company, String(customerID), goods)
    const lastPrice = last.get(goods) ?? prices
    // Takes costPrice out, so that the spread below doesn't pass it on.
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
      priceMap: pricing.gradesOf(goods),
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
      materialDetail: pricing === SELLING ? materialRules(goods) : [],
    }
  }
}

const SORTS: Record<string, (a: Goods, b: Goods) => number> = {
  B: byName,
  C: (a, b) => b.salUnitPrice - a.salUnitPrice,
}

/** What lies there comes first. */
export function findGoods(call: UserCall, pricing?: Pricing) {
  const { company, body } = call
  const { warehouseID = '', firstValue, secondValue } = body
  // A value that matches no category leaves this undefined, and the condition on it then lets all
  // goods through.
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
  // Any other itemSort finds nothing here, and stocked goods then go first, with the order inside
  // both halves kept.
  const sort = SORTS[body.itemSort]
  const sorted = sort
    ? goods.sort(sort)
    : [...goods.filter(inStock), ...goods.filter((item) => !inStock(item))]
  return { itemSearchList: pageOf(sorted, body).map(entryGoods(call, pricing)) }
}
