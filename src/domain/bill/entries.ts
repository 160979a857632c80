import { withGoodsMaterials } from '@/domain/lineMaterials'
import { toFixedRe } from '@/domain/rounding'
import type { BillLine, Goods } from './line'
import { settledLine } from './line'
import type { LineKind } from './lineKind'
import { priceDifference } from './prices'
import { hasQty, num, UNITS, type Figure, type Prices, type Quantities, type QtyField } from './units'

/** The quantities of one flavour; goods without flavours have one cell. */
export interface Cell extends Quantities {
  flavorID: string
  flavorDesc: string
}

/**
 * What the user enters for one goods under one sale type and, for returns and exchanges, one cause.
 * A bill line is made for each cell that holds a quantity.
 */
export interface Entry extends Prices {
  billType: string
  isLargess: string
  isLargessFormat: string
  /** 0 keeps the prices as they are. */
  priceRatio?: Figure
  /** The server's name for the sale type of this goods. */
  uniqueKey?: string
  causeID?: string
  causeDesc?: string
  productionDate?: string
  returnProductionDate?: string
  availableQty?: Figure
  availableQtyFormat?: string
  remark?: string
  batchName?: string
  cells: Cell[]
}

/** Goods that were picked, and how. */
export interface PickedGoods {
  goods: Goods
  entries: readonly Entry[]
}

const PLAIN: Cell = { flavorID: '', flavorDesc: '' }

type FlavourKind = Pick<LineKind, 'hasFlavours'>

/** The flavours between which the lines of this kind differ. */
export const flavoursOf = ({ moreCodeList }: Goods, { hasFlavours }: FlavourKind) =>
  (hasFlavours && moreCodeList) || []

/** With flavours: none of them first, then each. */
export const emptyCells = (goods: Goods, kind: FlavourKind): Cell[] => [
  PLAIN,
  ...flavoursOf(goods, kind).map(({ flavorID, flavorDesc }) => ({ flavorID, flavorDesc })),
]

/** The two entries that a goods card offers: the goods' own sale type, and as a gift. */
export function startEntries(goods: Goods, kind: LineKind): Entry[] {
  const {
    isLargess = 'Z',
    isLargessFormat = '正常',
    productionDate,
    availableQty,
    availableQtyFormat,
  } = goods
  const common = { billType: kind.billType, productionDate, availableQty, availableQtyFormat }
  const { salUnitPrice, midUnitPrice, invUnitPrice } = goods
  return [
    {
      ...common,
      isLargess,
      isLargessFormat,
      priceRatio: isLargess === 'L' ? 0 : 1,
      salUnitPrice,
      midUnitPrice,
      invUnitPrice,
      cells: emptyCells(goods, kind),
    },
    {
      ...common,
      isLargess: 'L',
      isLargessFormat: '赠品',
      priceRatio: 0,
      salUnitPrice: 0,
      midUnitPrice: 0,
      invUnitPrice: 0,
      cells: emptyCells(goods, kind),
    },
  ]
}

export const isFilled = (entry: Entry) => entry.cells.some(hasQty)

export const withQty = (entry: Entry, cell: number, field: QtyField, value: Figure): Entry => ({
  ...entry,
  cells: entry.cells.map((each, at) => (at === cell ? { ...each, [field]: num(value) } : each)),
})

/** All cells of an entry together, per unit. */
export const entryQty = ({ cells }: { cells: readonly Cell[] }) =>
  Object.fromEntries(
    UNITS.map(({ qty }) => [qty, toFixedRe(cells.reduce((sum, cell) => sum + num(cell[qty]), 0))]),
  ) as Record<QtyField, number>

/** How many lines an entry will make: one for each flavour with a quantity. */
export const linesIn = (entry: Entry) => entry.cells.filter(hasQty).length

/** What is sold stands before what comes back; the goods' own sale type before gifts, gifts before the others. */
const rank = ({ isLargess: own = 'Z' }: Goods, { comesBack }: LineKind, { isLargess }: Entry) =>
  (comesBack ? 10 : 0) + (isLargess === own ? 0 : isLargess === 'L' ? 1 : 2)

/** The bill lines of picked goods. `kinds` holds those of all its entries. */
export function linesFrom(
  { goods, entries }: PickedGoods,
  kinds: readonly LineKind[],
  diffReferencePrice?: string,
): BillLine[] {
  return entries
    .map((entry) => ({ entry, kind: kinds.find(({ billType }) => billType === entry.billType)! }))
    .sort((a, b) => rank(goods, a.kind, a.entry) - rank(goods, b.kind, b.entry))
    .flatMap(({ kind, entry: { cells, returnProductionDate, causeID, causeDesc, ...entry } }) =>
      cells.filter(hasQty).map((cell) => {
        const hasFlavours = flavoursOf(goods, kind).length > 0
        const prices = Object.fromEntries(UNITS.map(({ price }) => [price, num(entry[price])])) as Prices
        const quantities = Object.fromEntries(UNITS.map(({ qty }) => [qty, num(cell[qty])])) as Quantities
        const line: BillLine = {
          ...goods,
          ...entry,
          ...kind.fields,
          ...prices,
          ...quantities,
          remark: entry.remark ?? '',
          salOriginalUnitPrice: goods.salUnitPrice,
          defferUnitPrice: priceDifference({ ...goods, ...prices }, diffReferencePrice),
          flavorNum: hasFlavours ? 1 : 0,
          ...(hasFlavours && { flavorID: cell.flavorID, flavorDesc: cell.flavorDesc }),
          ...(kind.causes && { causeID, causeDesc }),
          ...(kind.isExchange && {
            saleProductionDate: entry.productionDate ?? '',
            returnProductionDate: returnProductionDate ?? '',
          }),
        }
        return kind.hasMaterials ? withGoodsMaterials(settledLine(line)) : settledLine(line)
      }),
    )
}
