/*
 * Runs an online shop in memory: its articles are drawn once from the company's goods, and carts,
 * addresses and orders are kept for each member. A purchase goes from the cart through pricing and
 * stock checks to an order, and the buyer's confirmation ends an order that is on its way. Callers
 * pass ids of unknown type, so lookups mostly compare them as strings, and what can't be done is
 * thrown as a Refusal before anything is changed. Bills marked as mall orders in the company's
 * book are translated into the same order shape on each request, so that sellers see both kinds in
 * one list.
 */
import dayjs from 'dayjs'
import { toFixedRe } from '../../src/domain/rounding.ts'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { smallestUnits, type Bill } from './book.ts'
import type { Goods } from './goods.ts'
import { money, sum } from './money.ts'
import type { Staff } from './people.ts'

/**
 * Ids are derived from the article's position: article 3 has 31, 32 and 33 for its choices and 39
 * for what is told. Up to nine numbers fit before the next article's begin.
 */
interface Attribute {
  id: number
  name: string
  /** 0 is chosen by the buyer, 1 is told in the table. */
  type: 0 | 1
  /**
   * The values to choose from, joined by commas; empty for an attribute that is only told, whose
   * value is in the article's `values`.
   */
  inputList: string
}

/** One thing that can be bought: a full choice of the attributes, or the goods itself. */
interface Sku {
  id: string
  productId: string
  skuCode: string
  price: number
  /**
   * Goes down when an order is placed, not when something is put into a cart.
   */
  stock: number
  /** JSON of the chosen values. */
  spData: string
}

/**
 * Made once in the constructor. Its position in `articles` decides its choices, stock, activity
 * and whether it has lapsed, so another selection of goods changes all of these.
 */
interface Article {
  goods: Goods
  isRecommended: boolean
  product: Record<string, unknown> & { id: string; name: string; price: number; stock: number; pic: string }
  attributes: Attribute[]
  values: { productAttributeId: number; value: string }[]
  /**
   * Has at least one entry: goods without choices get a single one with an empty `spData`.
   */
  skus: Sku[]
  isLapsed: boolean
}

interface CartLine {
  id: number
  productId: string
  /**
   * Empty when the buyer named none, which `skuOf` accepts only for goods without choices.
   */
  productSkuId: string
  quantity: number
}

export interface Address {
  id: number
  name: string
  phoneNumber: string
  province: string
  city: string
  region: string
  detailAddress: string
  /**
   * At most one address of a member has 1; `saveAddress` clears the others before it sets a new
   * one.
   */
  defaultStatus: 0 | 1
}

interface OrderItem {
  id: string
  productPic: string
  productName: string
  /**
   * The chosen values as the JSON of `spData`, or empty if there was nothing to choose.
   */
  productAttr: string
  saleType: string
  productPrice: number
  productQuantity: number
  /** 1 is still to be shipped, 2 and 3 have been. */
  deliveryStatus: 1 | 2 | 3
  deliveryPrice: number
  deliveryQuantity: number
}

export interface MallOrder {
  id: string
  orderSn: string
  /**
   * The id of a staff member for the shop's own orders, a customerID for those that come from the
   * book.
   */
  memberId: string
  createTime: string
  /** 0 to be reviewed, 1 to be shipped, 2 shipped, 3 done, 4 closed, 5 void. */
  status: 0 | 1 | 2 | 3 | 4 | 5
  receiver: Omit<Address, 'id' | 'defaultStatus'>
  /**
   * Present once the goods have left, so with status 2 or 3.
   */
  driver?: { driverName: string; driverTelephone: string; licensePlateNumber: string }
  items: OrderItem[]
  freightAmount: number
  discountAmount: number
}

/** What one member has: nobody sees another one's. */
interface Member {
  cart: CartLine[]
  addresses: Address[]
}

/**
 * Articles take these from the top, so the order matters: one set gives 3 choices, two give 3 × 3
 * = 9 and three give 3 × 3 × 2 = 18.
 */
const SPECS: [name: string, values: string][] = [
  ['颜色', '红色,蓝色,金色'],
  ['规格', '标准装,家庭装,礼盒装'],
  ['口味', '原味,清爽'],
]
const GROUNDS = ['#0073df', '#1bb3a1', '#f7792a', '#8a63d2', '#d6456b']

