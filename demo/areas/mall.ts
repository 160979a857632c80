/*
 * Maps mall URLs to handlers that pass the call's user and input to `company.mall` and reshape
 * what comes back for the client. Orders go through one path for both the list and the detail
 * page: `rowOf` turns an order into a row and takes its sums from `amountsOf`. The listings filter
 * first and cut the page afterwards, so page numbers count matching entries.
 */
import { worth, type MallOrder } from '../company/mall.ts'
import { money } from '../company/money.ts'
import { idsIn, pageOf, search } from '../lists.ts'
import { anyone, inMall, Plain, type Area, type UserCall } from '../route.ts'

const MALL = '/mall/'
/** The mall counts its pages by other names. */
const paging = ({ pageNum, pageSize }: UserCall['body']) => ({ page: pageNum, size: pageSize })
/**
 * The text after the last slash: '/mall/order/detail/17' gives '17'. `split` returns at least one
 * part, so the result is a string even though its type allows undefined; some callers use `!` for
 * that reason.
 */
const lastPart = (path: string) => path.split('/').at(-1)

/** What was shipped counts once the order has left. */
function amountsOf({ items, freightAmount, discountAmount, status }: MallOrder) {
  const totalAmount = worth(items, ({ productPrice, productQuantity }) => productPrice * productQuantity)
  const deliveryAmount = worth(
    items,
    ({ deliveryPrice, deliveryQuantity }) => deliveryPrice * deliveryQuantity,
  )
  // With goods worth 100, freight 10 and discount 5, `sumAmount` is 105 in every status. If the
  // delivered goods are worth 80, `deliverySumAmount` is 85 in status 2 or 3 and 0 in the others.
  const isShipped = status === 2 || status === 3
  return {
    ...{ totalAmount, freightAmount, discountAmount, deliveryAmount },
    sumAmount: money(totalAmount + freightAmount - discountAmount),
    deliverySumAmount: isShipped ? money(deliveryAmount + freightAmount - discountAmount) : 0,
  }
}

const rowOf = (order: MallOrder) => ({
  ...{ id: order.id, orderSn: order.orderSn, status: order.status, orderItemList: order.items },
  ...amountsOf(order),
})

/**
 * All conditions must hold together. `status` has to be -1 to get every status; if it is left out
 * it becomes NaN, which equals no status, and the list stays empty.
 */
function ordersFor({ company, user, body }: UserCall) {
  // An order without a driver is tested as an empty text, thanks to the default value, so the
  // driver conditions need no check of their own.
  const finds = (text: unknown, value = '') => search(text)(value)
  return company.mall.ordersFor(user, Number(body.searchFrom) === 2).filter((order) => {
    // Days are compared as text, which works because year, month and day stand in that order. Both
    // ends are included; without an end date '9999' sorts after any day of an earlier year, so it
    // leaves the range open.
    const day = order.createTime.slice(0, 10)
    return (
      (Number(body.status) === -1 || order.status === Number(body.status)) &&
      (!body.memberId || order.memberId === String(body.memberId)) &&
      day >= (body.beginDate || '') &&
      day <= (body.endDate || '9999') &&
      finds(body.orderSn, order.orderSn) &&
      finds(body.driverName, order.driver?.driverName) &&
      finds(body.driverTelephone, order.driver?.driverTelephone) &&
      finds(body.licensePlateNumber, order.driver?.licensePlateNumber)
    )
  })
}

