import type { Goods } from './line'
import type { PriceRights } from './prices'
import type { Figure, Prices, Quantities, UnitNames } from './units'

/** A way to sell a goods, to buy it or to take it back, with the prices that go with it. */
export interface SaleType extends Prices {
  value: string
  text: string
  isLargess: string
  isLargessFormat: string
  priceRatio?: Figure
  uniqueKey?: string
}

/** Why goods come back or are exchanged. */
export interface Cause {
  value: string
  text: string
  causeID: string
  causeDesc: string
}

export interface HistoryQuery {
  itemID: string
  /** The customer or the supplier. */
  customerID: string
  salesmanID: string
  billType: string
}

export interface HistoryLine extends UnitNames, Quantities, Prices {
  billDate: string
  billType: string
  salesmanName?: string
}

/** What was traded of a goods with one partner, and the words for it. */
export interface GoodsHistory {
  tabs: readonly [sums: string, lines: string]
  /** The character and the colour that stand for a bill type. */
  markOf(billType: string): readonly [text: string, color: string]
  hasSalesman: boolean
  hasPrices: boolean
  /** The quantity by bill type. */
  count(query: HistoryQuery): Promise<Record<string, string | number>>
  list(query: HistoryQuery): Promise<readonly HistoryLine[]>
}

/** What the enterprise lets its users do with bill lines. */
export interface LineRights extends PriceRights {
  isAllowGiveaway?: string
  isReturnAllowGiveaway?: string
  isSalOrderAllowGiveaway?: string
  isEnableProductDate?: string
  isOpenWms?: string
}

/**
 * What makes the lines of one list of a bill differ from others. The cards of goods, the lines of the cart and the
 * line editor read it; they know no bill types.
 */
export interface LineKind {
  /** Names the kind in entries, addresses and requests, and in the line unless `fields` says otherwise. */
  billType: string
  /** What its lines carry besides, when they are stored and sent. */
  fields?: { billType: string; [field: string]: string }
  /** The tab of the line editor. */
  text: string
  /** The ways that the server offers. Without them goods stand in the bill in their own way. */
  types?: { label?: string; list(goods: Goods, partnerID: string): Promise<readonly SaleType[]> }
  /**
   * Why goods come back or are exchanged. The list of goods asks for a cause only where the enterprise wants one for
   * each line (`isReturnReason`), and not even there if it `isOptional`. A bill that can't do without checks its lines
   * before it is sent.
   */
  causes?: { label: string; isOptional?: boolean; list(): Promise<readonly Cause[]> }
  hasPrices: boolean
  /** Lines without an amount count as quantities only. */
  hasAmount: boolean
  hasFlavours: boolean
  /** Whether a card offers gifts beside the goods. */
  hasGifts(rights: LineRights): boolean
  /** The right to change the prices of normal lines. */
  priceRight?: keyof PriceRights
  /** Any production date may be named, not only those in stock. */
  hasFreeDate(rights: LineRights): boolean
  /** Only what stands on the goods card begins with the date of the goods; elsewhere it is for the user to name. */
  startsUndated?: boolean
  /** The batch numbers of the goods are looked up, or one is entered for the line. */
  batch?: 'list' | 'entry'
  /** The field of the goods that names the unit which a tick adds; else the large one. */
  defaultUnit?: 'salDefaultUnit' | 'returnDefaultUnit'
  /** The stock is shown to users too who may not see that of vehicles. */
  isStockOpen?: boolean
  /** All flavours of a goods draw on one stock. */
  isStockShared?: boolean
  /** Goods that come back from a customer: the stock says nothing about them. */
  comesBack?: boolean
  /** Goods of the same kind come in for those that go out, with a production date of their own. */
  isExchange?: boolean
  /** Goods that a customer has paid for at an order meeting. */
  isOwed?: boolean
  /** They bring display materials along, and others come back for them. */
  hasMaterials?: boolean
  /** What was sold can be taken back in the same bill. */
  canBeGivenBack?: boolean
  /** What was traded of the goods with the customer or the supplier. */
  history?: GoodsHistory
}

/** The same lines for who may not see what goods cost. */
export const withoutMoney = (kind: LineKind): LineKind => ({
  ...kind,
  hasPrices: false,
  hasAmount: false,
  history: kind.history && { ...kind.history, hasPrices: false },
})
