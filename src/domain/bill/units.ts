import { toFixedRe } from '@/domain/rounding'

/** The fields of a goods record and of a bill line for each of its up to three units, the largest first. */
export const UNITS = [
  {
    letter: 'S',
    name: 'salUnitName',
    qty: 'salUnitQty',
    price: 'salUnitPrice',
    definePrice: 'salItemDefinePrice',
    lastPrice: 'salLastPrice',
    barCode: 'salBarCode',
    sum: 'sal',
    perSet: 'salUnitQtyOld',
  },
  {
    letter: 'M',
    name: 'midUnitName',
    qty: 'midUnitQty',
    price: 'midUnitPrice',
    definePrice: 'midItemDefinePrice',
    lastPrice: 'midLastPrice',
    barCode: 'midBarCode',
    sum: 'mid',
    perSet: 'midUnitQtyOld',
  },
  {
    letter: 'I',
    name: 'invUnitName',
    qty: 'invUnitQty',
    price: 'invUnitPrice',
    definePrice: 'invItemDefinePrice',
    lastPrice: 'invLastPrice',
    barCode: 'invBarCode',
    sum: 'inv',
    perSet: 'invUnitQtyOld',
  },
] as const

export type Unit = (typeof UNITS)[number]
export type QtyField = Unit['qty']
export type PriceField = Unit['price']

/** A figure as the server or a field gives it: a number, its text, or nothing. */
export type Figure = number | string | null | undefined

export interface UnitNames {
  salUnitName?: string | null
  midUnitName?: string | null
  invUnitName?: string | null
  /** Smallest units in one large and in one middle unit. */
  salUnitConversion?: Figure
  midUnitConversion?: Figure
}
export type Quantities = Partial<Record<QtyField, Figure>>
export type Prices = Partial<Record<PriceField, Figure>>

/** Nothing, or what is no number, counts as 0. */
export const num = (value: unknown): number => {
  const number = Number(value ?? 0)
  return Number.isFinite(number) ? number : 0
}

/** The units in which goods are counted. A large unit of one smallest unit makes the smallest superfluous. */
export const unitsOf = (goods: UnitNames): readonly Unit[] =>
  UNITS.filter((unit) => goods[unit.name] && !(unit.letter === 'I' && num(goods.salUnitConversion) === 1))

/** "2箱3瓶"; a unit without a quantity is left out. */
export const qtyText = (line: UnitNames & Quantities) =>
  UNITS.filter((unit) => num(line[unit.qty]) !== 0 && line[unit.name])
    .map((unit) => `${num(line[unit.qty])}${line[unit.name]}`)
    .join('')

/** The quantity counted in the smallest unit, as stock is. */
export const smallestQty = (line: UnitNames & Quantities) =>
  toFixedRe(
    num(line.salUnitQty) * num(line.salUnitConversion) +
      num(line.midUnitQty) * num(line.midUnitConversion) +
      num(line.invUnitQty),
  )

export const hasQty = (line: Quantities) => UNITS.some((unit) => num(line[unit.qty]) > 0)
