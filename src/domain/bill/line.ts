import type { LineMaterial, WithMaterials } from '../lineMaterials'
import { amountOf, priceDifference } from './prices'
import { num, UNITS, type Figure, type Prices, type UnitNames } from './units'

/** What the goods queries answer for one goods: a line begins as a copy of it, and sends it back with the bill. */
export interface Goods extends UnitNames, Prices {
  itemID: string
  itemName: string
  itemCode?: string
  itemSpec?: string
  picUrl?: string
  picUrlList?: string[]
  convertUnit?: string
  salBarCode?: string
  midBarCode?: string
  invBarCode?: string
  brandID?: string
  itemTypeID?: string
  salItemDefinePrice?: Figure
  salLastPrice?: Figure
  /** Price grades by name, each with its three prices. */
  priceMap?: Record<string, Prices> | null
  productionDate?: string
  /** Stock of the default date in the chosen warehouse, in smallest units. */
  availableQty?: Figure
  availableQtyFormat?: string
  moreCodeList?: { flavorID: string; flavorDesc: string }[] | null
  /** The sale type: "Z" normal, "L" gift, "F" redemption and further ones of the server. */
  isLargess?: string
  isLargessFormat?: string
  salDefaultUnit?: string
  returnDefaultUnit?: string
  isRepurchase?: string
  returnCauseName?: string
  salOrderMeetID?: string
  salOrderMeetName?: string
  orderItemType?: string
  onhandQtyStr?: string
  /** What its buyer gets along with it. */
  materialDetail?: LineMaterial[] | null
  [field: string]: unknown
}

/** One goods row of a bill. */
export interface BillLine extends Goods, WithMaterials {
  /** The part of the bill that holds the line. */
  billType: string
  keyValue?: string
  lineNum?: number
  priceRatio?: Figure
  causeID?: string
  causeDesc?: string
  saleProductionDate?: string
  returnProductionDate?: string
  flavorID?: string
  flavorDesc?: string
  flavorNum?: number
  batchName?: string
  totalAmt?: number
  amt?: number
  notEnough?: boolean
  remark?: string
  defferUnitPrice?: number
  /** Only a promotion-set line has one; it holds its goods in `itemList`. */
  planID?: string
}

/** The line with everything that follows from its quantities and prices. */
export function settledLine<L extends BillLine>(line: L): L {
  const totalAmt = amountOf(line)
  const [sal, mid, inv] = [num(line.salUnitQty), num(line.midUnitQty), num(line.invUnitQty)]
  return { ...line, totalAmt, amt: totalAmt, sal, mid, inv, total: sal + mid + inv }
}

/** The line as the cart takes it back after a change. */
export const pricedLine = <L extends BillLine>(line: L, diffReferencePrice?: string): L =>
  line.planID ? line : { ...line, defferUnitPrice: priceDifference(line, diffReferencePrice) }

/** Every line gets a key of its own; without one it is its position and the time. */
export const withKeys = <L extends { keyValue?: string }>(lines: readonly L[], now: number): L[] =>
  lines.map((line, index) => (line.keyValue ? line : { ...line, keyValue: `${index}${now}` }))

/** The lines in their order. One that stays where it is need not be drawn again. */
export const numbered = (lines: readonly BillLine[]): BillLine[] =>
  lines.map((line, index) => (line.lineNum === index + 1 ? line : { ...line, lineNum: index + 1 }))

const OF_PROMISE = new Set<string>([
  ...['cashBillId', 'cashBillNo', 'cashMaterialContext', 'unCashNum', 'priceRatio'],
  ...UNITS.map(({ price }) => price),
])
/** What was promised before is sold when the bill is written again. It has no price until today's has been read. */
export function asSold<L extends { isLargess?: unknown }>(line: L): L {
  if (line.isLargess !== 'F') return line
  const sold = Object.fromEntries(Object.entries(line).filter(([field]) => !OF_PROMISE.has(field))) as L
  return { ...sold, isLargess: 'Z', isLargessFormat: '正常' }
}
export const hasNoPrice = (line: Prices) => UNITS.every(({ price }) => line[price] === undefined)
