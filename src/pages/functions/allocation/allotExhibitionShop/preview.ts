/*
 * Turns the counted cart of an unsaved transfer into the head and lines that the receipt template
 * takes. Each line is copied first and then overlaid with formatted prices, bar codes, weight and
 * quantities, so the order of the spreads decides which value is printed. Whether money shows is
 * settled line by line, and the head shows its total only if no line is hidden.
 */
import type { OlderTransfer } from '@/business/transfer/older'
import { num, qtyText, smallestQty, UNITS } from '@/domain/bill/units'
import type { CartSums } from '@/domain/classic/cart'
import { isCostLine } from '@/domain/classic/kind'
import type { ClassicLine } from '@/domain/classic/line'
import { getNowFormatDate } from '@/domain/dates'
import { toFixedRe } from '@/domain/rounding'
import { isSameId } from '@/domain/values'

type Flavour = Record<'value' | 'flavorBarCode' | 'flavorMidBarCode' | 'flavorSalBarCode', string>

const HIDDEN = '**'
const priceText = (price: unknown, unit: unknown) => `${num(price)}元/${unit}`

/** What the line is worth, and what each unit costs, here and in the shops. */
const moneyOf = (line: ClassicLine, isSeen: boolean) => ({
  totalAmt: isSeen ? line.amt : HIDDEN,
  priceFormat: isSeen
    ? UNITS.filter((unit) => num(line[unit.qty]))
        .map((unit) => priceText(line[unit.price], line[unit.name]))
        .join('')
    : HIDDEN,
  ...Object.fromEntries(
    ['sal', 'mid', 'inv'].flatMap((unit) => {
      const [name, retail] = [line[`${unit}UnitName`], line[`${unit}RetailPrice`]]
      // A unit without a name gets an empty text rather than the mask, so the mask appears only
      // where there is a price to hide.
      const price = name ? (isSeen ? priceText(line[`${unit}UnitPrice`], name) : HIDDEN) : ''
      // The shop price is not masked, even where the line's own price is.
      const shopPrice = retail ? priceText(toFixedRe(num(retail)), name) : ''
      // Without a unit name the retail key is left out, and the value copied from the line stays
      // as it is.
      return [[`${unit}PriceFormat`, price], ...(name ? [[`${unit}RetailPrice`, shopPrice]] : [])]
    }),
  ),
})

function barCodesOf({ flavorID, flavorList }: ClassicLine) {
  const flavours = (flavorList ?? []) as unknown as Flavour[]
  const flavour = flavorID && flavours.find(({ value }) => isSameId(value, flavorID))
  // An empty result overlays nothing, so the line keeps the bar codes it came with.
  if (!flavour) return {}
  const { flavorBarCode: invBarCode, flavorMidBarCode: midBarCode, flavorSalBarCode: salBarCode } = flavour
  return { invBarCode, midBarCode, salBarCode }
}

function weightOf(line: ClassicLine) {
  // Quantity in boxes, as the weight is given for one box: 27 bottles at 12 to the box are 2.25. A
  // missing or zero conversion counts as 1, which avoids dividing by zero.
  const boxes = toFixedRe(smallestQty(line) / (num(line.salUnitConversion) || 1))
  return toFixedRe(boxes * toFixedRe(num(line.itemWeight)))
}

/** A transfer that isn't saved yet, as the receipt prints it. */
export function previewOf(
  transfer: OlderTransfer,
  { saleList, amt, qty }: Pick<CartSums, 'saleList' | 'amt' | 'qty'>,
  { now, hasSums, maySeeCosts }: { now: Date; hasSums: boolean; maySeeCosts: boolean },
) {
  const isSeen = (line: ClassicLine) => hasSums && (maySeeCosts || !isCostLine(line))
  // Stays in step with saleList, because the lines below pick their weight by position. A line
  // without a weight adds 0.
  const weights = saleList.map((line) => (line.itemWeight ? weightOf(line) : 0))
  const [large, middle, small] = qty
  // The middle unit is left out at zero, while the large and small ones are told even then: 2, 0
  // and 3 read 2整3零.
  const sums = {
    billQtySumFormat: `${large}整${middle > 0 ? `${middle}中` : ''}${small}零`,
    itemWeightSumFormat: `${toFixedRe(weights.reduce((sum, weight) => sum + weight, 0))}KG`,
  }
  return {
    templateHeadData: {
      isHasData: true,
      billDate: getNowFormatDate(now, 'yyyy-MM-dd hh:mm:ss'),
      title: '调拨预览打印',
      unRemark: '注：调拨清单不作为调拨凭证！！！',
      ...{ billStatus: null, billQty: 0, billQtyFormat: null, appPrintCount: null },
      ...{ billInvQty: 0, billSalQty: 0, billMedQty: 0, remark: null },
      ...transfer,
      totalAmt: saleList.every(isSeen) ? amt : HIDDEN,
    },
    templateDetailData: saleList.map((line, at) => ({
      ...line,
      ...moneyOf(line, isSeen(line)),
      ...barCodesOf(line),
      ...(line.flavorID && line.flavorDesc && { itemName: `${line.itemName}(${line.flavorDesc})` }),
      ...(line.itemWeight ? { itemWeight: weights[at] } : {}),
      billQtyFormat: qtyText(line),
      invQtyFormat: `${smallestQty(line)}${line.invUnitName}`,
      ...(!at && sums),
    })),
  }
}