/** Where the drawn picture of some goods lies; an address with a comma would be two in a list of pictures. */
const pictureOf = (at: number, type: number) => `/mall/picture/${at % GROUNDS.length}-${type}.svg`

const OFFICE = { province: '福建省', city: '厦门市', region: '思明区' }
/** Rounded as the cart rounds it: half a piece may cost half a cent. */
export const worth = <T>(lines: readonly T[], amountOf: (line: T) => number) =>
  toFixedRe(lines.reduce((total, line) => total + amountOf(line), 0))

/**
 * Text of nothing but spaces counts as missing.
 */
const isWhole = (address: Partial<Address>) =>
  [
    address.name,
    address.phoneNumber,
    address.province,
    address.city,
    address.region,
    address.detailAddress,
  ].every((text) => String(text ?? '').trim())

/** The company's own online shop, where staff and customers order. */
export class Mall {
  readonly articles: Article[]
  /**
   * The position of a name is used twice: in the picture's address and, plus one, as the
   * category's id.
   */
  private readonly types: string[]
  /**
   * The latest first, since `write` puts new ones in front; a buyer's list relies on this and
   * isn't sorted again.
   */
  private readonly orders: MallOrder[] = []
  private readonly members = new Map<string, Member>()
  /**
   * The last number given out. Cart lines, addresses and orders share it, so no two of them have
   * the same number.
   */
  private count = 0

  constructor(private readonly company: Company) {
    // `at` is the position among all goods, before disabled ones are dropped: a disabled one at a
    // multiple of 25 leaves a gap and isn't replaced by its neighbour.
    const range = company.goods
      .filter(({ isEnabled }, at) => isEnabled === 'Y' && at % 25 === 0)
      .slice(0, 200)
    // Must come before the articles, which look up their type here for their pictures.
    this.types = [...new Set(range.map(({ typeName }) => typeName))]
    this.articles = range.map((goods, at) => this.articleOf(goods, at))
    // Needs the finished articles: the past orders use positions 0 to 20, and a new member's cart
    // uses position 6.
    this.begin()
  }

  private articleOf(goods: Goods, at: number): Article {
    const { itemID: id, itemName: name, itemSpec, typeName, brandName } = goods
    // Goods with a price of 0 are sold for 36, so that nothing here is free.
    const price = money(goods.salUnitPrice || 36)
    // Positions 1, 5 and 9 get one set of choices, 3 gets three, 7 gets two, and even positions
    // get none. The pattern repeats after twelve.
    const specs = SPECS.slice(0, at % 4 === 1 ? 1 : at % 12 === 3 ? 3 : at % 12 === 7 ? 2 : 0)
    // Each set multiplies the rows found so far by its values. Starting with one empty row, rather
    // than none, is what gives goods without choices their single sku.
    const choices = specs.reduce<string[][]>(
      (found, [, values]) => found.flatMap((row) => values.split(',').map((value) => [...row, value])),
      [[]],
    )
    // Goods with choices have some that are sold out: article 1 has 21, 0 and 35 of its three
    // rows. Goods without choices have between 20 and 69.
    const stockOf = (row: number) => (specs.length && (row + at) % 4 === 2 ? 0 : 20 + ((row * 7 + at) % 50))
    const skus = choices.map((values, row) => ({
      id: `${id}${String(row).padStart(2, '0')}`,
      productId: id,
      skuCode: `${goods.itemCode}-${row + 1}`,
      price: money(price + row * 2),
      stock: stockOf(row),
      spData: values.length ? JSON.stringify(values.map((value, of) => ({ key: specs[of]![0], value }))) : '',
    }))
    // Both positions are even, so these goods have no choices; `priced` makes sure that they are
    // bought alone.
    const activity = at === 2 ? 'seckill' : at === 4 ? 'groupon' : undefined
    return {
      goods,
      isRecommended: at % 6 === 0,
      product: {
        ...{ id, name, price, brandName },
        subTitle: `${itemSpec}，整${goods.salUnitName}发货`,
        pic: pictureOf(at, this.types.indexOf(typeName)),
        albumPics: pictureOf(at + 1, this.types.indexOf(typeName)),
        originalPrice: money(price * 1.2),
        sales: (at * 37) % 900,
        stock: sum(skus, ({ stock }) => stock),
        detailMobileHtml: `<p>${name}</p><p>每${goods.salUnitName}${goods.salUnitConversion}${goods.invUnitName}，当日订货，次日送达。</p>`,
        ...(activity && {
          activity_type: activity,
          activity_discounts_tags: activity === 'seckill' ? ['限时特价', '每单限购5件'] : ['三人成团'],
          activity: { rules: { limit_buy: activity === 'seckill' ? 5 : 0 } },
        }),
      },
      attributes: [
        ...specs.map(([spec, inputList], of) => ({
          id: at * 10 + of + 1,
          name: spec,
          type: 0 as const,
          inputList,
        })),
        { id: at * 10 + 9, name: '保质期', type: 1, inputList: '' },
      ],
      values: [{ productAttributeId: at * 10 + 9, value: '12个月' }],
      skus,
      isLapsed: at === 6,
    }
  }

