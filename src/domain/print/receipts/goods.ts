import { UNIT_PRICES } from '../layout'
import { DATE_AND_REMARK, FACTS } from '../sharedRows'

/** How a line of goods begins. */
export const HEADING = '{number}. {itemName} ({itemSpec})'

const UNITS = [
  ['sal', '大'],
  ['mid', '中'],
  ['inv', '小'],
]
/** Each code as text, below it the code itself. */
const barCodes = (condition = '') =>
  UNITS.flatMap(([unit, name], index) => [
    `${condition}[${unit}BarCode]${name}单位条码：{${unit}BarCode?}`,
    `#${index + 1}[printBarCode][${unit}BarCode]{${unit}BarCode?}`,
  ])
export const BAR_CODES = barCodes()

/** Quantity and amount in one row; with one of these flags the price takes the quantity's place. */
export const sums = (priced: string[], pricedAmount: string, amount: string) => [
  `[!${priced}]{qty} | [!${priced}]${amount}`,
  `[${priced}]{qty}`,
  `[${priced}]{price} | [${priced}]${pricedAmount}`,
]

const MONEY = '{totalAmt}元'

/** What stands below the heading. In a run of many bills the codes are printed as text only with the codes themselves. */
export const goodsRows = (isBatch = false) => [
  ...sums([...UNIT_PRICES, 'priceFormat'], MONEY, MONEY),
  ...(isBatch ? barCodes('[printBarCode]') : BAR_CODES),
  ...FACTS,
  ...DATE_AND_REMARK,
]
