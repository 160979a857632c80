import { computed, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import {
  emptyCells,
  entryQty,
  flavoursOf,
  isFilled,
  linesFrom,
  linesIn,
  startEntries,
  withQty,
  type Entry,
  type PickedGoods,
} from '@/domain/bill/entries'
import { cardEntries } from '@/domain/bill/editor'
import type { BillLine, Goods } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { planLine, withPlanMaterials, type Plan, type PlanLine } from '@/domain/bill/plans'
import { pricesFrom } from '@/domain/bill/prices'
import {
  num,
  smallestQty,
  UNITS,
  type Figure,
  type PriceField,
  type QtyField,
  type Unit,
} from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { toast } from '@/platform/feedback'
import { readPower } from '@/store/session'
import { editEntries } from '@/use/lineEditor'
import type { EntryField } from '../entryField'
import { endPicks, keptPicks } from './keptPicks'

/** Goods are picked once; redeemed and owed ones apart from the ordinary. */
const keyOf = ({ itemID, isLargess, cashBillId, salOrderMeetID }: Goods) =>
  JSON.stringify([
    itemID,
    isLargess === 'F' ? cashBillId : '',
    salOrderMeetID ? [salOrderMeetID, isLargess] : '',
  ])

export type OfferRow = Goods | Plan
export const isPlan = (row: OfferRow): row is Plan => 'planID' in row && !!row.planID

/** What a catalogue page has to know of the picks, whatever its rows are. */
export interface CataloguePicks<Row> {
  /** How many lines they make. */
  readonly count: { value: number }
  /** Leaving without them has to be asked for. */
  readonly isChanged: { value: boolean }
  /** Brands and categories under which something is picked. */
  readonly marks: { value: { brands: ReadonlySet<string>; types: ReadonlySet<string> } }
  /** The quantity keyboard writes into a field. */
  type(row: Row, field: EntryField, value: number): void
  lines(): object[]
  /** They were handed over or given up: nothing is kept for a killed app any more. */
  end(): void
}

/** What opens over the list for one goods. */
export interface GoodsEditor {
  /** Goods that can't be entered on their card. */
  isNeeded(goods: Goods): boolean
  /** Where it has nothing to offer, the card opens in its place. */
  isUseful(goods: Goods): boolean
  /** Answers with all entries of the goods, or with nothing when it was closed. */
  open(goods: Goods, entries: readonly Entry[]): Promise<readonly Entry[] | undefined>
}

interface Picking {
  /** It may turn out late that the user sees no prices. */
  kind: MaybeRefOrGetter<LineKind>
  /** What the line editor offers beside, for goods that are not bound to one list. */
  others?: readonly LineKind[]
  customerID?: string
  warehouseID?: string
  /** Where goods are only moved, the warehouse that they go to. */
  into?: string
  isStockChecked: boolean
  /** How much there is of a goods, in smallest units, where its `availableQty` doesn't say it. */
  stockOf?(goods: Goods): Figure
  /** The list that the goods go to: what is there already may come again, but the user is told. */
  taken: readonly BillLine[]
  /** Promotions of the bill whose sets can be changed. */
  plans?: readonly PlanLine[]
  /** The line editor waits for a quantity. */
  needsQty?: boolean
  /** In place of the line editor. */
  editor?: GoodsEditor
  /** The bill lines of picked goods, where they are made in another way. */
  linesOf?(pick: PickedGoods): object[]
}

/** The goods and promotion sets that are picked, kept apart from the list so that they outlive searching and filtering. */
export function usePicks(picking: Picking) {
  const { others = [], isStockChecked, taken, editor, stockOf = (goods) => goods.availableQty } = picking
  const shown = computed(() => toValue(picking.kind))
  // Only what is shown can change.
  const kind = shown.value
  const power = readPower()
  const needsCause =
    !!kind.causes &&
    !kind.causes.isOptional &&
    power.isReturnReason === 'Y' &&
    Number(power.enterpriseVersion) > 101

  const { customerID = '', warehouseID = '', into = '' } = picking
  const fields = kind.fields ?? { billType: kind.billType }
  const kept = keptPicks(
    JSON.stringify([fields, others.map(({ billType }) => billType), customerID, warehouseID, into]),
  )
  const picks = shallowRef<ReadonlyMap<string, PickedGoods>>(
    new Map(kept.found?.picks.map((pick) => [keyOf(pick.goods), pick])),
  )
  const begunPlans = new Map(picking.plans?.map((plan) => [plan.planID, plan]))
  const plans = shallowRef<ReadonlyMap<string, PlanLine>>(begunPlans)
  const filled = computed(() => [...picks.value.values()].filter((pick) => pick.entries.some(isFilled)))
  const openGoods = shallowRef<Goods>()

  /** Made once for each goods: else every row in sight would be drawn anew at each page that comes. */
  const untouched = new WeakMap<Goods, readonly Entry[]>()
  function freshEntries(goods: Goods): readonly Entry[] {
    const known = untouched.get(goods)
    if (known) return known
    const first = startEntries(goods, kind)
    untouched.set(goods, first)
    return first
  }
  const entriesOf = (goods: Goods) => picks.value.get(keyOf(goods))?.entries ?? freshEntries(goods)
  const isPicked = (goods: Goods) => entriesOf(goods).some(isFilled)

  function setEntries(goods: Goods, entries: readonly Entry[]) {
    picks.value = new Map(picks.value).set(keyOf(goods), { goods, entries })
  }
  const changeEntry = (goods: Goods, at: number, change: (entry: Entry) => Entry) =>
    setEntries(
      goods,
      entriesOf(goods).map((entry, index) => (index === at ? change(entry) : entry)),
    )

  /** Goods that are in the cart already may be added again. */
  function warnWhenTaken(goods: Goods) {
    if (taken.some((line) => keyOf(line) === keyOf(goods))) toast('已添加过该商品')
  }

  function setQty(goods: Goods, entry: number, field: QtyField, value: number) {
    if (!isPicked(goods) && value > 0) warnWhenTaken(goods)
    changeEntry(goods, entry, (each) => withQty(each, 0, field, value))
  }
  const setPrice = (goods: Goods, field: PriceField, price: number) =>
    changeEntry(goods, 0, (each) => ({ ...each, ...pricesFrom({ ...goods, ...each }, field, price) }))

  const changedPlans = () =>
    [...new Set([...begunPlans.keys(), ...plans.value.keys()])].flatMap((id) => {
      const sets = plans.value.get(id)?.qty ?? 0
      const plan = plans.value.get(id) ?? begunPlans.get(id)!
      return sets === (begunPlans.get(id)?.qty ?? 0) ? [] : { ...plan, qty: sets }
    })

  const setsOf = (plan: Plan) => plans.value.get(plan.planID)?.qty ?? 0
  function setSets(plan: Plan, sets: number) {
    const next = new Map(plans.value)
    const line = planLine(begunPlans.get(plan.planID) ?? plan, sets, fields)
    if (sets > 0) next.set(plan.planID, kind.hasMaterials ? withPlanMaterials(line) : line)
    else next.delete(plan.planID)
    plans.value = next
  }

  for (const plan of kept.found?.plans ?? []) setSets(plan, plan.qty)
  watch([picks, plans], () => kept.keep(() => ({ picks: [...picks.value.values()], plans: changedPlans() })))

  /** The unit that gets 1 when the goods is ticked. */
  function defaultUnit(goods: Goods): QtyField {
    const letter = kind.defaultUnit && goods[kind.defaultUnit]
    const unit = UNITS.find((each) => each.letter === letter) ?? UNITS[0]
    return unit.letter === 'I' && num(goods.salUnitConversion) === 1 ? 'salUnitQty' : unit.qty
  }

  /** Flavours and causes don't fit on a card. */
  function needsEditor(goods: Goods) {
    if (editor) return editor.isNeeded(goods)
    if (flavoursOf(goods, kind).length) return true
    if (!kind.causes || kind.causes.isOptional) return false
    const entries = entriesOf(goods).filter(isFilled)
    return needsCause || (entries.length > 0 && entries.every((entry) => entry.causeID))
  }

  /** What was typed on the card: quantities, or a price that still waits for one. */
  function enteredEntries(goods: Goods) {
    const fresh = freshEntries(goods)
    return entriesOf(goods).filter(
      (entry, at) =>
        isFilled(entry) || UNITS.some(({ price }) => num(entry[price]) !== num(fresh[at]?.[price])),
    )
  }

  async function openLineEditor(goods: Goods, entered: readonly Entry[], unit?: Unit, entry?: Entry) {
    const { needsQty } = picking
    const entries = await editEntries({
      goods,
      entries: entered,
      kinds: [shown.value, ...(goods.isLargess === 'F' ? [] : others)],
      customerID,
      warehouseID,
      at: { billType: entry?.billType, isLargess: entry?.isLargess, causeID: entry?.causeID, unit },
      isStockChecked,
      needsQty,
    })
    return entries && cardEntries(goods, kind, entries)
  }
  async function edit(goods: Goods, unit?: Unit, entry?: Entry) {
    if (editor && !editor.isUseful(goods)) return void (openGoods.value = goods)
    openGoods.value = undefined
    const open = editor?.open ?? openLineEditor
    const entries = await open(goods, enteredEntries(goods), unit, entry)
    if (!entries) return
    if (!isPicked(goods) && entries.some(isFilled)) warnWhenTaken(goods)
    setEntries(goods, entries)
  }

  return {
    kind: shown,
    entriesOf,
    setQty,
    setPrice,
    setsOf,
    setSets,
    edit,
    /** What was entered of a goods, changed by the page. */
    change: (goods: Goods, change: (entry: Entry) => Entry) =>
      setEntries(goods, entriesOf(goods).map(change)),
    clear() {
      picks.value = new Map()
      plans.value = begunPlans
    },
    isPicked,
    isOpen: (goods: Goods) => openGoods.value === goods,

    toggle(goods: Goods) {
      if (needsEditor(goods)) return void edit(goods)
      openGoods.value = openGoods.value === goods ? undefined : goods
    },
    /** Ticking takes one of the default unit, of the first flavour; unticking takes all away. Prices stay. */
    tick(goods: Goods, isWanted: boolean) {
      // Causes and another editor say first how many there are.
      if (isWanted && (needsCause || editor?.isNeeded(goods))) return void edit(goods)
      const [own, ...rest] = entriesOf(goods).map((entry) => ({ ...entry, cells: emptyCells(goods, kind) }))
      const cell = flavoursOf(goods, kind).length ? 1 : 0
      setEntries(goods, [isWanted ? withQty(own!, cell, defaultUnit(goods), 1) : own!, ...rest])
      if (!isWanted) return
      warnWhenTaken(goods)
      if (needsEditor(goods)) void edit(goods)
      else openGoods.value = goods
    },

    /** Everything that is asked of one goods, gifts included, against its stock; what comes back asks nothing. */
    isShort(goods: Goods) {
      const stock = stockOf(goods)
      if (!isStockChecked || stock === undefined || stock === null) return false
      const asked = entriesOf(goods)
        .filter((entry) => entry.billType === kind.billType)
        .reduce((sum, entry) => sum + smallestQty({ ...goods, ...entryQty(entry) }), 0)
      return toFixedRe(asked) > num(stock)
    },

    type(row: OfferRow, { entry, field }: EntryField, value: number) {
      if (isPlan(row)) setSets(row, value)
      else if (field.endsWith('Price')) setPrice(row, field as PriceField, value)
      else setQty(row, entry, field as QtyField, value)
    },

    count: computed(() =>
      filled.value.reduce(
        (sum, pick) => sum + pick.entries.reduce((lines, entry) => lines + linesIn(entry), 0),
        plans.value.size,
      ),
    ),
    isChanged: computed(
      () =>
        filled.value.length > 0 ||
        plans.value.size !== begunPlans.size ||
        [...plans.value].some(([id, { qty }]) => begunPlans.get(id)?.qty !== qty),
    ),
    marks: computed(() => ({
      brands: new Set(filled.value.map(({ goods }) => String(goods.brandID))),
      types: new Set(filled.value.map(({ goods }) => `${goods.brandID} ${goods.itemTypeID}`)),
    })),
    lines: (): object[] => [
      ...filled.value.flatMap(
        picking.linesOf ?? ((pick) => linesFrom(pick, [kind, ...others], power.diffReferencePrice)),
      ),
      ...plans.value.values(),
    ],
    end: endPicks,
  } satisfies CataloguePicks<OfferRow> & Record<string, unknown>
}

export type GoodsPicks = ReturnType<typeof usePicks>
