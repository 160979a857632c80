/*
 * Talks to the online shop about goods, the cart, orders, addresses and members. An order starts
 * from the ids of cart lines: priceOrder tells what they cost and which addresses there are, then
 * placeOrder takes ids and the id of one address. The cart is changed by requests and no copy is
 * held here, so it has to be listed again to see a change. pageOf and rowsOf translate between the
 * app's paging and that of the shop.
 */
import { ask, askByGet, type RequestOptions } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { MallAnswer } from '@/domain/mall/goods'
import type { Paging } from '@/domain/paging'
import { askMessage, busy, busyWhole, firstPageBusy } from './calls'

/** The calls of the company's online shop. */

const MALL = '/mall/'
/**
 * For the calls that send their fields as a form: removing from the cart and confirming receipt.
 */
const form = { formEncoded: true }
/** The mall counts its pages by other names. */
const pageOf = ({ page, size }: Paging) => ({ pageNum: page, pageSize: size })
/**
 * Turns a missing or null list into an empty one. The answer itself must still be an object, as
 * null can't be destructured.
 */
const rowsOf = <R>({ list }: { list?: R[] | null }) => list ?? []

/**
 * Puts the prefix in front, so paths are given without a leading slash.
 */
const told = (path: string, data: object, options?: RequestOptions) => askMessage(MALL + path, data, options)

export interface Category {
  id: number | string
  name: string
  /**
   * A category can nest to any depth. Code that walks the tree has to accept both null and
   * undefined as the end of a branch.
   */
  children?: Category[] | null
}

/** A goods as the list shows it. */
export interface MallCard {
  id: string
  name: string
  subTitle?: string
  pic?: string
  price?: number
  originalPrice?: number
  sales?: number
  /** Goods of a sales activity. */
  activity_type?: 'seckill' | 'groupon' | null
  activity_discounts_tags?: string[] | null
}

export const listCategories = () => askByGet<Category[]>(`${MALL}product/categoryTreeList`)

/**
 * "recommand_status" is the key as it is sent, so its spelling can't be changed on this side
 * alone. Page 2 of 20 goods goes out as pageNum 2, pageSize 20.
 */
export const searchGoods = (
  query: { recommand_status: 0 | 1; productCategoryId?: Category['id'] },
  paging: Paging,
) =>
  askByGet<{ list?: MallCard[] }>(
    `${MALL}product/search`,
    { ...pageOf(paging), ...query },
    firstPageBusy(paging),
  ).then(rowsOf)

/**
 * Encoding keeps the id within one segment of the path: "a/b" becomes "a%2Fb". The caller decides
 * on the options here, unlike in the other calls for a single record.
 */
export const fetchGoods = (id: string, options?: RequestOptions) =>
  askByGet<MallAnswer>(`${MALL}product/detail/${encodeURIComponent(id)}`, {}, options)

/** What goes into the cart. */
export interface Wanted {
  productId: string
  quantity: number
  /** Empty for goods without a choice. */
  productSkuId: string
  productSkuCode: string
  productAttr: string
  price: number
  productPic?: string
  productName: string
  productSubTitle?: string
  productBrand?: string
}

export interface CartLine {
  /**
   * Of the line in the cart, not of the goods. Changing the quantity, removing and ordering go by
   * this number, so productId won't do there.
   */
  id: number
  productId: string
  productName: string
  productPic?: string
  /** JSON of what was chosen. */
  productAttr?: string
  price?: number
  quantity: number
  cart_type?: 'activity' | 'invalid' | ''
}

export const listCart = () => askByGet<CartLine[]>(`${MALL}cart/list`, {}, busy)
export const addToCart = (wanted: Wanted) => ask(`${MALL}cart/add`, wanted, busy)
export const changeQuantity = (id: number, quantity: number) =>
  askByGet(`${MALL}cart/update/quantity`, { id, quantity })
export const removeFromCart = (ids: readonly number[]) => ask(`${MALL}cart/delete`, { ids }, form)

export interface Address {
  id?: number | string
  name: string
  phoneNumber: string
  province: string
  city: string
  region: string
  detailAddress: string
  defaultStatus: 0 | 1
}

