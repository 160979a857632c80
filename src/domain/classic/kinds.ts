import type { ClassicKind, StockFigure } from './kind'

const SHOPPING = ['购物车', '加入购物车'] as const
const PICKING = ['已选商品', '添加商品'] as const
/** No cart waits for the goods. */
const HANDING_BACK = ['取消', '确定'] as const

const STOCK: StockFigure = ['库存', 'availableQtyFormat']
const VEHICLE_STOCK: StockFigure = ['库存', 'availableQtyFormat', 'isAllowShowVehicleInv']

/** What the tabs of a bill have in common, whichever business it belongs to. */
const SALE = {
  text: '销售',
  hasSets: true,
  hasFlavourEntry: true,
  isAddedAtOnce: true,
  hasPrices: true,
  priceLine: 'grade',
  isPriceNeeded: true,
  types: 'always',
  isStockChecked: true,
} as const
const RETURN = {
  text: '退货',
  isAddedAtOnce: true,
  hasPrices: true,
  priceLine: 'grade',
  types: 'inCart',
  cause: '退货原因',
} as const
const EXCHANGE = { text: '换货', cause: '换货原因', isStockChecked: true } as const
const OWED = { text: '还货', isOwed: true, hasFlavourEntry: true, isStockChecked: true } as const

/** Goods that leave a warehouse for what they once cost. */
const FROM_STOCK = {
  buttons: HANDING_BACK,
  hasPicture: true,
  isStockChecked: true,
  hasStockDate: true,
  hasPrices: true,
  hasLockedPrices: true,
  flavours: 'always',
} as const

/** Carts of the oldest kind. */
const APART = { isEditedApart: true, countsLines: true } as const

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
    {
      ...common,
      stocks: [VEHICLE_STOCK],
      history: 'taken',
      hasFixedPrices: true,
      takesGifts: true,
      hasMaterials: true,
    },
    { ...SALE, billType: 'XSD', cart: carts[0], priceRight: 'isUpdatePirce', gifts: 'isAllowGiveaway' },
    {
      ...RETURN,
      billType: 'XST',
      cart: carts[1],
      priceRight: 'isUpdateReturnPrice',
      gifts: 'isReturnAllowGiveaway',
      hasFewTypes: true,
      stockPlace: 'dates',
      batch: 'list',
      ...back,
    },
    { ...EXCHANGE, billType: 'CHD', cart: carts[2], isBarter: true },
    { ...OWED, billType: 'HHD', cart: carts[3], isBarter: true, gifts: 'always' },
  )

const PRIZE = { tab: 5, isPrize: true, gifts: undefined, head: undefined } as const

/** By business and tab. */
export const CLASSIC_KINDS = {
  vehicleSale: onTheSpot(
    { order: 0, cartLife: 'untilLogout', head: ['order', 'isOverOut'], flavours: 'always' },
    ['sale', 'reject', 'exchange', 'still'],
    { hasFreeDate: true },
  ),
  salesOrder: business(
    {
      order: 1,
      cart: 'orderList',
      head: ['wareHouse', 'isOverInv'],
      history: 'taken',
      hasFixedPrices: true,
      flavours: 'always',
      hasMaterials: true,
    },
    { ...SALE, billType: 'XSY', priceRight: 'isUpdateSalOrderPrice', gifts: 'isSalOrderAllowGiveaway' },
    {
      ...RETURN,
      billType: 'XTY',
      priceRight: 'isUpdateOrderReturnOrderPrice',
      gifts: 'isOrderReturnAllowGiveaway',
      history: 'shown',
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
      cartLife: 'waits',
      ...APART,
      sums: 'moved',
      hasNoTypes: true,
      head: ['allotInfo', 'isOverOut'],
      isStockChecked: true,
      buttons: PICKING,
    },
    {
      way: 1,
      stocks: [
        ['出', 'availableQtyFormat', 'isLookWare'],
        ['入', 'caronhandQtyFormat', 'isAllowShowVehicleInv'],
      ],
    },
    {
      way: 2,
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
      ...APART,
      sums: 'bought',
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
      ...APART,
      sums: 'bought',
      hasNoTypes: true,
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
    {
      order: 4,
      cart: 'cartList',
      cartLife: 'waits',
      ...APART,
      hasDate: false,
      takesGifts: true,
    },
    {
      ...SALE,
      text: '订货',
      stocks: [VEHICLE_STOCK],
      hasSets: false,
      hasFlavourEntry: false,
      isAddedAtOnce: false,
      priceLine: 'plain',
      types: undefined,
      isStockChecked: false,
      priceRight: 'isUpdateOrderMeetPrice',
      gifts: 'isOrderMeetAllowGiveaway',
    },
  ),
  /** Goods in place of a fee. */
  goodsFee: business(
    {
      order: 5,
      cart: 'storeList',
      cartLife: 'waits',
      ...APART,
      head: ['order', 'isOverOut'],
      buttons: PICKING,
    },
    { tab: 2, text: '费用', isStockChecked: true, stocks: [VEHICLE_STOCK] },
  ),
  directBill: onTheSpot({ order: 6, head: ['wareHouse', 'isOverOut'], flavours: 'inCart' }, [
    'billList',
    'billList',
    'billList',
    'billList',
  ]),
  lending: business(
    {
      order: 7,
      cart: 'borrowList',
      cartLife: 'waits',
      countsLines: true,
      hasMaterials: true,
      hasLineIds: true,
      hasPicture: true,
      flavours: 'always',
      hasFreeDate: true,
    },
    {
      text: '借货',
      hasPrices: true,
      cause: '借货原因',
      isCauseLast: true,
      isAddedAtOnce: true,
      stockPlace: 'cart',
    },
  ),
  /** What was lent goes back to its owner. */
  lentGoods: business({ order: 8, ...FROM_STOCK }, {}),
  /** What a customer is promised for a display, and what he gets of it. */
  agreementGoods: business(
    {
      ...{ order: 9, buttons: HANDING_BACK, hasPicture: true, stocks: [] },
      ...{ hasDate: false, hasPrices: true, hasNoRemark: true },
    },
    { hasOneLine: true },
  ),
  /** Chosen by him, or fixed by the agreement. */
  redeemedGoods: business(
    { order: 10, tab: 0, ...FROM_STOCK, hasNoRemark: true },
    {},
    { mayBeNothing: true },
  ),
  stockReport: business(
    { order: 11, stocks: [], buttons: HANDING_BACK, hasPicture: true, hasNoRemark: true },
    { tab: 3, flavours: 'always', hasFreeDate: true },
  ),
}

/** The kind for the numbers that a page was opened with; where several share them, the bill tells which one is meant. */
export const kindAt = (order: number, tab: number, bill: { billType?: string; way?: 1 | 2 } = {}) =>
  Object.values(CLASSIC_KINDS)
    .flat()
    .find(
      (kind) =>
        kind.order === order &&
        kind.tab === tab &&
        (!bill.billType || !kind.billType || kind.billType === bill.billType) &&
        (!bill.way || !kind.way || kind.way === bill.way),
    )

/** What a line may be, by the type of the bill that it is for. */
export const kindFor = (kinds: readonly ClassicKind[], billType: string) =>
  kinds.find((kind) => kind.billType === billType) ?? kinds[0]!
