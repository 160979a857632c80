import { rereadGoods } from '@/api/saleEntry'
import { rereadVisitGoods } from '@/api/visitOrders'
import { useCustomerBill, type CustomerCart, type House } from '@/components/bill/entry/customerBill'
import type { BillLine } from '@/domain/bill/line'
import { amountsOf, linesOf, totalOf, unitCounts, type BillPart } from '@/domain/bill/parts'
import { ORDER_LINES } from './lines'

/** An unfinished order: all of its goods leave, or enter, one warehouse. */
export interface OrderCart extends CustomerCart {
  warehouseID?: string
  warehouseName?: string
  /** Whether the stock of the warehouse may fall below zero. */
  isOverInv?: string
  isOverOut?: string
  /** Of a saved order that is copied or edited. */
  remark?: string
  accessoryList?: { accessoryType?: string; picUrl?: string }[]
  discountAmt?: number | string
  paymentTypeDesc?: string
  /** The visit on which it is written. */
  shopSalesBillNo?: string
  saleItemList?: BillLine[]
  returnItemList?: BillLine[]
  exchangeItemList?: BillLine[]
  /** Of a back order. */
  itemList?: BillLine[]
  saleTotalAmt?: number
  returnTotalAmt?: number
  /** With its sign, and without. */
  totalAmtAll?: number
  totalAmt?: number
}

type OrderPart = BillPart & { billType: keyof typeof ORDER_LINES }

export const ORDER_PARTS = [
  { text: '销售', billType: 'XS', list: 'saleItemList' },
  { text: '退货', billType: 'XT', list: 'returnItemList' },
  { text: '换货', billType: 'XH', list: 'exchangeItemList' },
] as const satisfies readonly OrderPart[]
export const BACK_PARTS = [
  { text: '订还货', billType: 'DH', list: 'itemList' },
] as const satisfies readonly OrderPart[]

/** The menu of an order that is written during a visit; its customer is the visit's. */
export const ORDER_ON_VISIT = 93
export const BACK_ORDER_ON_VISIT = 99

export const orderPlace = (menuID: number) =>
  menuID === ORDER_ON_VISIT
    ? { record: 'inStorePromotion', drafts: 'inStorePromotionInfo', parts: ORDER_PARTS }
    : { record: 'promotionInfo', drafts: 'outStorePromotionInfo', parts: ORDER_PARTS }
export const BACK_PLACE = { drafts: 'orderMeetBackInfo', parts: BACK_PARTS }

function quantitiesOf(lines: readonly BillLine[]) {
  const { sal, mid, inv } = totalOf(lines).sums
  return { billSalQty: sal, billMedQty: mid, billInvQty: inv }
}

const FIELDS = {
  warehouseID: 'warehouseID',
  warehouseName: 'warehouseName',
  isOverOut: 'isOverOut',
  isOverInv: 'isOverInv',
}
const rulesOf = (billType: string) => ({
  kindOf: (part: OrderPart) => ORDER_LINES[part.billType],
  housesOf: (): [House] => [{ label: '仓库', missing: '请选择仓库', billType, fields: FIELDS }],
  isStockChecked,
})
export const isStockChecked = ({ isOverInv }: OrderCart, { billType }: Pick<OrderPart, 'billType'>) =>
  billType !== 'XT' && isOverInv !== 'Y'

export const useOrderCart = (menuID: number) =>
  useCustomerBill<OrderCart, OrderPart>({
    ...rulesOf('FX'),
    ...orderPlace(menuID),
    blank: { billType: 'FX' },
    notes: { remark: undefined, accessoryList: undefined, discountAmt: undefined },
    amountsOf: (cart) => ({
      ...unitCounts(cart, ORDER_PARTS),
      ...amountsOf(cart.saleItemList ?? [], cart.returnItemList ?? []),
      ...quantitiesOf(ORDER_PARTS.flatMap((part) => linesOf(cart, part))),
    }),
    reread: { goods: rereadVisitGoods },
  })

const withoutVisit = ({ shopSalesBillNo: _, ...cart }: OrderCart) => cart

export const useBackOrderCart = (menuID: number) =>
  useCustomerBill<OrderCart, OrderPart>({
    ...rulesOf('DH'),
    ...BACK_PLACE,
    blank: { billType: 'DH', billBackType: 'A', remark: '' },
    notes: { remark: '', accessoryList: [], discountAmt: undefined },
    amountsOf: ({ itemList = [] }) => ({
      totalAmt: totalOf(itemList).amount,
      ...quantitiesOf(itemList),
    }),
    // What was begun on a visit may be taken up when it is long over. Only a saved order stays with its own.
    opened: (cart) => (cart.billNo || menuID === BACK_ORDER_ON_VISIT ? cart : withoutVisit(cart)),
    kept: withoutVisit,
    reread: { goods: rereadGoods },
  })

/** Saved, an order waits for somebody to approve it; who may approve it does so at once. */
export const SAVE_WAYS = [
  { text: '保存', status: 'A', right: '12' },
  { text: '审核', status: 'B', right: '6' },
] as const
export const PRINT_RIGHT = '9'
