import { computed, ref, shallowRef } from 'vue'
import { listProductionDates, type DateStock } from '@/api/saleEntry'
import { entryOf, findCause, isShort, isWay, putEntry, withCause, type Way } from '@/domain/bill/editor'
import { entryQty, isFilled, withQty, type Entry } from '@/domain/bill/entries'
import type { BillLine, Goods } from '@/domain/bill/line'
import type { Cause, LineKind, SaleType } from '@/domain/bill/lineKind'
import { pricesFrom } from '@/domain/bill/prices'
import { num, UNITS, type PriceField, type Prices, type QtyField, type Unit } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { isSameId } from '@/domain/values'

export interface EditorOptions {
  goods: Goods
  /** What is entered already. */
  entries: readonly Entry[]
  /** The parts of the bill that this goods may go into: a tab for each. */
  kinds: readonly LineKind[]
  /** The customer or the supplier. */
  customerID: string
  warehouseID: string
  /** Where the editor opens. */
  at?: { billType?: string; isLargess?: string; causeID?: string; unit?: Unit }
  /** A cart line is edited alone: its sale type, cause and flavour are chosen from lists. */
  isSingle?: boolean
  /** "确定" waits until there is a quantity. */
  needsQty?: boolean
  /** Sales beyond the stock are marked. */
  isStockChecked?: boolean
  /** Other lines of the cart that take from the same stock. */
  others?: readonly BillLine[]
}

/** A cell of the editor: a sale type, or a cause with a way for each sale type to take goods back. */
export interface LineChoice {
  text: string
  ways: Way[]
}

const ownWay = (goods: Goods, { billType }: LineKind): Way => ({
  billType,
  isLargess: goods.isLargess ?? 'Z',
  isLargessFormat: goods.isLargessFormat ?? '',
  priceRatio: goods.isLargess === 'F' ? 1 : ((goods.priceRatio as Way['priceRatio']) ?? 1),
})
const wayOf = ({ billType }: LineKind, { value: _, text: __, ...type }: SaleType): Way => ({
  billType,
  ...type,
})
const pricesOf = (prices: Prices) => Object.fromEntries(UNITS.map(({ price }) => [price, num(prices[price])]))

/** The sale types and causes of a kind, as the server offers them for these goods. */
interface Offer {
  types: readonly SaleType[]
  causes: readonly Cause[]
}
const NO_OFFER: Offer = { types: [], causes: [] }

