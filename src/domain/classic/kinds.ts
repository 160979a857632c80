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
type StockFigure = readonly [label: string, field: 'availableQtyFormat' | 'caronhandQtyFormat', right?: Right]

/**
 * What makes the lines of one kind of bill differ from others. Goods lists, carts and pickers read it; they know
 * neither bill types nor numbers.
 */
export interface ClassicKind {
  /** The numbers by which the choosers of a line know the business, and the tab of its lines there. */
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
  stocks: readonly StockFigure[]
  /** Quantities stand with their prices. */
  hasPrices?: boolean
  /** The prices are told once more in a line, with the name of their grade where there are grades. */
  priceLine?: 'plain' | 'grade'
  /** The right to change the prices of normal lines. */
  priceRight?: Right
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
  /** Goods that a customer has paid for at an order meeting. */
  isOwed?: boolean
  /** Goods that a supplier gives for prizes, as far as there are prizes left. */
  isPrize?: boolean
  hasDate?: boolean
  /** Any production date may be named, not only those in stock. */
  hasFreeDate?: boolean
  /** A date that is named brings along what lies of it. */
  hasStockByDate?: boolean
  /** The batch numbers of the goods are looked up, or one is entered for the line. */
  batch?: 'list' | 'entry'
  /** The goods are only reported: no cart waits for them, and an entry can be taken back. */
  isReport?: boolean
  /** The buttons under a goods that is added. */
  buttons: readonly [cart: string, add: string]
}

const SHOPPING = ['购物车', '加入购物车'] as const
const PICKING = ['已选商品', '添加商品'] as const

const STOCK: StockFigure = ['库存', 'availableQtyFormat']
const VEHICLE_STOCK: StockFigure = ['库存', 'availableQtyFormat', 'isAllowShowVehicleInv']

/** What the tabs of a bill have in common, whichever business it belongs to. */
const SALE = {
  text: '销售',
  hasPrices: true,
  priceLine: 'grade',
  isPriceNeeded: true,
  types: 'always',
  isStockChecked: true,
} as const
const RETURN = {
  text: '退货',
  hasPrices: true,
  priceLine: 'grade',
  types: 'inCart',
  cause: '退货原因',
} as const
const EXCHANGE = { text: '换货', cause: '换货原因', isStockChecked: true } as const
const OWED = { text: '还货', isOwed: true, isStockChecked: true } as const

type Columns = Partial<ClassicKind>

/** The tabs of one business; they are numbered in their order unless they say otherwise. */
const business = (common: Columns & { order: number }, ...tabs: Columns[]): ClassicKind[] =>
  tabs.map((own, tab) => ({
    tab,
    text: '',
    buttons: SHOPPING,
    hasDate: true,
    stocks: [STOCK],
    ...common,
    ...own,
  }))

/** Goods that change hands in the shop. Those that come back say nothing about the stock. */
const onTheSpot = (common: Columns & { order: number }, carts: readonly string[], back: Columns = {}) =>
  business(
    { ...common, stocks: [VEHICLE_STOCK], hasFixedPrices: true, takesGifts: true },
    { ...SALE, billType: 'XSD', cart: carts[0], priceRight: 'isUpdatePirce', gifts: 'isAllowGiveaway' },
    {
      ...RETURN,
      billType: 'XST',
      cart: carts[1],
      priceRight: 'isUpdateReturnPrice',
      gifts: 'isReturnAllowGiveaway',
      hasFewTypes: true,
      stocks: [],
      batch: 'list',
      ...back,
    },
    { ...EXCHANGE, billType: 'CHD', cart: carts[2] },
    { ...OWED, billType: 'HHD', cart: carts[3], gifts: 'always' },
  )

const PRIZE = { tab: 5, isPrize: true, gifts: undefined, head: undefined } as const

