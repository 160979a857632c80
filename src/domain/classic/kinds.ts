import type { PriceRights } from '@/domain/bill/prices'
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
  isAllowShowVehicleInv?: string
  isEnableProductDate?: string
  isReturnReason?: string
  enterpriseVersion?: number | string
}

type Right = keyof ClassicRights

/**
 * What makes the lines of one kind of bill differ from others. Goods lists, carts and pickers read it; they know
 * neither bill types nor the numbers below.
 */
export interface ClassicKind {
  /** The number by which the pages and the server know the business, and the tab of the lines there. */
  order: number
  tab: number
  billType?: string
  /** What is done with the goods, in a word. */
  text: string
  /** The key under which the unfinished bill lies. */
  cart?: string
  /** The record of how the bill was begun, and its switch that lets lines exceed the stock. */
  head?: readonly [key: string, overStock: 'isOverOut' | 'isOverInv']
  /** Without it the stock sets no limit. */
  isStockChecked?: boolean
  /** Goods that come back say nothing about the stock. */
  hidesStock?: boolean
  /** The stock is that of a vehicle, which some users may not see. */
  isVehicleStock?: boolean
  /** Quantities stand with their prices. */
  hasPrices?: boolean
  /** The right to change the prices of normal lines. */
  priceRight?: Right
  /** The server may fix the prices of a goods. */
  hasFixedPrices?: boolean
  /** Gifts are entered beside the goods: always, or with this right. */
  gifts?: Right | 'always'
  /** Goods that are given anyway are entered as gifts, whatever the right says. */
  takesGifts?: boolean
  /** The way of selling can be chosen when goods are added, or only in the cart. */
  types?: 'always' | 'inCart'
  /** Only the normal way and gifts are offered. */
  hasFewTypes?: boolean
  cause?: '退货原因' | '换货原因' | '借货原因'
  isCauseOptional?: boolean
  /** Goods that a customer has paid for at an order meeting. */
  isOwed?: boolean
  hasDate?: boolean
  /** Any production date may be named, not only those in stock. */
  hasFreeDate?: boolean
  /** A price of 0 may be forbidden. */
  isPriceNeeded?: boolean
  /** The batch numbers of the goods can be looked up. */
  hasBatches?: boolean
  /** The buttons under a goods that is added. */
  buttons: readonly [cart: string, add: string]
}

const SHOPPING = ['购物车', '加入购物车'] as const

const SALE = { text: '销售', hasPrices: true, types: 'always', isStockChecked: true } as const
const RETURN = { text: '退货', hasPrices: true, types: 'inCart', cause: '退货原因' } as const
const EXCHANGE = { text: '换货', cause: '换货原因', isStockChecked: true } as const
const OWED = { text: '还货', isOwed: true, isStockChecked: true } as const

/** The tabs of one business, each with what it has in common with the others. */
const business = (common: Partial<ClassicKind> & { order: number }, ...tabs: object[]) =>
  tabs.map((own, tab) => ({ tab, buttons: SHOPPING, hasDate: true, ...common, ...own }) as ClassicKind)

const onTheSpot = (common: { order: number; head: ClassicKind['head'] }, carts: readonly string[]) =>
  business(
    { ...common, isVehicleStock: true, hasFixedPrices: true, takesGifts: true },
    {
      ...SALE,
      billType: 'XSD',
      cart: carts[0],
      priceRight: 'isUpdatePirce',
      gifts: 'isAllowGiveaway',
      isPriceNeeded: true,
    },
    {
      ...RETURN,
      billType: 'XST',
      cart: carts[1],
      priceRight: 'isUpdateReturnPrice',
      gifts: 'isReturnAllowGiveaway',
      hasFewTypes: true,
      hidesStock: true,
      hasBatches: true,
    },
    { ...EXCHANGE, billType: 'CHD', cart: carts[2] },
    { ...OWED, billType: 'HHD', cart: carts[3], gifts: 'always' },
  )

/** By business and tab. */
export const CLASSIC_KINDS = {
  vehicleSale: onTheSpot({ order: 0, head: ['order', 'isOverOut'] }, ['sale', 'reject', 'exchange', 'still']),
  salesOrder: business(
    {
      order: 1,
      cart: 'orderList',
      head: ['wareHouse', 'isOverInv'],
      hasFixedPrices: true,
    },
    {
      ...SALE,
      billType: 'XSY',
      priceRight: 'isUpdateSalOrderPrice',
      gifts: 'isSalOrderAllowGiveaway',
      isPriceNeeded: true,
    },
    {
      ...RETURN,
      billType: 'XTY',
      priceRight: 'isUpdateOrderReturnOrderPrice',
      gifts: 'isOrderReturnAllowGiveaway',
      hasFreeDate: true,
    },
    { ...EXCHANGE, billType: 'CHDD' },
    { ...OWED, billType: 'HDD', takesGifts: true },
  ),
  directBill: onTheSpot({ order: 6, head: ['wareHouse', 'isOverOut'] }, [
    'billList',
    'billList',
    'billList',
    'billList',
  ]),
}

/** What a line may be, by the type of the bill that it is for. */
export const kindFor = (kinds: readonly ClassicKind[], billType: string) =>
  kinds.find((kind) => kind.billType === billType) ?? kinds[0]!

const isAllowed = (right: Right | undefined, rights: ClassicRights) => !right || rights[right] !== 'N'

/** Whether the prices of a line are only shown. */
export function isPriceFixed(line: ClassicLine, kind: ClassicKind, rights: ClassicRights): boolean {
  if (line.isDelivery)
    return (
      String(line.priceRatio) === '0' ||
      (line.isLargess === 'Z' && !isAllowed('isUpdateDeliveryPrice', rights))
    )
  return (
    (!!kind.hasFixedPrices && String(line.priceRatio) === '0') ||
    (line.isLargess === 'Z' && !isAllowed(kind.priceRight, rights))
  )
}

/** Whether gifts can be entered beside a goods. What is handed out for an agreement brings none. */
export function hasGifts(line: ClassicLine, { gifts, takesGifts }: ClassicKind, rights: ClassicRights) {
  if (line.isLargess === 'L' && takesGifts) return true
  return line.isLargess !== 'F' && !!gifts && (gifts === 'always' || rights[gifts] === 'Y')
}

/** The stock as the user may see it; nothing where it doesn't matter. */
export function stockText(
  { availableQtyFormat, isDelivery }: Pick<ClassicLine, 'availableQtyFormat' | 'isDelivery'>,
  { hidesStock, isVehicleStock }: ClassicKind,
  { isAllowShowVehicleInv }: ClassicRights,
): string {
  if (hidesStock || !availableQtyFormat) return ''
  return (isVehicleStock || isDelivery) && isAllowShowVehicleInv === 'N' ? '**' : availableQtyFormat
}

/** Only the newest editions ask why goods come back, and only where the enterprise wants it. */
export const isCauseNeeded = (
  { cause, isCauseOptional }: ClassicKind,
  { isReturnReason, enterpriseVersion }: ClassicRights,
) => !!cause && !isCauseOptional && isReturnReason === 'Y' && Number(enterpriseVersion) > 101
