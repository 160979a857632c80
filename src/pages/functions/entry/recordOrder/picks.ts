import { computed, shallowRef } from 'vue'
import {
  emptyCells,
  entryQty,
  isFilled,
  linesFrom,
  linesIn,
  startEntries,
  withQty,
  type Entry,
  type Pick,
} from '@/domain/bill/entries'
import type { BillLine, Goods } from '@/domain/bill/line'
import { planLine, type Plan, type PlanLine } from '@/domain/bill/plans'
import { pricesFrom } from '@/domain/bill/prices'
import { num, smallestQty, type PriceField, type QtyField } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** Goods are picked once; redeemed and owed ones apart from the ordinary. */
export const keyOf = ({ itemID, isLargess, cashBillId, salOrderMeetID }: Goods) =>
  JSON.stringify([
    itemID,
    isLargess === 'F' ? cashBillId : '',
    salOrderMeetID ? [salOrderMeetID, isLargess] : '',
  ])

interface Part {
  billType: string
  isStockChecked: boolean
  /** What comes back names a cause. */
  needsCause: boolean
}

const UNIT_FIELDS: Record<string, QtyField> = { S: 'salUnitQty', M: 'midUnitQty', I: 'invUnitQty' }

/** The unit that gets 1 when the goods is ticked. */
function defaultUnit(goods: Goods, { billType, needsCause }: Part): QtyField {
  const returned = needsCause ? 'S' : goods.returnDefaultUnit
  const letter = { XSD: goods.salDefaultUnit, XST: returned }[billType] ?? 'S'
  const isSmallestShown = num(goods.salUnitConversion) !== 1
  return letter === 'I' && !isSmallestShown ? 'salUnitQty' : (UNIT_FIELDS[letter] ?? 'salUnitQty')
}

/** What is picked on the page, kept apart from the list so that it outlives searching and filtering. */
export function usePicks(part: Part) {
  const { billType, isStockChecked } = part
  const picks = shallowRef<ReadonlyMap<string, Pick>>(new Map())
  const plans = shallowRef<ReadonlyMap<string, PlanLine>>(new Map())
  const filled = computed(() => [...picks.value.values()].filter((pick) => pick.entries.some(isFilled)))

  /** Made once for each goods: else every row in sight would be drawn anew at each page that comes. */
  const untouched = new WeakMap<Goods, readonly Entry[]>()
  function entriesOf(goods: Goods): readonly Entry[] {
    const entries = picks.value.get(keyOf(goods))?.entries ?? untouched.get(goods)
    if (entries) return entries
    const first = startEntries(goods, billType)
    untouched.set(goods, first)
    return first
  }

  function setEntries(goods: Goods, entries: Entry[]) {
    picks.value = new Map(picks.value).set(keyOf(goods), { goods, entries })
  }
  const changeEntry = (goods: Goods, at: number, change: (entry: Entry) => Entry) =>
    setEntries(
      goods,
      entriesOf(goods).map((entry, index) => (index === at ? change(entry) : entry)),
    )

  return {
    entriesOf,
    setEntries,
    isPicked: (goods: Goods) => entriesOf(goods).some(isFilled),

    setQty: (goods: Goods, entry: number, field: QtyField, value: number) =>
      changeEntry(goods, entry, (each) => withQty(each, 0, field, value)),

    setPrice: (goods: Goods, field: PriceField, price: number) =>
      changeEntry(goods, 0, (each) => ({ ...each, ...pricesFrom({ ...goods, ...each }, field, price) })),

    /** Ticking takes one of the default unit, of the first flavour; unticking takes all away. Prices stay. */
    tick(goods: Goods, isWanted: boolean) {
      const [own, ...others] = entriesOf(goods).map((entry) => ({ ...entry, cells: emptyCells(goods) }))
      const cell = goods.moreCodeList?.length ? 1 : 0
      const field = defaultUnit(goods, part)
      setEntries(goods, [isWanted ? withQty(own!, cell, field, 1) : own!, ...others])
    },

    setsOf: (plan: Plan) => plans.value.get(plan.planID)?.qty ?? 0,
    setSets(plan: Plan, sets: number) {
      const next = new Map(plans.value)
      if (sets > 0) next.set(plan.planID, planLine(plan, sets))
      else next.delete(plan.planID)
      plans.value = next
    },

    /** Everything that is asked of one goods, gifts included, against its stock; what comes back asks nothing. */
    isShort(goods: Goods) {
      if (!isStockChecked || goods.availableQty === undefined || goods.availableQty === null) return false
      const asked = entriesOf(goods)
        .filter((entry) => entry.billType === billType)
        .reduce((sum, entry) => sum + smallestQty({ ...goods, ...entryQty(entry) }), 0)
      return toFixedRe(asked) > num(goods.availableQty)
    },

    /** How many bill lines the picks will make. */
    count: computed(() =>
      filled.value.reduce(
        (sum, pick) => sum + pick.entries.reduce((lines, entry) => lines + linesIn(entry), 0),
        plans.value.size,
      ),
    ),

    /** Brands and categories under which something is picked. */
    marks: computed(() => ({
      brands: new Set(filled.value.map(({ goods }) => String(goods.brandID))),
      types: new Set(filled.value.map(({ goods }) => `${goods.brandID} ${goods.itemTypeID}`)),
    })),

    lines: (diffReferencePrice?: string): BillLine[] => [
      ...filled.value.flatMap((pick) => linesFrom(pick, diffReferencePrice)),
      ...plans.value.values(),
    ],
  }
}
