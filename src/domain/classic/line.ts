import { pricesFrom } from '@/domain/bill/prices'
import { num, smallestQty, type Figure, type PriceField, type Prices } from '@/domain/bill/units'
import type { WithMaterials } from '@/domain/lineMaterials'
import { toFixedRe } from '@/domain/rounding'

/** What lies of a goods from one day of production; an empty date stands for goods without one. */
export interface DatedStock {
  productionDate: string
  productionDateStr?: string
  availableQty?: Figure
  availableQtyFormat?: string
  /** Of the warehouse that receives a transfer. */
  caronhandQtyFormat?: string
}

/** A goods as the classic lists open it. What is entered is written into the record, which thus becomes the line. */
export interface ClassicLine extends WithMaterials, Prices {
  itemID: string
  itemName: string
  itemSpec?: string
  picUrl?: string
  isExpire?: string
  isBigDate?: string
  billType?: string
  amt?: Figure
  /** The name of the price in force. */
  priceType?: string
  /** "0" locks the prices. */
  priceRatio?: Figure
  /** "Z" normal, "L" a gift, "F" handed out for a display agreement, "D" a prize. */
  isLargess?: string
  isLargessFormat?: string
  salOrderMeetID?: string
  salOrderMeetName?: string
  /** What the customer has still to get from the order meeting, the prizes that are left, what can be redeemed. */
  orderMeetInvQtyFormat?: string
  prizeQty?: Figure
  prizeQtyFormat?: string
  unCashNum?: Figure
  cashBillId?: string
  /** In smallest units. */
  availableQty?: Figure
  availableQtyFormat?: string
  /** Of the warehouse that receives a transfer. */
  caronhandQtyFormat?: string
  /** A transfer is valued by costs ("A"), prices or the prices of contracts. */
  moneyType?: string
  productionDate?: string
  itemProductDateList?: DatedStock[] | null
  flavorList?: { value: string; text: string }[] | null
  flavorID?: string
  flavorDesc?: string
  causeID?: string
  causeDesc?: string
  batchName?: string
  remark?: string
  /** Of goods that a customer may choose for a display: counted in large units alone (0), or in smallest ones (1). */
  unitState?: Figure
  /** The line is of an order that is being delivered; `isOldBill`: it was on the order before. */
  isDelivery?: boolean
  isOldBill?: boolean
  /** Tells the lines of a cart apart. It is never sent. */
  keyValue?: string
  lineNum?: number
  [field: string]: unknown
}

/** The fields of a line for one unit. */
export interface UnitFields {
  name: 'salUnitName' | 'midUnitName' | 'invUnitName'
  price: PriceField | `${PriceField}1`
  qty: string
  amt: string
}

/** What a line is about: the goods ordered, what is handed over of them, or what moves between warehouses. */
const ORDERED = [
  { name: 'salUnitName', price: 'salUnitPrice', qty: 'salUnitQty', amt: 'salUnitAmt' },
  { name: 'midUnitName', price: 'midUnitPrice', qty: 'midUnitQty', amt: 'midUnitAmt' },
  { name: 'invUnitName', price: 'invUnitPrice', qty: 'invUnitQty', amt: 'invUnitAmt' },
] as const satisfies UnitFields[]
const DELIVERED = [
  { ...ORDERED[0], qty: 'consignSalUnitQty', amt: 'consignSalUnitAmt' },
  { ...ORDERED[1], qty: 'consignMidUnitQty', amt: 'consignMidUnitAmt' },
  { ...ORDERED[2], qty: 'consignInvUnitQty', amt: 'consignInvUnitAmt' },
] as const satisfies UnitFields[]
const MOVED = ORDERED.map((unit) => ({ ...unit, price: `${unit.price}1` as const }))

export const fieldsOf = ({ isDelivery, moneyType }: Partial<ClassicLine>): readonly UnitFields[] =>
  isDelivery ? DELIVERED : moneyType ? MOVED : ORDERED

const ONLY_UNIT: Partial<Record<string, UnitFields['name']>> = { 0: 'salUnitName', 1: 'invUnitName' }

/** The units in which a goods is counted. A large unit of one smallest unit makes the smallest superfluous. */
export function shownUnits(line: ClassicLine) {
  const only = ONLY_UNIT[String(line.unitState)]
  const isShown = ({ name }: UnitFields) =>
    only ? name === only : !(name === 'invUnitName' && num(line.salUnitConversion) === 1)
  return fieldsOf(line).filter((unit) => line[unit.name] && isShown(unit))
}

/** "￥30x2箱 ￥2.5x1瓶", or without prices "2箱 1瓶". */
export const qtyTexts = (line: ClassicLine, { hasPrices = false, isHidden = false } = {}) =>
  fieldsOf(line)
    .filter(({ name, qty }) => line[name] && num(line[qty]))
    .map(({ name, qty, price }) => {
      const prefix = hasPrices ? `￥${isHidden ? '**' : num(line[price])}x` : ''
      return `${prefix}${num(line[qty])}${line[name]}`
    })
    .join(' ')

/** Nothing of a goods. */
export const noQuantities = (line: ClassicLine): Partial<ClassicLine> =>
  Object.fromEntries(fieldsOf(line).map(({ qty }) => [qty, '']))

/** What makes a line a gift. */
export const GIVEN = {
  ...{ salUnitPrice: 0, midUnitPrice: 0, invUnitPrice: 0 },
  ...{ isLargess: 'L', isLargessFormat: '赠品' },
}

