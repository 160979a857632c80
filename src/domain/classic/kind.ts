import type { BillType } from '@/domain/bill/billType'
import { isFree, type PriceRights } from '@/domain/bill/prices'
import type { DraftLife } from '@/store/drafts'
import type { ClassicLine } from './line'

/** What the enterprise lets its users do with the lines of classic bills. */
export interface ClassicRights extends PriceRights {
  isUpdateOrderMeetPrice?: string
  isUpdateDeliveryPrice?: string
  isAllowGiveaway?: string
  isReturnAllowGiveaway?: string
  isSalOrderAllowGiveaway?: string
  isOrderReturnAllowGiveaway?: string
  isOrderMeetAllowGiveaway?: string
  isAllowPriceIsZero?: string
  /** Whether the stock of vehicles and of warehouses may be seen. */
  isAllowShowVehicleInv?: string
  isLookWare?: string
  isShowMoveTotalAmt?: string
  isPrintMovePrice?: string
  isEnableProductDate?: string
  isReturnReason?: string
  enterpriseVersion?: number | string
}

type Right = keyof ClassicRights

/** A stock figure: its label, its field in the goods, and the right without which it is hidden. */
export type StockFigure = readonly [
  label: string,
  field: 'availableQtyFormat' | 'caronhandQtyFormat',
  right?: Right,
]

/**
 * What makes the lines of one kind of bill differ from others. Goods lists, carts and pickers read it; they know
 * neither bill types nor numbers.
 */
export interface ClassicKind {
  /** The numbers by which the choosers of a line know the business, and the tab of its lines there. */
  order: number
  tab: number
  billType?: BillType
  /** Of a transfer: into a vehicle, or back from it. */
  way?: 1 | 2
  /** What is done with the goods, in a word. */
  text: string
  /** The key under which the unfinished bill lies. */
  cart?: string
  /** How long it is kept; without it the next user goes on with it. */
  cartLife?: DraftLife
  /**
   * The record of how the bill was begun, and its switch that lets lines exceed the stock. Without one the page that
   * opens a goods knows.
   */
  head?: readonly [key: string, overStock: 'isOverOut' | 'isOverInv']
  /** Without it the stock sets no limit. */
  isStockChecked?: boolean
  stocks: readonly StockFigure[]
  /** Where alone the stock is told: in the cart, or where a production date is chosen. */
  stockPlace?: 'cart' | 'dates'
  /** Promotions are sold as sets, and goods handed over that a customer was promised. */
  hasSets?: boolean
  /** Crates and other display materials go to the shop with its goods. */
  hasMaterials?: boolean
  /** A goods that is opened shows its picture and its size. */
  hasPicture?: boolean
  /** Goods can be entered by flavour, all flavours at once. */
  hasFlavourEntry?: boolean
  /** Goods can be put into the cart from their list, without being opened. */
  isAddedAtOnce?: boolean
  /** Quantities stand with their prices. */
  hasPrices?: boolean
  /** What the customer paid before can be taken over into a line in the cart, or only looked at. */
  history?: 'taken' | 'shown'
  /** The prices are told once more in a line, with the name of their grade where there are grades to choose. */
  priceLine?: 'plain' | 'grade'
  /** The right to change the prices of normal lines. */
  priceRight?: Right
  /** Prices are only shown. */
  hasLockedPrices?: boolean
  /** The server may fix the prices of a goods. */
  hasFixedPrices?: boolean
  /** A price of 0 may be forbidden. */
  isPriceNeeded?: boolean
  /** Gifts are entered beside the goods: always, or with this right. */
  gifts?: Right | 'always'
  /** Goods that are given anyway are entered as gifts, whatever the right says. */
  takesGifts?: boolean
  /** The way of selling can be chosen when goods are added, or only in the cart; the same of flavours. */
  types?: 'always' | 'inCart'
  flavours?: 'always' | 'inCart'
  /** Only the normal way and gifts are offered. */
  hasFewTypes?: boolean
  cause?: '退货原因' | '换货原因' | '借货原因'
  isCauseOptional?: boolean
  /** The user is told of a missing quantity first. */
  isCauseLast?: boolean
  /** Goods change hands without money. */
  isBarter?: boolean
  /** Goods that a customer has paid for at an order meeting. */
  isOwed?: boolean
  /** Goods that a supplier gives for prizes, as far as there are prizes left. */
  isPrize?: boolean
  hasDate?: boolean
  /** Any production date may be named, or only those in stock; otherwise the enterprise has decided. */
  hasFreeDate?: boolean
  hasStockDate?: boolean
  /** A date that is named brings along what lies of it. */
  hasStockByDate?: boolean
  /** The batch numbers of the goods are looked up, or one is entered for the line. */
  batch?: 'list' | 'entry'
  hasNoRemark?: boolean
  /** A line in the cart is changed on a page of its own. */
  isEditedApart?: boolean
  /** The server knows a saved line by an id, which a copy of it doesn't have. */
  hasLineIds?: boolean
  /** The cart tells how many lines it has, not how many goods. */
  countsLines?: boolean
  /** What its lines come to is for who may see costs, or as the enterprise wants it. */
  sums?: 'bought' | 'moved'
  /** Its lines don't say in which way their goods change hands. */
  hasNoTypes?: boolean
  /** A goods has one line: opened again, it goes on with what was entered. */
  hasOneLine?: boolean
  /** What was promised may be left out: its line stays, with nothing. */
  mayBeNothing?: boolean
  /** The buttons under a goods that is added. */
  buttons: readonly [cart: string, add: string]
}