export default {
  [`${MALL}picture/*`]: anyone(
    ({ company, path }) => new Plain('image/svg+xml', company.mall.picture(lastPart(path)!)),
  ),
  [`${MALL}product/categoryTreeList`]: inMall(({ company }) => company.mall.categories),
  [`${MALL}product/search`]: inMall(({ company, query }) => ({
    list: pageOf(company.mall.search(query), paging(query)).map(({ product }) => product),
  })),
  [`${MALL}product/detail/*`]: inMall(({ company, path }) => {
    const { product, attributes, values, skus } = company.mall.article(lastPart(path))
    return {
      ...{ product, productAttributeList: attributes, productAttributeValueList: values, skuStockList: skus },
    }
  }),

  [`${MALL}cart/list`]: inMall(({ company, user }) => company.mall.cartOf(user)),
  [`${MALL}cart/add`]: inMall(({ company, user, body }) => company.mall.addToCart(user, body)),
  [`${MALL}cart/update/quantity`]: inMall(({ company, user, query }) =>
    company.mall.changeQuantity(user, query.id, Number(query.quantity)),
  ),
  [`${MALL}cart/delete`]: inMall(({ company, user, body }) =>
    company.mall.removeLines(user, company.mall.linesOf(user, idsIn(body.ids))),
  ),

  [`${MALL}order/generateConfirmOrder`]: inMall(({ company, user, body }) => {
    // The body is itself the list of ids here, not an object with fields, hence the cast. Nothing
    // checks its shape at this point.
    const { lines, total } = company.mall.priced(user, body as unknown as number[])
    return {
      memberReceiveAddressList: company.mall.memberOf(user).addresses,
      cartPromotionItemList: lines.map((line) => ({ ...line, saleType: 'A' })),
      calcAmount: { totalAmount: total, freightAmount: 0, discountAmount: 0 },
      ...{ prepayAmtBalance: 0, creditLimitBalance: 5000 },
    }
  }),
  [`${MALL}order/generateOrder`]: inMall(({ company, user, body }) =>
    company.mall.order(user, body.cartIds, body.memberReceiveAddressId),
  ),
  [`${MALL}order/confirmReceiveOrder`]: inMall(({ company, user, body }) =>
    company.mall.receive(user, body.orderId),
  ),
  [`${MALL}order/list`]: inMall((call) => ({
    list: pageOf(ordersFor(call), paging(call.body)).map(rowOf),
  })),
  [`${MALL}order/detail/*`]: inMall(({ company, user, path }) => {
    // An order without a driver adds no driver fields to the answer, since spreading undefined
    // yields nothing. The receiver's fields are renamed because the client expects them flat, with
    // a prefix.
    const order = company.mall.orderWith(user, lastPart(path))
    const { name, phoneNumber, province, city, region, detailAddress } = order.receiver
    return {
      ...rowOf(order),
      createTime: order.createTime,
      ...order.driver,
      ...{ receiverName: name, receiverPhone: phoneNumber, receiverProvince: province },
      ...{ receiverCity: city, receiverRegion: region, receiverDetailAddress: detailAddress },
    }
  }),

  [`${MALL}member/address/list`]: inMall(({ company, user }) => company.mall.memberOf(user).addresses),
  [`${MALL}member/address/add`]: inMall(({ company, user, body }) => company.mall.saveAddress(user, body)),
  [`${MALL}member/address/update/*`]: inMall(({ company, user, body, path }) =>
    company.mall.saveAddress(user, body, Number(lastPart(path))),
  ),
  [`${MALL}member/address/delete/*`]: inMall(({ company, user, path }) => {
    const member = company.mall.memberOf(user)
    // The filter compares by identity, so `addressOf` has to hand out the very object kept in
    // `member.addresses`; a copy would leave the list as it was. The member gets a new array, so
    // one read earlier does not change.
    const gone = company.mall.addressOf(user, lastPart(path))
    member.addresses = member.addresses.filter((address) => address !== gone)
  }),
  [`${MALL}member/address/*`]: inMall(({ company, user, path }) =>
    company.mall.addressOf(user, lastPart(path)),
  ),

  [`${MALL}sso/memberList`]: inMall(({ company, query }) => {
    // The matcher is built once for the whole member list, then applied to each member's `text`.
    const isFound = search(query.keyWords)
    return {
      list: pageOf(
        company.mall.memberList.filter(({ text }) => isFound(text)),
        paging(query),
      ),
    }
  }),
} satisfies Area
