import { computed, shallowRef } from 'vue'
import { keepSheet, readSheet } from '@/business/stocktaking/sheet'
import type { CataloguePicks } from '@/components/bill/catalogue/picks'
import { amountOf } from '@/domain/bill/prices'
import { hasQty, num, type QtyField, type Quantities } from '@/domain/bill/units'
import {
  countKey,
  counted,
  unitParts,
  withDateCount,
  type CountGoods,
  type CountLine,
} from '@/domain/stocktaking'

/** What is counted in the goods list, beside what stands on the sheet already. */
export function useCounts() {
  const byKey = (lines: readonly CountLine[] = []) =>
    new Map(lines.map((line) => [countKey(line), line] as const))
  const taken = byKey(readSheet().list)
  const counts = shallowRef<ReadonlyMap<string, CountLine>>(new Map())
  const lines = (sheet = readSheet()) => [...new Map([...byKey(sheet.list), ...counts.value]).values()]

  /** Kept at once: somebody may count here for hours. Who leaves without "选好了" drops it. */
  function put(changed: readonly CountLine[]) {
    counts.value = new Map([...counts.value, ...byKey(changed)])
    const sheet = readSheet()
    keepSheet({ ...sheet, counting: lines(sheet) })
  }

  const lineOf = (goods: CountGoods): CountLine => counts.value.get(countKey(goods)) ?? goods
  const count = (goods: CountGoods, quantities: Quantities) =>
    put([withDateCount(counted({ ...lineOf(goods), ...quantities, checkedStatus: 'Y' }))])

  function setQty(goods: CountGoods, field: QtyField, qty: number) {
    const line = { ...lineOf(goods), [field]: qty }
    count(goods, { [field]: qty, totalAmt: amountOf(line) } as Quantities)
  }

  const filled = computed(() => [...counts.value.values()].filter(hasQty))

  return {
    lineOf,
    lines,
    isTaken: (goods: CountGoods) => taken.has(countKey(goods)),
    isCounted: (goods: CountGoods) => counts.value.has(countKey(goods)),
    setQty,
    /** All is there that the books say. */
    setEqual: (goods: CountGoods) => count(goods, unitParts(goods, num(goods.onhandQty))),
    setEmpty: (goods: CountGoods) => count(goods, { salUnitQty: 0, midUnitQty: 0, invUnitQty: 0 }),
    remark: (goods: CountGoods, remark: string) =>
      put([withDateCount({ ...lineOf(goods), remark, checkedStatus: 'Y' })]),

    /** What was counted through a row, by production date, as it stands now. */
    datesOf: (goods: CountGoods): CountLine[] =>
      (lineOf(goods).productDateList ?? []).map((date) => {
        const line = { ...goods, ...date }
        return counts.value.get(countKey(line)) ?? line
      }),
    /** The line editor may have found another production date: each has a line of its own. */
    take: (line: CountLine) => put((line.productDateList ?? []).map((date) => counted({ ...line, ...date }))),

    end() {
      const { counting, ...sheet } = readSheet()
      if (counting) keepSheet(sheet)
    },
    count: computed(() => new Set([...taken.keys(), ...counts.value.keys()]).size),
    isChanged: computed(() => counts.value.size > 0),
    marks: computed(() => ({
      brands: new Set(filled.value.map(({ brandID }) => String(brandID))),
      types: new Set(filled.value.map(({ brandID, itemTypeID }) => `${brandID} ${itemTypeID}`)),
    })),
    type: (goods: CountGoods, { field }: { field: string }, qty: number) =>
      setQty(goods, field as QtyField, qty),
  } satisfies CataloguePicks<CountGoods> & Record<string, unknown>
}
