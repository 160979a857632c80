import { computed, reactive, shallowRef } from 'vue'
import {
  fetchItemSort,
  listColumns,
  saveColumns,
  saveItemSort,
  type Category,
  type Column,
  type GoodsQuery,
  type SortOption,
} from '@/api/saleEntry'
import { unlessLost } from '@/common/request'
import type { Paging } from '@/domain/paging'
import { toast } from '@/platform/feedback'
import { emitAppEvent } from '@/runtime/appEvents'
import { useLoaded } from '@/use/loaded'
import { usePagedList } from '@/use/pagedList'
import type { CategoryChoice } from '../CategoryList.vue'
import { goodsColumns } from '../columns'

/** Where the rows of a catalogue come from, and the codes under which the server keeps the user's settings. */
export interface CatalogueSource<Row> {
  /** The settings of the goods and, where they have some, of the categories. */
  columns: { goods: number; categories?: number }
  sort: string
  /** The stock says nothing about these goods. */
  withoutStock?: boolean
  /** Settings of the goods that the user can't change. */
  fixedSettings?: readonly string[]
  load(query: GoodsQuery, paging: Paging): Promise<Row[]>
  categories?(query: GoodsQuery): Promise<readonly Category[]>
}

export type Catalogue<Row = unknown> = ReturnType<typeof useCatalogue<Row>>

/** The goods that the server offers for a list of a bill, and how they are filtered, sorted and shown. */
export function useCatalogue<Row>(
  source: CatalogueSource<Row>,
  opening: Pick<GoodsQuery, 'billType' | 'keyWords'> & Partial<GoodsQuery>,
) {
  const query = reactive<GoodsQuery>({
    itemSort: 'A',
    filterInvItem: 'N',
    firstType: '',
    firstValue: '',
    secondType: '',
    secondValue: '',
    ...opening,
  })
  const sortList = shallowRef<readonly SortOption[]>([])
  const settings = shallowRef<Record<'goods' | 'categories', readonly Column[]>>({
    goods: [],
    categories: [],
  })
  const list = usePagedList<Row>((paging) => source.load(query, paging), { size: 15, start: 'manual' })

  // The categories are those of the whole list, whatever is chosen among them.
  const whole = { ...query }
  const categories = useLoaded<readonly Category[]>(
    async () => (await source.categories?.(whole)) ?? [],
    [],
    { name: '商品类别' },
  )

  async function readSort() {
    const { sortList: options = [], tickValue } = await fetchItemSort(source.sort)
    sortList.value = options
    query.itemSort = tickValue || options[0]?.value || query.itemSort
  }

  function takeGoodsSettings(rows: readonly Column[]) {
    const isStock = ({ prop }: Column) => prop === 'displayInventoryItems' || prop === 'inventory'
    const goods = source.withoutStock ? rows.filter((row) => !isStock(row)) : rows
    settings.value = { ...settings.value, goods }
    const stocked = goods.find(({ prop }) => prop === 'displayInventoryItems')
    query.filterInvItem = stocked && stocked.isShow !== 'N' ? 'Y' : 'N'
  }

  const readGoodsSettings = async () => takeGoodsSettings(await listColumns(source.columns.goods))

  async function readCategorySettings() {
    if (!source.columns.categories) return
    const rows = await listColumns(source.columns.categories)
    settings.value = { ...settings.value, categories: rows }
  }

  const unread = new Set([readSort, readGoodsSettings, readCategorySettings])
  /**
   * The settings say how the goods are asked for; when they can't be read, the goods come all the same. Another try asks
   * only for what got lost: the user may have changed the others.
   */
  async function readSettings() {
    const asked = [...unread].map(async (read) => {
      await read().catch(unlessLost(undefined))
      unread.delete(read)
    })
    await Promise.allSettled(asked)
    void list.reload({ keepRows: true })
    return unread.size ? undefined : true
  }
  useLoaded<boolean | undefined>(readSettings, false, { name: '展示设置' })

  const isFixed = ({ prop }: Column) => !!source.fixedSettings?.includes(prop)

  /** A refusal has been told by the request client. */
  const isSaved = (save: Promise<unknown>) =>
    save.then(
      () => {
        toast('保存成功')
        return true
      },
      () => false,
    )

  return {
    query,
    list,
    categories,
    sortList,
    settings,
    /** The settings of the goods that are offered. */
    offered: computed(() => settings.value.goods.filter((row) => !isFixed(row))),
    columns: computed(() => goodsColumns(settings.value.goods)),

    choice: computed<CategoryChoice>({
      get: () => query,
      set(chosen) {
        Object.assign(query, chosen)
        void list.reload()
      },
    }),
    search(text: string) {
      query.keyWords = text
      void list.reload()
    },
    chooseSort(value: string) {
      query.itemSort = value
      void list.reload()
      const options = sortList.value.map((option) => ({ ...option, remark: option.value === value ? 1 : '' }))
      void isSaved(saveItemSort(source.sort, options))
    },
    /** Tells whether they were saved; then all goods are asked for again. */
    async changeSettings(which: 'goods' | 'categories', rows: readonly Column[]) {
      const funcCode = source.columns[which]!
      if (!(await isSaved(saveColumns(funcCode, rows)))) return false
      if (which === 'goods') {
        takeGoodsSettings([...rows, ...settings.value.goods.filter(isFixed)])
        emitAppEvent('goodsColumns')
      } else {
        settings.value = { ...settings.value, categories: rows }
        await categories.reload()
      }
      void list.reload()
      return true
    },
  }
}
