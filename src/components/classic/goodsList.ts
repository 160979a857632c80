import { computed, reactive, shallowRef } from 'vue'
import { listEntryCategories, listEntryGoods, type BillHead, type GoodsQuery } from '@/api/classicGoods'
import type { Category } from '@/api/saleEntry'
import type { CategoryChoice } from '@/components/bill/CategoryList.vue'
import { usePagedList } from '@/use/pagedList'

/** How the server lists the goods of a business. */
export interface GoodsSource {
  saleType: string
  /** All goods. */
  searchType: string
  /** Further lists that stand among the categories, such as what the customer bought before. */
  tags: readonly string[]
  /** Without categories there is one list. */
  hasCategories: boolean
}

/** A row without categories is a list of its own. */
const isTag = ({ secondList }: Category) => !secondList

/** The goods that can go into a bill, by category, by what was typed or by what was scanned. */
export function useGoodsList({ searchType, saleType, tags, hasCategories }: GoodsSource, head: BillHead) {
  const query = reactive<GoodsQuery>({
    ...head,
    saleType,
    searchType,
    keyWords: '',
    barCode: '',
    brandID: '',
    itemTypeID: '',
  })
  const list = usePagedList(
    (paging) => {
      // Those that didn't come are asked for with the next list.
      if (hasCategories && paging.page === 1 && !categories.value.length) void loadCategories()
      return listEntryGoods({ ...query }, paging)
    },
    { size: 15, start: 'manual' },
  )
  const categories = shallowRef<readonly Category[]>([])
  const choice = shallowRef<CategoryChoice>({
    firstValue: searchType,
    firstType: '',
    secondType: '',
    secondValue: '',
  })
  const tag = () => (tags.includes(choice.value.firstValue) ? choice.value.firstValue : searchType)

  async function loadCategories() {
    const { warehouseID, billType } = head
    const rows = await listEntryCategories({ warehouseID, searchType, saleType, billType }).catch(() => [])
    categories.value = rows.filter(
      (row) => !isTag(row) || row.value === searchType || tags.includes(row.value),
    )
  }
  void list.reload()

  function find(fields: Partial<GoodsQuery>) {
    Object.assign(query, { barCode: '' }, fields)
    void list.reload()
  }

  return {
    list,
    categories,
    choice: computed({
      get: () => choice.value,
      set(chosen) {
        choice.value = chosen
        const row = categories.value.find(({ value }) => value === chosen.firstValue)
        if (row && isTag(row)) find({ searchType: tag(), brandID: '', itemTypeID: '' })
        else find({ searchType, brandID: chosen.firstValue, itemTypeID: chosen.secondValue })
      },
    }),
    /** Whoever types looks for any goods, also beside those that he bought before. */
    search: (keyWords: string) => find({ keyWords, searchType: keyWords ? searchType : tag() }),
    scanned: (barCode: string) => find({ barCode, searchType }),
  }
}