/**
 * Used both before and after ordering. It has two pairs of price and quantity, all optional, so
 * check which pair is filled before showing a sum.
 */
export interface OrderLine {
  id: number | string
  productPic?: string
  productName: string
  productAttr?: string
  /** "B" is a gift. */
  saleType?: string
  price?: number
  quantity?: number
  productPrice?: number
  productQuantity?: number
  /** 1 is still to be shipped, 2 and 3 have been. */
  deliveryStatus?: number
  deliveryPrice?: number
  deliveryQuantity?: number
}

/** Lines of the cart with what they cost, before they are ordered. */
export interface PricedOrder {
  memberReceiveAddressList?: Address[] | null
  cartPromotionItemList?: OrderLine[] | null
  calcAmount?: { totalAmount?: number } | null
  prepayAmtBalance?: number
  creditLimitBalance?: number
}

export interface MallOrder {
  id: string
  orderSn: string
  status: number
  createTime?: string
  orderItemList: OrderLine[]
  receiverName?: string
  receiverPhone?: string
  receiverProvince?: string
  receiverCity?: string
  receiverRegion?: string
  receiverDetailAddress?: string
  driverName?: string
  driverTelephone?: string
  licensePlateNumber?: string
  totalAmount?: number
  freightAmount?: number
  discountAmount?: number
  sumAmount?: number
  deliveryAmount?: number
  deliverySumAmount?: number
}

/**
 * The body is the bare array of ids, such as [4, 9], with no object around it.
 */
export const priceOrder = (cartIds: readonly number[]) =>
  ask<PricedOrder>(`${MALL}order/generateConfirmOrder`, cartIds, busy)
/**
 * payType is written after the spread, so the order passed in can't override it.
 */
export const placeOrder = (order: { cartIds: readonly number[]; memberReceiveAddressId: Address['id'] }) =>
  told('order/generateOrder', { ...order, payType: 0 }, busy)
export const fetchMallOrder = (id: string) =>
  askByGet<MallOrder>(`${MALL}order/detail/${encodeURIComponent(id)}`, {}, busy)
export const confirmReceipt = (orderId: string) => told('order/confirmReceiveOrder', { orderId }, form)

/** What a list of orders is narrowed down by. */
export interface OrderFilter {
  beginDate: string
  endDate: string
  memberId: string
  orderSn: string
  driverName: string
  driverTelephone: string
  licensePlateNumber: string
}

/**
 * Here too the paging comes last and wins over the query. The filter's text fields are all
 * required by the type, so one that isn't used still has to be given as a string.
 */
export const listMallOrders = (
  query: OrderFilter & { userTypeCode?: string; status: string; searchFrom: number },
  paging: Paging,
) =>
  ask<{ list?: MallOrder[] }>(
    `${MALL}order/list`,
    { ...query, ...pageOf(paging) },
    firstPageBusy(paging),
  ).then(rowsOf)

const ADDRESS = `${MALL}member/address/`
export const listAddresses = () => askByGet<Address[]>(`${ADDRESS}list`, {}, busy)
export const fetchAddress = (id: string) => askByGet<Address>(ADDRESS + encodeURIComponent(id), {}, busyWhole)
/**
 * Only an undefined id means a new address; 0 or an empty string would count as an existing one.
 * An address with id 12 goes to "update/12", and the whole address, id included, is sent as the
 * body.
 */
export const saveAddress = (address: Address) =>
  ask(address.id === undefined ? `${ADDRESS}add` : `${ADDRESS}update/${address.id}`, address, busy)
export const deleteAddress = (id: string) => ask(`${ADDRESS}delete/${encodeURIComponent(id)}`, {}, busy)

/**
 * The members come back as choices, ready for a list to pick from, one page at a time.
 */
export const listMembers = (query: { keyWords: string; userTypeCode?: string }, paging: Paging) =>
  askByGet<{ list?: Choice[] }>(
    `${MALL}sso/memberList`,
    { ...query, ...pageOf(paging) },
    firstPageBusy(paging),
  ).then(rowsOf)