/** What the line editor holds while it is open. Nothing of it leaves before "确定". */
export function useEditor(options: EditorOptions) {
  const { goods, kinds, customerID, warehouseID, at = {}, isSingle = false } = options
  // Redeemed and owed goods stand in a bill in one way only.
  const isFixed = ({ isOwed }: LineKind) => isOwed || (goods.isLargess === 'F' && !!goods.cashBillNo)

  const offers = shallowRef<ReadonlyMap<LineKind, Offer>>(new Map())
  const dates = shallowRef<readonly DateStock[]>([])

  const entries = shallowRef<readonly Entry[]>(options.entries)
  const kind = shallowRef(kinds.find(({ billType }) => billType === at.billType) ?? kinds[0]!)
  const offer = computed(() => offers.value.get(kind.value) ?? NO_OFFER)
  const chosen = ref(0)
  /** Which of the chosen cell's ways is in view: to take goods back normally or as a gift. */
  const wayIndex = ref(0)
  const unit = ref(at.unit ?? UNITS[0])

  // What a goods card holds without a cause keeps a cell of its own, where lines may do without.
  const isUncaused = options.entries.some((entry) => isFilled(entry) && !entry.causeID)

  function choicesOf(kind: LineKind, { types, causes }: Offer): LineChoice[] {
    const own = ownWay(goods, kind)
    if (isFixed(kind)) return [{ text: own.isLargessFormat, ways: [own] }]
    if (!kind.causes) return types.map((type) => ({ text: type.text, ways: [wayOf(kind, type)] }))
    const ways = kind.types ? types.map((type) => wayOf(kind, type)) : [own]
    const caused = causes.map(({ text, causeID, causeDesc }) => ({
      text,
      ways: ways.map((way) => ({ ...way, causeID, causeDesc })),
    }))
    return kind.causes.isOptional && isUncaused ? [{ text: '无原因', ways }, ...caused] : caused
  }
  const choices = computed(() => choicesOf(kind.value, offer.value))
  const way = computed(() => choices.value[chosen.value]?.ways[wayIndex.value])
  const active = computed<Entry | undefined>(() =>
    isSingle ? entries.value[0] : way.value && entryOf(goods, way.value, kind.value, entries.value),
  )

  /** What is entered under a choice, its ways together. */
  const qtyOf = ({ ways }: LineChoice) =>
    entryQty({
      cells: entries.value
        .filter((entry) => ways.some((each) => isWay(each, entry)))
        .flatMap(({ cells }) => cells),
    })

  function change(fields: Partial<Entry>) {
    if (!active.value) return
    const changed = { ...active.value, ...fields }
    entries.value = isSingle ? [changed] : putEntry(entries.value, changed)
  }

  let isCaused = options.entries.some((entry) => isFilled(entry) && entry.causeID)
  /** What came from the goods card without a cause is entered anew under the first one. */
  function giveCause() {
    if (isCaused || isSingle || !kind.value.causes?.isOptional) return
    isCaused = true
    entries.value = entries.value.filter(
      ({ billType, causeID }) => billType !== kind.value.billType || causeID,
    )
  }

  /** Dates and remark belong to a cause as a whole: what comes back as a gift has the same. */
  function describe(fields: Partial<Entry>) {
    if (isSingle) return change(fields)
    for (const each of choices.value[chosen.value]?.ways ?? [])
      entries.value = putEntry(entries.value, {
        ...entryOf(goods, each, kind.value, entries.value),
        ...fields,
      })
  }

  async function load() {
    const none = () => []
    void listProductionDates(goods.itemID, warehouseID).then(
      (found) => (dates.value = found.dateResponseList ?? []),
      none,
    )
    const asked = kinds.map(async (each): Promise<[LineKind, Offer]> => {
      if (isFixed(each)) return [each, NO_OFFER]
      const [types, causes] = await Promise.all([
        each.types?.list(goods, customerID).catch(none) ?? [],
        each.causes?.list().catch(none) ?? [],
      ])
      return [each, { types, causes }]
    })
    offers.value = new Map(await Promise.all(asked))
    const { causes } = offer.value
    const { causeID = '', causeDesc = '' } = findCause(active.value ?? {}, causes) ?? {}
    if (!isSingle)
      entries.value = entries.value.map((entry) => {
        const own = kinds.find(({ billType }) => billType === entry.billType)!
        return withCause(entry, own, offers.value.get(own)!.causes)
      })
    // A cause that is no longer on the list has to be chosen anew.
    else if (causes.length) change({ causeID, causeDesc })
    openAt()
  }

  /** Opens at the sale type or cause it was asked for, else at the first. */
  function openAt() {
    const isWanted = (each: Way) =>
      at.causeID ? isSameId(each.causeID, at.causeID) : each.isLargess === at.isLargess
    chosen.value = Math.max(
      0,
      choices.value.findIndex((choice) => choice.ways.some(isWanted)),
    )
    const ways = choices.value[chosen.value]?.ways ?? []
    wayIndex.value = Math.max(
      0,
      ways.findIndex((each) => each.isLargess === at.isLargess),
    )
  }

  return {
    load,
    entries,
    kind,
    choices,
    chosen,
    wayIndex,
    unit,
    active,
    dates,
    /** What a single line may be changed to. */
    offer,
    hasChoices: computed(() => !isFixed(kind.value)),
    countOf: (choice: LineChoice) =>
      toFixedRe(Object.values(qtyOf(choice)).reduce((sum, qty) => sum + qty, 0)),
    /** The quantities in view, per unit. */
    sums: computed(() => {
      const choice = choices.value[chosen.value]
      return isSingle || !choice ? entryQty(active.value ?? { cells: [] }) : qtyOf(choice)
    }),
    change,
    describe,

    isShort: computed(() => {
      const entry = active.value
      return (
        !!entry &&
        !kind.value.comesBack &&
        (options.isStockChecked ?? true) &&
        isShort(goods, entries.value, entry, options.others)
      )
    }),

    toKind(billType: string) {
      kind.value = kinds.find((each) => each.billType === billType)!
      chosen.value = wayIndex.value = 0
      unit.value = UNITS[0]
    },
    toChoice(index: number) {
      chosen.value = index
      wayIndex.value = 0
      unit.value = UNITS[0]
    },

    setQty(cell: number, field: QtyField, value: number) {
      if (!active.value) return
      if (value > 0 && active.value.causeID) giveCause()
      change({ cells: withQty(active.value, cell, field, value).cells })
    },
    setPrice(field: PriceField, price: number) {
      if (active.value) change(pricesFrom({ ...goods, ...active.value }, field, price))
    },
    /** A price grade brings all its prices as they are. */
    takeGrade: (grade: Prices) => change(pricesOf(grade)),
    takeDate: ({ productionDate, availableQty, availableQtyFormat }: DateStock) =>
      describe({ productionDate, availableQty, availableQtyFormat }),
    takeType: ({ isLargess, isLargessFormat, priceRatio, uniqueKey = '', ...prices }: SaleType) =>
      change({ isLargess, isLargessFormat, priceRatio, uniqueKey, ...pricesOf(prices) }),
    takeFlavor: ({ flavorID, flavorDesc }: { flavorID: string; flavorDesc: string }) =>
      active.value &&
      change({ cells: active.value.cells.map((cell) => ({ ...cell, flavorID, flavorDesc })) }),
  }
}
