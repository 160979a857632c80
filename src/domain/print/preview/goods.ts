import { isOn, type Fields } from '../models/text'
import { rowsOf, type Row } from './layout'

/** How a line of goods begins. */
export const HEADING = '{number}.{itemName}({itemSpec})'
export const PRICE_TYPE = '{(priceTypeDesc)}'
export const CAUSE = '{(causeDesc)}'
export const MEETING = '{(salOrderMeetName)}'

export const BAR_CODES = [
  '[salBarCode]大单位条码：{salBarCode?}',
  '[midBarCode]中单位条码：{midBarCode?}',
  '[invBarCode]小单位条码：{invBarCode?}',
]
export const DATE_AND_REMARK = ['[productionDate]生产日期：{productionDate?}', '[remark]备注：{remark?}']

const UNIT_PRICES = ['salPriceFormat', 'midPriceFormat', 'invPriceFormat']
const PRICED = `priceFormat,${UNIT_PRICES}`
const RETAIL =
  '[salRetailPrice,midRetailPrice,invRetailPrice]建议零售价：{salRetailPrice!}{midRetailPrice!}{invRetailPrice!}'

/** Quantity, price and amount; the amount has its place also where a price stands, unless `hasAmount` is off. */
const sums = (hasAmount: boolean) => [
  `[!${PRICED}]{qty} | [!${PRICED}]{totalAmt}元`,
  `[${PRICED}]{qty}`,
  `[${PRICED}]{price}${hasAmount ? ` | [${PRICED}]{totalAmt}元` : ''}`,
]

export const FACTS = [
  `${RETAIL} | [itemWeight]重量：{itemWeight}`,
  '[productFactoryName]生产厂家：{productFactoryName?} | [itemValid]保质期：{itemValid}',
]

/** What stands under the heading. */
export const GOODS = [
  ...sums(true),
  ...BAR_CODES.map((row) => `[printBarCode]${row}`),
  ...FACTS,
  ...DATE_AND_REMARK,
]
/** The same in the goods list of a vehicle. */
export const vehicleGoods = (hasAmount: boolean) => [
  ...sums(hasAmount),
  ...BAR_CODES,
  ...FACTS,
  ...DATE_AND_REMARK,
]

/** The lines with their numbers, and with quantity and price in the units that the enterprise wants. */
export function numbered(lines: readonly Fields[], flags: Fields): Fields[] {
  const qty = isOn(flags, 'invQtyFormat') ? 'invQtyFormat' : 'billQtyFormat'
  const prices = isOn(flags, 'priceFormat')
    ? ['priceFormat']
    : UNIT_PRICES.filter((price) => isOn(flags, price))
  return lines.map((line, index) => ({
    ...line,
    number: index + 1,
    qty: line[qty],
    price: prices.map((price) => line[price] ?? '').join(''),
  }))
}

/** The layout once for each line. */
export const cardsOf = (layout: readonly string[], lines: readonly Fields[], flags: Fields): Row[] =>
  numbered(lines, flags).flatMap((line) => rowsOf(layout, line, flags))
