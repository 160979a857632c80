import { UNIT_PRICES } from '../layout'
import { DATE_AND_REMARK, FACTS } from '../sharedRows'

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

const PRICED = `priceFormat,${UNIT_PRICES}`

/** Quantity, price and amount; the amount has its place also where a price stands, unless `hasAmount` is off. */
const sums = (hasAmount: boolean) => [
  `[!${PRICED}]{qty} | [!${PRICED}]{totalAmt}元`,
  `[${PRICED}]{qty}`,
  `[${PRICED}]{price}${hasAmount ? ` | [${PRICED}]{totalAmt}元` : ''}`,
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