  picture(name: string): string {
    // Takes apart what `pictureOf` has put together. parseInt stops at the first character that is
    // no digit, so `3-2.svg` still gives 3 and 2.
    const [ground, type] = name.split('-').map((part) => parseInt(part, 10))
    // An unknown type gives a picture without text, as an unknown ground gives the first colour.
    // Longer names get smaller letters: 27 for two characters, 9 for six.
    const text = this.types[type!] ?? ''
    return `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 200 200">
<path fill="${GROUNDS[ground!] ?? GROUNDS[0]}" d="M0 0h200v200H0z"/>
<path fill="#fff" opacity=".9" d="M82 34h36v22l14 20v86a8 8 0 0 1-8 8H76a8 8 0 0 1-8-8V76l14-20z"/>
<text x="100" y="122" font-size="${54 / Math.max(2, text.length)}" text-anchor="middle" font-family="sans-serif">${text}</text></svg>`
  }

  /** The big categories with the small ones that have goods here. */
  get categories() {
    return this.types.map((name, at) => {
      // Collected from the articles, not from all goods, so no category is empty; lapsed articles
      // count too.
      const small = new Set(
        this.articles.flatMap(({ goods }) => (goods.typeName === name ? [goods.smallTypeName] : [])),
      )
      // Ids follow from positions, so they stay the same from call to call: the second category is
      // 2, and its small ones begin at 200.
      return {
        id: at + 1,
        name,
        children: [...small].map((text, of) => ({ id: (at + 1) * 100 + of, name: text })),
      }
    })
  }

  /** Those on sale, of one small category if there is one. */
  search({ recommand_status, productCategoryId }: Record<string, unknown>) {
    const children = this.categories.flatMap((category) =>
      category.children.map((child) => ({ ...child, category })),
    )
    // An id that belongs to no small category leaves `wanted` undefined, and the search isn't
    // narrowed.
    const wanted = children.find(({ id }) => String(id) === String(productCategoryId))
    // The big category is compared as well, because two of them may have small ones of the same
    // name.
    return this.articles.filter(
      ({ goods, isRecommended, isLapsed }) =>
        !isLapsed &&
        (Number(recommand_status) !== 1 || isRecommended) &&
        (!wanted || (goods.smallTypeName === wanted.name && goods.typeName === wanted.category.name)),
    )
  }

  article(id: unknown): Article {
    // Lapsed articles are found too: carts that still hold them must be able to show them.
    const found = this.articles.find(({ product }) => product.id === String(id))
    if (!found) throw new Refusal('该商品已不存在', 500)
    return found
  }

  memberOf({ id, userName, phone }: Pick<Staff, 'id' | 'userName' | 'phone'>): Member {
    // A member is made when first asked for, with one cart line and a default address, and is the
    // same object from then on. Callers change it in place.
    let member = this.members.get(id)
    if (!member) {
      const address = { ...OFFICE, detailAddress: '湖滨南路88号鹭岛食品一楼前台', phoneNumber: phone }
      // A line whose goods are no longer sold.
      const { product, skus } = this.articles[6]!
      // Article 6 is the lapsed one. `cartOf` marks this line as invalid, and `priced` refuses it.
      member = {
        cart: [{ id: ++this.count, productId: product.id, productSkuId: skus[0]!.id, quantity: 2 }],
        addresses: [{ id: ++this.count, name: userName, ...address, defaultStatus: 1 }],
      }
      this.members.set(id, member)
    }
    return member
  }

  private skuOf({ productId, productSkuId }: Pick<CartLine, 'productId' | 'productSkuId'>): Sku {
    const { skus } = this.article(productId)
    // Without a sku id the first one is taken for now; the next line refuses that where there is a
    // choice to make.
    const sku = productSkuId ? skus.find(({ id }) => id === productSkuId) : skus[0]
    if (!sku || (!productSkuId && sku.spData)) throw new Refusal('请选择规格', 500)
    return sku
  }

