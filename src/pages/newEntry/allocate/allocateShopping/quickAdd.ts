/*
 * Lets the user pick a ready-made search for goods, or put one together in a calendar, and merges
 * what it finds into the transfer. The returned function checks `canAdd`, asks for a tag, gets its
 * query at once or through `chooseMore`, and passes it to `load`. `load` fetches and prices the
 * rows, asks for a confirmation and only then changes the transfer. Breaking off at one of these
 * steps leaves the lines as they were.
 */
import { listQuickGoods, listTransferSaleTypes, type QuickQuery, type WarehousePair } from '@/api/transfers'
import { listCauses } from '@/api/saleTypes'
import type { TransferState } from '@/business/transfer/draft'
import { mergedLines, pricedLine } from '@/business/transfer/line'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { getAddDate } from '@/domain/dates'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { fetchOverlay, openOverlay } from '@/runtime/overlay'
import { bring, hold } from '@/runtime/waiting'
import { readPower } from '@/store/session'
import { useLoaded } from '@/use/loaded'
import type { QuickChoice } from './QuickCalendar.vue'
import { withoutDates } from './undated'
import type { Side } from './warehouses'

type Wanted = Pick<QuickQuery, 'searchType' | 'beginDate' | 'endDate' | 'isLargessList' | 'causeIDList'>

/**
 * Needed for the message about an empty result. The empty word for 'all' survives `??` and gives
 * 暂无商品, while a type that is not listed counts as 退货.
 */
const WORDS: Partial<Record<string, string>> = { XSD: '销售', XST: '退货', all: '' }
const MORE = '加载更多'

/** Fills the transfer with what lies in a warehouse, what was sold from it or what came back into it. */
export function useQuickAdd({ transfer, change }: TransferState, canAdd: () => Promise<boolean>) {
  // Taken once, so that the four dated tags reckon from the same day.
  const today = new Date()
  const onDay = (searchType: string, day: number): Wanted => {
    const date = getAddDate(day, today)
    return { searchType, beginDate: date, endDate: date }
  }
  // A tag without a query is the sign to ask further through `chooseMore`.
  const TAGS: Record<string, Wanted | undefined> = {
    所有库存: { searchType: 'all' },
    今日销售: onDay('XSD', 0),
    昨日销售: onDay('XSD', -1),
    今日退货: onDay('XST', 0),
    昨日退货: onDay('XST', -1),
    [MORE]: undefined,
  }
  const saleTypes = useLoaded(listTransferSaleTypes, [])
  const causes = useLoaded(async () => [{ value: '', text: '无退货原因' }, ...(await listCauses())], [])
  // The tag chosen last, offered as `former` when the sheet opens again. Closing the sheet without
  // a choice forgets it.
  let last: string | undefined

  async function load(warehouseType: Side, wanted: Wanted, name: string) {
    const { outWarehouseID, inWarehouseID, isSplitProductDate } = transfer.value
    const pair: WarehousePair = { outWarehouseID, inWarehouseID }
    const rows = await bring(listQuickGoods({ ...wanted, ...pair, warehouseType }))
    if (!rows) return
    if (!rows.length) return toast(`暂无${WORDS[wanted.searchType] ?? '退货'}商品`)

    const { enterpriseVersion } = readPower()
    const dated = rows.map((row) => pricedLine(row, enterpriseVersion))
    // Where the transfer doesn't split by production date, the lines lose their dates and the
    // stock is read again for the same pair of warehouses.
    const lines = isSplitProductDate === 'Y' ? await bring(withoutDates(dated, pair)) : dated
    if (!lines) return
    const { itemList = [] } = transfer.value
    // Ids are compared as strings, so 7 and '7' count as the same goods.
    const known = new Set(itemList.map(({ itemID }) => String(itemID)))
    const isRepeated = lines.some(({ itemID }) => known.has(String(itemID)))
    const text = isRepeated ? '购物车中已有重复商品，确定要加载吗?' : `添加${name}商品`
    if (!(await confirm({ title: '提示', text }))) return
    // The list is read afresh here, because it may have changed while the question was open.
    change({ itemList: mergedLines(transfer.value.itemList ?? [], lines) })
  }

  async function chooseMore(): Promise<[Wanted, string] | undefined> {
    // Only lists that failed to load are fetched again. With none failed there is nothing to wait
    // for.
    const failed = [saleTypes, causes].filter((options) => options.isFailed)
    if (!(await hold(Promise.all(failed.map((options) => options.reload()))))) return
    const chosen = await fetchOverlay<QuickChoice>(() => import('./QuickCalendar.vue'), {
      tabs: [
        { text: '销售', searchType: 'XSD', options: saleTypes.value },
        { text: '退货', searchType: 'XST', options: causes.value },
      ],
    })
    if (!chosen) return
    const { startDate: beginDate, endDate, arr, searchType } = chosen
    const isSale = searchType === 'XSD'
    // The same `arr` holds sale types or return causes, depending on the tab, and goes out under a
    // different key for each.
    const kinds = isSale ? { isLargessList: arr } : { causeIDList: arr }
    return [{ searchType, beginDate, endDate, ...kinds }, isSale ? '销售' : '退货']
  }

  return async (side: Side) => {
    if (!(await canAdd())) return
    // All stock is offered just for the warehouse that gives the goods.
    const names = Object.keys(TAGS).filter((name) => side === 'out' || name !== '所有库存')
    last = await openOverlay<string>(ChoiceSheet, { title: '快速添加', choices: names, former: last })
    if (!last) return
    const wanted = TAGS[last]
    // A broken-off `chooseMore` becomes an empty array here, so `query` is undefined and nothing
    // is loaded.
    const [query, name] = (wanted ? [wanted, last] : await chooseMore()) ?? []
    if (query) await load(side, query, name!)
  }
}
