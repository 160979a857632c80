import { computed, ref, shallowRef } from 'vue'
import { listProductionDates, type DateStock } from '@/api/saleEntry'
import { listCauses, listReturnTypes, listSaleTypes, type Cause, type SaleType } from '@/api/saleTypes'
import { entryQty, withQty, type Entry } from '@/domain/bill/entries'
import { entryOf, isKind, isShort, putEntry, withCause, type Kind } from '@/domain/bill/editor'
import type { BillLine, Goods } from '@/domain/bill/line'
import { pricesFrom } from '@/domain/bill/prices'
import { toFixedRe } from '@/domain/rounding'
import { num, UNITS, type PriceField, type Prices, type QtyField, type Unit } from '@/domain/bill/units'

export interface EditorOptions {
  goods: Goods
  /** What is entered already. */
  entries: readonly Entry[]
  /** The parts of the bill that this goods may go into: a tab for each. */
  billTypes: readonly string[]
  customerID: string
  warehouseID: string
  /** Where the editor opens. */
  at?: { billType?: string; isLargess?: string; causeID?: string; unit?: Unit }
  /** A cart line is edited alone: its sale type, cause and flavour are chosen from lists. */
  isSingle?: boolean
  /** "确定" waits until there is a quantity. */
  needsQty?: boolean
  /** Sales beyond the stock are marked. */
  isStockChecked?: (billType: string) => boolean
  /** Other lines of the cart that take from the same stock. */
  others?: readonly BillLine[]
}

/** A cell of the editor: a sale type, or a cause with a kind for each way to take goods back. */
export interface LineChoice {
  text: string
  kinds: Kind[]
}

const TEXTS: Record<string, string> = { XSD: '销售', XST: '退货', CHD: '换货', HHD: '还货', DH: '订还货' }

const own = (goods: Goods, billType: string): Kind => ({
  billType,
  isLargess: goods.isLargess ?? 'Z',
  isLargessFormat: goods.isLargessFormat ?? '',
  priceRatio: goods.isLargess === 'F' ? 1 : ((goods.priceRatio as Kind['priceRatio']) ?? 1),
})
const exchange: Kind = { billType: 'CHD', isLargess: 'Z', isLargessFormat: '正常', priceRatio: 1 }
const saleKind = (billType: string, { value: _, text: __, ...type }: SaleType): Kind => ({
  billType,
  ...type,
})
const pricesOf = (prices: Prices) => Object.fromEntries(UNITS.map(({ price }) => [price, num(prices[price])]))