  private check(line: Omit<CartLine, 'id'>) {
    // Written as a negation so that NaN, which a missing or unreadable quantity becomes, is
    // refused along with 0 and less.
    if (!(line.quantity > 0)) throw new Refusal('数量必须大于0', 500)
    if (line.quantity > this.skuOf(line).stock)
      throw new Refusal(`库存不足：${this.article(line.productId).product.name}`, 500)
  }

  cartOf(user: Staff) {
    // Gives copies with price and texts looked up afresh. Changing them doesn't change the cart;
    // use `linesOf` for that.
    return this.memberOf(user).cart.map((line) => {
      const { product, isLapsed } = this.article(line.productId)
      const { price, spData } = this.skuOf(line)
      return {
        ...line,
        productName: product.name,
        productPic: product.pic,
        productAttr: spData,
        price,
        cart_type: isLapsed ? 'invalid' : product.activity_type ? 'activity' : '',
      }
    })
  }

  addToCart(user: Staff, { productId, productSkuId, quantity }: Record<string, unknown>) {
    const { cart } = this.memberOf(user)
    const wanted = {
      productId: String(productId),
      productSkuId: String(productSkuId ?? ''),
      quantity: Number(quantity),
    }
    const same = cart.find(
      (line) => line.productId === wanted.productId && line.productSkuId === wanted.productSkuId,
    )
    // What is already in the cart counts: 3 there and 2 more are checked against the stock as 5.
    // The cart is touched only after the check.
    const line = { ...wanted, quantity: money(wanted.quantity + (same?.quantity ?? 0)) }
    this.check(line)
    if (same) same.quantity = line.quantity
    else cart.unshift({ id: ++this.count, ...line })
  }

  changeQuantity(user: Staff, id: unknown, quantity: number) {
    const line = this.linesOf(user, [id])[0]!
    // The new quantity replaces the old one instead of adding to it; when it is refused, the line
    // keeps what it had.
    this.check({ ...line, quantity })
    line.quantity = quantity
  }

  /** The lines with these ids; one that is missing was ordered or removed. */
  linesOf(user: Staff, ids: readonly unknown[]): CartLine[] {
    const { cart } = this.memberOf(user)
    // Returns the cart's own objects in the order of the ids: `changeQuantity` writes to them, and
    // `removeLines` recognises them by identity.
    return ids.map((id) => {
      const line = cart.find((each) => String(each.id) === String(id))
      if (!line) throw new Refusal('购物车中已没有该商品，请刷新', 500)
      return line
    })
  }

  removeLines(user: Staff, lines: readonly CartLine[]) {
    const member = this.memberOf(user)
    member.cart = member.cart.filter((line) => !lines.includes(line))
  }

  saveAddress(user: Staff, given: Partial<Address>, id?: number) {
    if (!isWhole(given)) throw new Refusal('请填写完整的收货地址', 500)
    const { addresses } = this.memberOf(user)
    // An unknown id is refused here, before any other address loses its default mark.
    const former = id === undefined ? undefined : this.addressOf(user, id)
    const { name, phoneNumber, province, city, region, detailAddress } = given as Address
    // Picks the fields by name, so that nothing else the caller sent ends up in the address.
    const address = { name, phoneNumber, province, city, region, detailAddress }
    const defaultStatus = Number(given.defaultStatus) === 1 ? 1 : 0
    // Has to run before the new mark is set, or it would clear that one too.
    if (defaultStatus) for (const each of addresses) each.defaultStatus = 0
    if (former) Object.assign(former, address, { defaultStatus })
    else addresses.push({ id: ++this.count, ...address, defaultStatus })
  }

  addressOf(user: Staff, id: unknown): Address {
    const address = this.memberOf(user).addresses.find((each) => String(each.id) === String(id))
    if (!address) throw new Refusal('该地址已不存在', 500)
    return address
  }