/** By business and tab. */
export const CLASSIC_KINDS = {
  vehicleSale: onTheSpot(
    { order: 0, head: ['order', 'isOverOut'], flavours: 'always' },
    ['sale', 'reject', 'exchange', 'still'],
    { hasFreeDate: true },
  ),
  salesOrder: business(
    {
      order: 1,
      cart: 'orderList',
      head: ['wareHouse', 'isOverInv'],
      hasFixedPrices: true,
      flavours: 'always',
    },
    { ...SALE, billType: 'XSY', priceRight: 'isUpdateSalOrderPrice', gifts: 'isSalOrderAllowGiveaway' },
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
  /** Into a vehicle, and back from it. */
  transfer: business(
    {
      order: 2,
      tab: 3,
      text: '调拨',
      billType: 'DBD',
      cart: 'allocationList',
      head: ['allotInfo', 'isOverOut'],
      isStockChecked: true,
      buttons: PICKING,
    },
    {
      stocks: [
        ['出', 'availableQtyFormat', 'isLookWare'],
        ['入', 'caronhandQtyFormat', 'isAllowShowVehicleInv'],
      ],
    },
    {
      stocks: [
        ['出', 'availableQtyFormat', 'isAllowShowVehicleInv'],
        ['入', 'caronhandQtyFormat', 'isLookWare'],
      ],
    },
  ),
  /** With prices, for who may not see what goods cost, and prizes. */
  purchase: business(
    {
      order: 3,
      text: '采购',
      billType: 'CGD',
      cart: 'purchaseStockList',
      types: 'always',
      hasFewTypes: true,
      gifts: 'always',
      hasFreeDate: true,
      hasStockByDate: true,
      batch: 'entry',
    },
    { hasPrices: true },
    { tab: 3 },
    PRIZE,
  ),
  purchaseReturn: business(
    {
      order: 3,
      text: '采购退货',
      billType: 'CGT',
      cart: 'purchaseReturnList',
      head: ['purchaseInfo', 'isOverOut'],
      gifts: 'always',
      cause: '退货原因',
      isCauseOptional: true,
      isStockChecked: true,
    },
    { tab: 1, hasPrices: true, isStockChecked: false },
    { tab: 3 },
    PRIZE,
  ),
  orderMeeting: business(
    { order: 4, cart: 'cartList', hasDate: false, takesGifts: true },
    {
      ...SALE,
      priceLine: 'plain',
      types: undefined,
      isStockChecked: false,
      priceRight: 'isUpdateOrderMeetPrice',
      gifts: 'isOrderMeetAllowGiveaway',
    },
  ),
  /** Goods in place of a fee. */
  goodsFee: business(
    { order: 5, cart: 'storeList', head: ['order', 'isOverOut'], buttons: PICKING },
    { tab: 2, text: '费用', isStockChecked: true, stocks: [VEHICLE_STOCK] },
  ),
  directBill: onTheSpot({ order: 6, head: ['wareHouse', 'isOverOut'], flavours: 'inCart' }, [
    'billList',
    'billList',
    'billList',
    'billList',
  ]),
  lending: business(
    { order: 7, cart: 'borrowList', flavours: 'inCart', hasFreeDate: true },
    { text: '借货', hasPrices: true, cause: '借货原因', isCauseOptional: true },
  ),
  /** What was lent comes back, or goes out again. */
  lentGoods: business(
    { order: 8, isStockChecked: true },
    { head: ['borrowInfo', 'isOverOut'] },
    { head: ['borrowInfo', 'isOverInv'] },
  ),
  agreementGoods: business({ order: 9, stocks: [] }, {}),
  redeemedGoods: business(
    { order: 10, isStockChecked: true },
    { head: ['contractInfo', 'isOverOut'] },
    { head: ['contractInfo', 'isOverInv'] },
  ),
  stockReport: business(
    { order: 11, stocks: [], buttons: ['取消', '确定'], isReport: true },
    { tab: 3, flavours: 'always', hasFreeDate: true },
  ),
}

/** What a line may be, by the type of the bill that it is for. */
export const kindFor = (kinds: readonly ClassicKind[], billType: string) =>
  kinds.find((kind) => kind.billType === billType) ?? kinds[0]!

const isDenied = (right: Right | undefined, rights: ClassicRights) => !!right && rights[right] === 'N'

/** Whether the prices of a line are only shown. */
export function isPriceFixed(line: ClassicLine, kind: ClassicKind, rights: ClassicRights): boolean {
  const right = line.isDelivery ? 'isUpdateDeliveryPrice' : kind.priceRight
  return (
    (!!kind.hasFixedPrices && String(line.priceRatio) === '0') ||
    (line.isLargess === 'Z' && isDenied(right, rights))
  )
}

/** Whether gifts can be entered beside a goods. What is handed out for an agreement brings none. */
export function hasGifts(line: ClassicLine, { gifts, takesGifts }: ClassicKind, rights: ClassicRights) {
  if (line.isLargess === 'L' && takesGifts) return true
  return line.isLargess !== 'F' && !!gifts && (gifts === 'always' || rights[gifts] === 'Y')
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

/** How much there is of a goods: in stock, and for the customer to get. */
export const factsOf = (goods: Counted, kind: ClassicKind, rights: ClassicRights): Fact[] => [
  ...stockFacts(goods, kind, rights),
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
