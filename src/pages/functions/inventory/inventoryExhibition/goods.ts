/*
 * Lists the goods left to count page by page, along with their number and the categories to filter
 * by. The list, the number and `listAll` share one `query`, built anew at each call from the head
 * of the count and the filters. Nothing is fetched until `load` or `find` is called.
 */
import { reactive, shallowRef } from 'vue'
import { listEntryCategories } from '@/api/classicGoods'
import { countOlderGoods, listAllOlderGoods, listOlderGoods, type OlderQuery } from '@/api/stocktaking'
import type { Category } from '@/api/saleEntry'
import type { OlderCount } from '@/business/stocktaking/olderCount'
import type { CategoryChoice } from '@/components/bill/CategoryList.vue'
import type { OlderGoods } from '@/domain/stocktaking'
import { useLoaded } from '@/use/loaded'
import { usePagedList } from '@/use/pagedList'

const ALL = { value: '', text: '全部' }

/** The goods that are still to be counted in a warehouse, and what they are filtered by. */
export function useGoods(head: () => OlderCount) {
  const filters = reactive({ filterInvItem: 'Y', keyWords: '', barCode: '', brandID: '', itemTypeID: '' })
  const query = () => {
    const { warehouseID = '', salesmanID, entryUserName, billType = 'PKD' } = head()
    return { saleType: 'F', billType, warehouseID, salesmanID, entryUserName, ...filters } as OlderQuery
  }
  const left = useLoaded<number | undefined>(() => countOlderGoods(query()), undefined, { start: 'manual' })
  const list = usePagedList<OlderGoods>(
    (paging) => {
      // Asked again with each page, but not waited for, so a slow count does not hold up the
      // goods.
      void left.reload()
      return listOlderGoods(query(), paging)
    },
    { size: 15, start: 'manual' },
  )

  const categories = shallowRef<readonly Category[]>([])
  const choice = shallowRef<CategoryChoice>({
    firstValue: '',
    firstType: '',
    secondValue: '',
    secondType: '',
  })
  async function loadCategories() {
    const { warehouseID, billType } = query()
    const asked = { warehouseID, billType, searchType: '', saleType: '' }
    // A failed request leaves 全部 as the one category, and the goods can still be listed.
    const rows = await listEntryCategories(asked).catch(() => [])
    // Lists of another kind, such as what a customer bought before, say nothing here.
    categories.value = [ALL, ...rows.filter(({ secondList }) => secondList)]
  }

  // Filters that are not named in `fields` keep their values.
  function find(fields: Partial<typeof filters>) {
    Object.assign(filters, fields)
    return list.reload()
  }
  return {
    filters,
    list,
    /** How many goods there are to count; undefined until it is known. */
    left,
    categories,
    choice,
    find,
    load() {
      void loadCategories()
      return list.reload()
    },
    choose(chosen: CategoryChoice) {
      choice.value = chosen
      // A bar code from an earlier search would narrow the category further, so it is emptied; the
      // key words stay.
      void find({ barCode: '', brandID: chosen.firstValue, itemTypeID: chosen.secondValue })
    },
    listAll: () => listAllOlderGoods(query()),
  }
}
