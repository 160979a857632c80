import type { WithMaterials } from '../lineMaterials'
import type { BillLine } from './line'
import { member, perSetLine, type SavedPlan } from './plans'
import { amountOf } from './prices'
import { num, smallestQty, UNITS, type Figure, type Quantities, type Unit } from './units'

/** Where a bill keeps what it asked for, and what has left the warehouse for it. */
const FIELDS = {
  source: { sal: 'sourceSalUnitQty', mid: 'sourceMidUnitQty', inv: 'sourceInvUnitQty' },
  left: { sal: 'outWarehouseSalQty', mid: 'outWarehouseMidQty', inv: 'outWarehouseInvQty' },
} as const satisfies Record<string, Record<Unit['sum'], string>>

/** A goods row of a bill whose goods are handed over. */
export interface MovedLine extends BillLine {
  /** "XS" sold, "XT" given back, "XH" exchanged. */
  billPromotionType?: string
  billPromotionTypeStr?: string
  billQtyStr?: string
}

/** A promotion whose sets are handed over: all of them, or none. */
export interface MovedPlan extends Pick<WithMaterials, 'recoveryInfoList' | 'recoveryInfoWord'> {
  planID: string
  planDesc?: string
  billPromotionType?: string
  billPromotionTypeStr?: string
  endDate?: string
  distanceEndDate?: Figure
  /** The sets on the bill, those that have left the warehouse, and those handed over. */
  groupCount?: Figure
  outGroupCount?: Figure
  qty: number
  isAll: boolean
  /** Price of one set. */
  totalAmt: number
  detail: MovedLine[]
  /** Its goods for all sets, as the server counts them: to the bottle, also where no even part is in a set. */
  whole: readonly MovedLine[]
}

export type MovedRow = MovedLine | MovedPlan
export const isMovedPlan = (row: MovedRow): row is MovedPlan => !!row.planID && !(row as MovedLine).itemID

/** How the rows of a bill are handed over: out of a warehouse, into one, or to a customer who signs for them. */
export interface MoveKind {
  word: '签收' | '出库' | '入库'
  /** What the quantities are measured by. */
  measure: keyof typeof FIELDS
  /** What can be changed of a row. */
  editing(line: MovedLine): 'nothing' | 'quantities' | 'prices'
  /** The goods have to lie in the warehouse. */
  needsStock(line: MovedLine): boolean
  /** No more can be handed over than has left the warehouse. */
  isBounded?: boolean
  /** On the button of a promotion: none of its sets, or all of them. */
  sets?: readonly [none: string, all: string]
}

const signing = (more: Partial<MoveKind>): MoveKind => ({
  word: '签收',
  measure: 'left',
  editing: () => 'quantities',
  needsStock: () => true,
  ...more,
})
const bounded = signing({ isBounded: true })

/** By the type of the bill. */
export const MOVE_KINDS: Partial<Record<string, MoveKind>> = {
  FX: signing({
    editing: ({ billPromotionType }) => (billPromotionType === 'XH' ? 'quantities' : 'prices'),
    needsStock: ({ billPromotionType }) => billPromotionType !== 'XT',
    sets: ['拒收', '全量签收'],
  }),
  DH: { ...bounded, editing: ({ orderItemType }) => (orderItemType === 'C' ? 'prices' : 'quantities') },
  JOD: bounded,
  FOD: bounded,
  HDD: signing({ editing: () => 'nothing' }),
  CK: { ...signing({ sets: ['零出库', '全量出库'] }), word: '出库', measure: 'source' },
  RK: {
    ...signing({ sets: ['零入库', '全量入库'], needsStock: () => false }),
    word: '入库',
    measure: 'source',
  },
}

/** What was asked for, or what has left the warehouse. */
export const measuredQty = (line: MovedLine, measure: MoveKind['measure']): Record<Unit['qty'], number> =>
  Object.fromEntries(UNITS.map(({ qty, sum }) => [qty, num(line[FIELDS[measure][sum]])])) as Record<
    Unit['qty'],
    number
  >

/** The line with other quantities or prices, and the amount that follows. */
export function movedLine<L extends MovedLine>(line: L, change: Partial<MovedLine> = {}): L {
  const changed = { ...line, ...change }
  const totalAmt = amountOf(changed)
  return { ...changed, totalAmt, amt: totalAmt }
}

export const isShort = (line: MovedLine, { needsStock }: MoveKind, isOverOut?: string) =>
  isOverOut !== 'Y' && needsStock(line) && smallestQty(line) > num(line.availableQty)

export const isBeyondLeft = (line: MovedLine, { isBounded }: Pick<MoveKind, 'isBounded'>) =>
  !!isBounded && smallestQty(line) > smallestQty({ ...line, ...measuredQty(line, 'left') })

export const setsOf = ({ groupCount, outGroupCount }: MovedPlan, { measure }: MoveKind) =>
  num(measure === 'left' ? outGroupCount : groupCount)

/** A promotion of a saved bill as the user begins with it: all its sets are handed over. */
export function openedPlan(
  { planTotalAmt, planEndDate, ...plan }: SavedPlan,
  qty: number,
  goods: readonly MovedLine[],
): MovedPlan {
  const whole = goods.map((line) => perSetLine(line, qty))
  const sets = { totalAmt: num(planTotalAmt), qty, endDate: planEndDate, isAll: true }
  return { ...plan, ...sets, detail: whole, whole }
}

/** All sets of a promotion are handed over, or none. */
export const movedPlan = (plan: MovedPlan, kind: MoveKind, isAll: boolean): MovedPlan => ({
  ...plan,
  isAll,
  qty: isAll ? setsOf(plan, kind) : 0,
  detail: isAll ? [...plan.whole] : plan.whole.map((goods) => movedLine(member(goods, 0) as MovedLine)),
})

export const withQty = (line: MovedLine, qty: Quantities, kind: MoveKind, isOverOut?: string): MovedLine => {
  const changed = movedLine(line, qty)
  return { ...changed, notEnough: isShort(changed, kind, isOverOut) }
}

/** Rows that were typed earlier, with what there is of their goods now. `read`: the same rows of the bill. */
export const withStockOf = (
  rows: readonly MovedRow[],
  read: readonly MovedRow[],
  kind: MoveKind,
  isOverOut?: string,
): MovedRow[] =>
  rows.map((row, at) => {
    if (isMovedPlan(row)) return row
    const { availableQty, availableQtyFormat } = read[at] as MovedLine
    const line = { ...row, availableQty, availableQtyFormat }
    return { ...line, notEnough: isShort(line, kind, isOverOut) }
  })