  /** What these lines of the cart cost together. */
  priced(user: Staff, ids: readonly unknown[]) {
    // Refuses ids that are no longer in the cart, and turns those sent as text into the numbers
    // that `includes` needs below.
    const wanted = this.linesOf(user, ids).map(({ id }) => id)
    // The lines come in the order of the cart, and an id that was given twice counts once.
    const lines = this.cartOf(user).filter(({ id }) => wanted.includes(id))
    const lapsed = lines.find(({ cart_type }) => cart_type === 'invalid')
    if (lapsed) throw new Refusal(`商品已失效：${lapsed.productName}`, 500)
    if (lines.length > 1 && lines.some(({ cart_type }) => cart_type === 'activity'))
      throw new Refusal('活动商品只能单独购买', 500)
    return { lines, total: worth(lines, ({ price, quantity }) => price * quantity) }
  }

  order(user: Staff, ids: readonly unknown[], addressId: unknown) {
    if (!ids.length) throw new Refusal('请选择商品', 500)
    const { lines } = this.priced(user, ids)
    // The stock may have shrunk since the line was put into the cart, so it is checked once more.
    for (const line of lines) this.check(line)
    // The last step that can refuse for lack of an address. It stands before the stock is lowered,
    // so that a failed order takes nothing away.
    const { id: _, defaultStatus: __, ...receiver } = this.addressOf(user, addressId)
    for (const line of lines) this.skuOf(line).stock -= line.quantity
    // The lines are fetched again because `priced` returned copies, which `removeLines` wouldn't
    // recognise.
    this.removeLines(user, this.linesOf(user, ids))
    // Prices and texts are copied into the order, so it doesn't depend on the cart line, which is
    // gone by now.
    const items = lines.map(({ id, productPic, productName, productAttr, price, quantity }) => ({
      ...{ id: String(id), productPic, productName, productAttr, saleType: 'A' },
      ...{ productPrice: price, productQuantity: quantity },
      ...{ deliveryStatus: 1 as const, deliveryPrice: 0, deliveryQuantity: 0 },
    }))
    this.write({ memberId: user.id, status: 0, receiver, items })
  }

  private write(order: Pick<MallOrder, 'memberId' | 'status' | 'receiver' | 'items'> & Partial<MallOrder>) {
    const id = String(++this.count)
    const time = now()
    // `order` is spread last so that it can override the defaults: `begin` sets its own time,
    // freight and discount this way.
    this.orders.unshift({
      ...{ id, orderSn: `SC${time.format('YYYYMMDD')}${id.padStart(6, '0')}` },
      createTime: time.format('YYYY-MM-DD HH:mm:ss'),
      ...{ freightAmount: 0, discountAmount: 0 },
      ...order,
    })
  }

  /** A past of the first salesman, with an order in each state; the one on its way was shipped in part. */
  private begin() {
    const [, sales] = this.company.staff
    const { id: _, defaultStatus: __, ...receiver } = this.memberOf(sales!).addresses[0]!
    // From the oldest to the latest, the first seven days ago and the last yesterday; `write` then
    // leaves the latest in front.
    const states = [5, 4, 3, 1, 0, 2, 2] as const
    states.forEach((status, at) => {
      const items = [at * 2, at * 2 + 8].map((of, line): OrderItem => {
        const { product, skus } = this.articles[of]!
        const productQuantity = line + 2
        // Of the order at position 5 only the first line is shipped, which gives an order on its
        // way with a line still to come.
        const isShipped = status === 3 || (status === 2 && !(at === 5 && line))
        return {
          ...{ id: `${at}${line}`, productPic: product.pic, productName: product.name },
          ...{ productAttr: skus[0]!.spData, saleType: 'A' },
          ...{ productPrice: skus[0]!.price, productQuantity },
          deliveryStatus: isShipped ? 3 : 1,
          deliveryPrice: isShipped ? skus[0]!.price : 0,
          deliveryQuantity: isShipped ? productQuantity : 0,
        }
      })
      const day = dayjs(this.company.today).subtract(states.length - at, 'day')
      this.write({
        ...{ memberId: sales!.id, status, receiver, items },
        createTime: day.format('YYYY-MM-DD 10:24:36'),
        ...(at === 5 && { freightAmount: 12, discountAmount: 5 }),
        ...((status === 2 || status === 3) && { driver: this.driverOf() }),
      })
    })
  }

  private driverOf(id?: string) {
    const { staff, warehouses } = this.company
    // Somebody has to be named even when no id is given or nobody has it: then it is the fourth of
    // the staff.
    const driver = staff.find((person) => person.id === id) ?? staff[3]!
    // The plate comes from the warehouse that belongs to the driver; without one it stays empty.
    const vehicle = warehouses.find(({ salesmanID }) => salesmanID === driver.id)
    return {
      driverName: driver.userName,
      driverTelephone: driver.phone,
      licensePlateNumber: vehicle?.driverNumber ?? '',
    }
  }

