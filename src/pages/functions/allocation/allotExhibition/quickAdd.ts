import { listTradedGoods, type BillHead } from '@/api/classicGoods'
import { movedLine, type OlderTransfer } from '@/business/transfer/older'
import { mergedBy } from '@/business/transfer/line'
import type { RecordField } from '@/components/RecordForm.vue'
import type { CartEntry } from '@/domain/classic/cart'
import { valuedLine, type ClassicLine } from '@/domain/classic/line'
import { getAddDate, type DateRange } from '@/domain/dates'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { bring } from '@/runtime/waiting'
import type { useCart } from '@/use/classic/cart'

/** What was sold on some days, what came back, and all that goes back to the depot. */
const WORDS: Record<string, string> = { A: '销售', B: '退货', D: '回库' }
const [SALES, RETURNS, REST] = ['A', 'B', 'D'] as const

export interface QuickTag {
  text?: string
  searchType: string
  beginDate: string
  endDate: string
}

/** What can be added at once: to a vehicle what it sold, from it what came back. */
export function quickTags({ isShowSale, isShowReturn }: OlderTransfer): QuickTag[] {
  const on = (text: string, searchType: string, day: number) => {
    const date = getAddDate(day, new Date())
    return { text, searchType, beginDate: date, endDate: date }
  }
  return [
    ...(isShowReturn && !isShowSale ? [] : [on('今天销售', SALES, 0), on('昨日销售', SALES, -1)]),
    ...(isShowSale && !isShowReturn ? [] : [on('今天退货', RETURNS, 0), on('昨日退货', RETURNS, -1)]),
    ...(isShowReturn && !isShowSale
      ? [{ text: '一键回库', searchType: REST, beginDate: '', endDate: '' }]
      : []),
  ]
}

interface QuickFilter {
  range: DateRange
  searchType: string
}
export const noFilter = (): QuickFilter => ({ range: ['', ''], searchType: SALES })
export const QUICK_FIELDS: RecordField<keyof QuickFilter>[] = [
  { name: 'range', label: '日期', kind: 'range' },
  {
    name: 'searchType',
    label: '类型',
    kind: [SALES, RETURNS].map((value) => ({ value, text: WORDS[value]! })),
  },
]

const isSameGoods = (line: CartEntry, row: CartEntry) => isSameId(line.itemID, row.itemID)
/** A line without a production date stands for all of them. */
const isSameDate = (line: ClassicLine, row: ClassicLine) =>
  !line.productionDate || !row.productionDate || line.productionDate === row.productionDate

/** The cart with what was found: more of a goods that it has, or a line of its own. */
export const withFound = (lines: readonly ClassicLine[], found: readonly ClassicLine[]) =>
  mergedBy(
    lines,
    found.map(movedLine),
    (line, row) => isSameGoods(line, row) && isSameDate(line, row),
    valuedLine,
  )

/** Puts the goods of some days into the cart, once the user agrees. Answers whether he did. */
export function useQuickAdd(head: BillHead, cart: ReturnType<typeof useCart>) {
  return async ({ searchType, beginDate, endDate }: QuickTag) => {
    const query = {
      ...{ saleType: 'C', ...head, searchType, beginDate, endDate },
      ...{ barCode: '', brandID: '', itemTypeID: '' },
    }
    const found = await bring(listTradedGoods(query))
    if (!found) return false
    const word = WORDS[searchType] ?? WORDS[RETURNS]
    if (!found.length) {
      toast(`暂无${word}商品`)
      return false
    }
    const isRepeated = found.some((row) => cart.list.value.some((line) => isSameGoods(line, row)))
    const text = isRepeated ? '购物车中已有重复商品，确定要加载吗?' : `添加${word}商品`
    if (!(await confirm({ title: '提示', text }))) return false
    cart.change((lines) => withFound(lines as readonly ClassicLine[], found))
    return true
  }
}