/** What the line editor holds while it is open. Nothing of it leaves before "确定". */
export function useEditor(options: EditorOptions) {
  const { goods, billTypes, customerID, warehouseID, at = {}, isSingle = false } = options
  // Redeemed and owed goods stand in a bill in one way only.
  const isFixed = (billType: string) =>
    billType === 'HHD' || billType === 'DH' || (goods.isLargess === 'F' && !!goods.cashBillNo)

  const saleTypes = shallowRef<readonly SaleType[]>([])
  const returnTypes = shallowRef<readonly SaleType[]>([])
  const causes = shallowRef<readonly Cause[]>([])
  const dates = shallowRef<readonly DateStock[]>([])

  const entries = shallowRef<readonly Entry[]>(options.entries)
  const billType = ref(at.billType && billTypes.includes(at.billType) ? at.billType : billTypes[0]!)
  const chosen = ref(0)
  /** Which way to take goods back is in view: normal or as a gift. */
  const kindIndex = ref(0)
  const unit = ref(at.unit ?? UNITS[0])

  const choicesOf = (type: string): LineChoice[] => {
    if (isFixed(type)) return [{ text: goods.isLargessFormat ?? '', kinds: [own(goods, type)] }]
    if (type === 'XSD')
      return saleTypes.value.map((each) => ({ text: each.text, kinds: [saleKind(type, each)] }))
    const kinds = type === 'XST' ? returnTypes.value.map((each) => saleKind(type, each)) : [exchange]
    return causes.value.map(({ text, causeID, causeDesc }) => ({
      text,
      kinds: kinds.map((kind) => ({ ...kind, causeID, causeDesc })),
    }))
  }
  const choices = computed(() => choicesOf(billType.value))
  const kind = computed(() => choices.value[chosen.value]?.kinds[kindIndex.value])
  const active = computed<Entry | undefined>(() =>
    isSingle ? entries.value[0] : kind.value && entryOf(goods, kind.value, entries.value),
  )

  /** What is entered under a choice, its kinds together. */
  const qtyOf = ({ kinds }: LineChoice) =>
    entryQty({
      cells: entries.value
        .filter((entry) => kinds.some((each) => isKind(each, entry)))
        .flatMap(({ cells }) => cells),
    })

  function change(fields: Partial<Entry>) {
    if (!active.value) return
    const changed = { ...active.value, ...fields }
    entries.value = isSingle ? [changed] : putEntry(entries.value, changed)
  }

  /** Dates and remark belong to a cause as a whole: what comes back as a gift has the same. */
  function describe(fields: Partial<Entry>) {
    if (isSingle) return change(fields)
    for (const each of choices.value[chosen.value]?.kinds ?? [])
      entries.value = putEntry(entries.value, { ...entryOf(goods, each, entries.value), ...fields })
  }

  async function load() {
    const needs = (...types: string[]) => billTypes.some((type) => types.includes(type) && !isFixed(type))
    const none = () => []
    void listProductionDates(goods.itemID, warehouseID).then(
      (found) => (dates.value = found.dateResponseList ?? []),
      none,
    )
    const [sales, returns, reasons] = await Promise.all([
      needs('XSD') ? listSaleTypes(goods.itemID, customerID).catch(none) : [],
      needs('XST') ? listReturnTypes(goods.itemID, customerID).catch(none) : [],
      needs('XST', 'CHD') ? listCauses().catch(none) : [],
    ])
    saleTypes.value = sales
    returnTypes.value = returns
    causes.value = reasons
    const isOffered = reasons.some(({ causeID }) => causeID === active.value?.causeID)
    if (!isSingle) entries.value = entries.value.map((entry) => withCause(entry, reasons))
    // A cause that is no longer on the list has to be chosen anew.
    else if (reasons.length && !isOffered) change({ causeID: '', causeDesc: '' })
    openAt()
  }

  /** Opens at the sale type or cause it was asked for, else at the first. */
  function openAt() {
    const isWanted = (each: Kind) =>
      at.causeID ? each.causeID === at.causeID : each.isLargess === at.isLargess
    chosen.value = Math.max(
      0,
      choices.value.findIndex((choice) => choice.kinds.some(isWanted)),
    )
    const kinds = choices.value[chosen.value]?.kinds ?? []
    kindIndex.value = Math.max(
      0,
      kinds.findIndex((each) => each.isLargess === at.isLargess),
    )
  }

  return {
    load,
    entries,
    tabs: billTypes.map((value) => ({ value, text: TEXTS[value] ?? value })),
    billType,
    choices,
    chosen,
    kindIndex,
    unit,
    active,
    dates,
    causes,
    /** The sale types that a single line of this part may take. */
    lineTypes: computed(() => (billType.value === 'XST' ? returnTypes.value : saleTypes.value)),
    hasChoices: computed(() => !isFixed(billType.value)),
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
        entry.billType !== 'XST' &&
        (options.isStockChecked?.(entry.billType) ?? true) &&
        isShort(goods, entries.value, entry, options.others)
      )
    }),

    toTab(type: string) {
      billType.value = type
      chosen.value = kindIndex.value = 0
      unit.value = UNITS[0]
    },
    toChoice(index: number) {
      chosen.value = index
      kindIndex.value = 0
      unit.value = UNITS[0]
    },

    setQty(cell: number, field: QtyField, value: number) {
      if (active.value) change({ cells: withQty(active.value, cell, field, value).cells })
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