  /** Customers' orders are the company's sales orders, under the same numbers. */
  private ofCustomer = (order: Bill): MallOrder => {
    const customer = this.company.customerWith(order.customerID)
    const status =
      order.billStatus === 'D' ? 4 : order.billStatus === 'C' ? 3 : order.billStatus === 'B' ? 2 : 1
    // Whether the goods have left, which decides the driver and the delivered quantities. Such an
    // order counts as delivered in full.
    const left = status === 2 || status === 3
    const items = order.lines.map((line, at): OrderItem => {
      // The first unit with a quantity is shown, from the largest down.
      const productQuantity = line.salUnitQty || line.midUnitQty || line.invUnitQty || smallestUnits(line)
      // The price is worked back from the line's total: 90 for 3 units gives 30. The 1 avoids
      // dividing by zero.
      const productPrice = money(line.totalAmt / (productQuantity || 1))
      return {
        ...{ id: `${order.billNo}-${at}`, productPic: '', productName: line.goods.itemName, productAttr: '' },
        ...{ saleType: line.isLargess === 'L' ? 'B' : 'A', productPrice, productQuantity },
        deliveryStatus: left ? 3 : 1,
        deliveryPrice: left ? productPrice : 0,
        deliveryQuantity: left ? productQuantity : 0,
      }
    })
    return {
      ...{ id: order.billNo, orderSn: order.billNo, memberId: customer.customerID, status, items },
      createTime: `${order.date} ${order.time}:00`,
      receiver: {
        name: customer.contacts || customer.customerName,
        phoneNumber: customer.contactNumber,
        // His address begins with the city.
        ...{ province: '福建省', city: '', region: '' },
        detailAddress: customer.address,
      },
      ...(left && { driver: this.driverOf(order.deliverUserID) }),
      freightAmount: 0,
      discountAmount: order.discountAmt,
    }
  }

  /** The buyer's own, or all members' ones; the latest first. */
  ordersFor(user: Staff, isSeller: boolean): MallOrder[] {
    // A buyer gets only orders placed in this shop, without those from the book.
    if (!isSeller) return this.orders.filter(({ memberId }) => memberId === user.id)
    if (!['001', '007'].includes(user.userTypeCode)) throw new Refusal('您没有查看商城订单的权限', 500)
    // Both kinds write their time as year to second, so comparing the text compares the time.
    return [...this.orders, ...this.customerOrders().map(this.ofCustomer)].sort((a, b) =>
      b.createTime.localeCompare(a.createTime),
    )
  }

  private customerOrders(): Bill[] {
    const { book, today } = this.company
    // Read from the book at each call, so nothing here has to be kept in step with it.
    return book.between('', today).filter(({ isMall }) => isMall)
  }

  orderWith(user: Staff, id: unknown): MallOrder {
    const isSeller = ['001', '007'].includes(user.userTypeCode)
    const own = this.orders.find((order) => order.id === String(id))
    const order =
      own ??
      (isSeller
        ? this.customerOrders()
            .map(this.ofCustomer)
            .find((each) => each.id === id)
        : undefined)
    // Another member's order gets the same answer as one that doesn't exist.
    if (!order || (!isSeller && order.memberId !== user.id)) throw new Refusal('该订单已不存在', 500)
    return order
  }

  /** Only who ordered the goods can say that they have come. */
  receive(user: Staff, id: unknown) {
    const order = this.orders.find((each) => each.id === String(id) && each.memberId === user.id)
    // Also covers an order that wasn't found. Orders from the book aren't searched, so they can't
    // be confirmed here.
    if (order?.status !== 2) throw new Refusal('该订单不在待收货状态', 500)
    order.status = 3
  }

  /** Everybody who can order: staff, and the customers who do. */
  get memberList() {
    // The set names a customer once, however many orders he has.
    const customers = new Set(this.customerOrders().map(({ customerID }) => customerID!))
    return [
      ...this.company.staff
        .filter(({ isTrial }) => !isTrial)
        .map(({ id, userName }) => ({ value: id, text: userName })),
      ...[...customers].map((id) => ({ value: id, text: this.company.customerWith(id).customerName })),
    ]
  }
}