/** All units together, whatever their size: whether there is anything at all. */
export const qtySum = (line: ClassicLine) => fieldsOf(line).reduce((sum, { qty }) => sum + num(line[qty]), 0)

/** The line with the quantities that count: of an order that is delivered, what is handed over. */
export function withCounted<L extends Partial<ClassicLine>>(line: L): L {
  const [salUnitQty, midUnitQty, invUnitQty] = fieldsOf(line).map(({ qty }) => num(line[qty]))
  return { ...line, salUnitQty, midUnitQty, invUnitQty }
}

/** The quantity counted in the smallest unit, as stock is. */
export const countedQty = (line: ClassicLine) => smallestQty(withCounted(line))

/** An empty field is stored as nothing, not as 0. */
const entered = (value: unknown) => num(value) || ''

/**
 * The line with everything that follows from its quantities and prices. Each unit's amount is rounded before they are
 * added, as the server does it. Gifts are handed over for nothing, whatever price they carry.
 */
export function settledLine<L extends ClassicLine>(line: L): L {
  const isFree = line.isDelivery && line.isLargess === 'L'
  const amounts: Record<string, unknown> = {}
  let total = 0
  for (const { qty, price, amt } of fieldsOf(line)) {
    const amount = isFree ? 0 : toFixedRe(num(line[qty]) * num(line[price]))
    amounts[qty] = entered(line[qty])
    amounts[amt] = amount
    total += amount
  }
  return { ...line, ...amounts, amt: toFixedRe(total) }
}

/** A line of an order that is delivered now: all of it, unless something else was noted before. */
export function handedOver(line: ClassicLine): ClassicLine {
  const quantities = DELIVERED.map(({ qty }, at) => [qty, num(line[qty]) || line[ORDERED[at]!.qty]])
  return settledLine({
    ...settledLine(line),
    ...Object.fromEntries(quantities),
    isDelivery: true,
    isOldBill: true,
  })
}

/** The same where no prices are shown: there only the whole line is rounded. */
export const valuedLine = <L extends ClassicLine>(line: L): L => ({
  ...settledLine(line),
  amt: toFixedRe(fieldsOf(line).reduce((sum, { qty, price }) => sum + num(line[qty]) * num(line[price]), 0)),
})

/** The line after one of its prices was set; the other two follow. */
export const withPrice = <L extends ClassicLine>(line: L, field: PriceField, price: number): L =>
  settledLine({ ...line, ...pricesFrom(line, field, price) })

/** A line that was stored or copied, with what the server says about its goods today. What the line says itself holds. */
export const withGoods = (line: ClassicLine, goods: ClassicLine): ClassicLine => {
  const { itemProductDateList } = goods
  const day = line.productionDate || ''
  const ofThatDay = itemProductDateList?.find(({ productionDate }) => productionDate === day)
  const { availableQty, availableQtyFormat } = ofThatDay ?? goods
  return settledLine({ ...goods, ...line, itemProductDateList, availableQty, availableQtyFormat })
}

/** What a chooser offers for a line: a way of selling, the prices of a grade, a line of an earlier bill. */
export type OfferedLine = Partial<ClassicLine>

/** Earlier bills tell it in words alone. */
const isGiven = ({ isLargess, isLargessFormat }: OfferedLine) =>
  isLargess ? isLargess === GIVEN.isLargess : isLargessFormat === GIVEN.isLargessFormat

/**
 * The line with what was chosen for it. Of an order that is being delivered only the prices change: the rest is what
 * was ordered. What earlier bills say about their goods holds only where it can be checked, and gifts take no prices.
 */
export function withOffer<L extends ClassicLine>(line: L, offer: OfferedLine, { mayBeGift = false } = {}): L {
  const { salUnitPrice, midUnitPrice, invUnitPrice, priceType } = offer
  // A gift stays one, whatever was paid for such goods before.
  const wasGift = isGiven(line)
  const isGift = wasGift || isGiven(offer)
  if (isGift && !wasGift && !mayBeGift) return line
  if (line.isDelivery)
    return isGift ? line : settledLine({ ...line, salUnitPrice, midUnitPrice, invUnitPrice, priceType })
  const { isLargess, isLargessFormat, productionDate, ...fields } = offer
  const stock = line.itemProductDateList?.find((each) => each.productionDate === productionDate)
  return settledLine({
    ...line,
    ...fields,
    ...(isGift ? GIVEN : isLargess && { isLargess, isLargessFormat }),
    ...(stock && stockOf(stock)),
  })
}

/** The line with goods of another production date, and with what lies of them. */
export const withDate = <L extends ClassicLine>(line: L, stock: DatedStock): L => ({
  ...line,
  ...stockOf(stock),
})

/** Goods of a day on which none were made that lie here. */
const none = ({
  salUnitName,
  midUnitName,
  invUnitName,
}: ClassicLine): Omit<DatedStock, 'productionDate'> => ({
  availableQty: 0,
  availableQtyFormat: [salUnitName, midUnitName, invUnitName]
    .map((name) => (name ? `0${name}` : ''))
    .join(''),
})

/** What lies of a goods from one day. */
export const stockOfDay = (line: ClassicLine, productionDate: string): DatedStock =>
  line.itemProductDateList?.find((stock) => stock.productionDate === productionDate) ?? {
    ...none(line),
    productionDate,
  }

const stockOf = ({ productionDate, availableQty, availableQtyFormat, caronhandQtyFormat }: DatedStock) => ({
  productionDate,
  availableQty,
  availableQtyFormat,
  ...(caronhandQtyFormat !== undefined && { caronhandQtyFormat }),
})