const isDenied = (right: Right | undefined, rights: ClassicRights) => !!right && rights[right] === 'N'

/** Whether the prices of a line are only shown. */
export function isPriceFixed(line: ClassicLine, kind: ClassicKind, rights: ClassicRights): boolean {
  const right = line.isDelivery ? 'isUpdateDeliveryPrice' : kind.priceRight
  return (
    !!kind.hasLockedPrices ||
    line.isLargess === 'F' ||
    (!!kind.hasFixedPrices && isFree(line)) ||
    (line.isLargess === 'Z' && isDenied(right, rights))
  )
}

/** Whether gifts can be entered beside a goods: not with what is handed out for an agreement, nor at the door. */
export function hasGifts(line: ClassicLine, { gifts, takesGifts }: ClassicKind, rights: ClassicRights) {
  if (line.isLargess === 'L' && takesGifts) return true
  if (line.isLargess === 'F' || line.isDelivery) return false
  return !!gifts && (gifts === 'always' || rights[gifts] === 'Y')
}

type Stocked = Pick<ClassicLine, 'availableQtyFormat' | 'caronhandQtyFormat' | 'isDelivery'>
type Counted = Stocked & Pick<ClassicLine, 'orderMeetInvQtyFormat' | 'prizeQtyFormat' | 'unCashNum'>
type Fact = readonly [label: string, text: string]

/** The stock as the user may see it. Orders are delivered from a vehicle. */
export const stockFacts = (goods: Stocked, { stocks }: ClassicKind, rights: ClassicRights): Fact[] =>
  stocks.flatMap(([label, field, right]) => {
    const text = goods[field]
    const isHidden = isDenied(goods.isDelivery ? 'isAllowShowVehicleInv' : right, rights)
    return text ? [[label, isHidden ? '**' : text] as const] : []
  })

/** The same in words. */
export const stockTexts = (goods: Stocked, kind: ClassicKind, rights: ClassicRights) =>
  stockFacts(goods, kind, rights).map(([label, text]) => `${label}:${text}`)

/** How much there is of a goods: in stock, and for the customer to get. */
export const factsOf = (
  goods: Counted,
  kind: ClassicKind,
  rights: ClassicRights,
  { isInCart = false } = {},
): Fact[] => [
  ...(!kind.stockPlace || (isInCart && kind.stockPlace === 'cart') ? stockFacts(goods, kind, rights) : []),
  ...(
    [
      ['余货', goods.orderMeetInvQtyFormat],
      ['可用兑奖', goods.prizeQtyFormat],
      ['可兑付', goods.unCashNum && String(goods.unCashNum)],
    ] as const
  ).flatMap(([label, text]) => (text && text !== '0' ? [[label, text] as const] : [])),
]

/** Only the newest editions ask why goods come back, and only where the enterprise wants it. */
export const isCauseNeeded = (
  { cause, isCauseOptional }: ClassicKind,
  { isReturnReason, enterpriseVersion }: ClassicRights,
) => !!cause && !isCauseOptional && isReturnReason === 'Y' && Number(enterpriseVersion) > 101

/** How much the user sees of the money of these lines: their sums, and the price of each unit. */
export function moneySeen(
  { sums }: ClassicKind,
  { isShowMoveTotalAmt, isPrintMovePrice }: ClassicRights,
  maySeeCosts: boolean,
) {
  const hasSums = sums === 'bought' ? maySeeCosts : sums === 'moved' && isShowMoveTotalAmt === 'Y'
  return { hasSums, hasPrices: hasSums && (sums === 'bought' || isPrintMovePrice === 'Y') }
}

/** What is moved at its cost is a secret to some. */
export const isCostLine = ({ moneyType }: Pick<ClassicLine, 'moneyType'>) => moneyType === 'A'
