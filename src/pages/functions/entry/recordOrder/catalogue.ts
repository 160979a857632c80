/*
 * Turns one reactive query into a paged list of goods, promotions or owed goods, and keeps that
 * query in step with the user's saved settings. The first page is asked for at the end of start,
 * because sort order and columns both change the query. Later choices write to the query or the
 * meeting and then reload the list. Column settings take effect once the server has accepted them,
 * whereas a new sort order applies at once.
 */
import { computed, reactive, shallowRef } from 'vue'
import {
  fetchItemSort,
  listCategories,
  listColumns,
  listGoods,
  listOrderMeets,
  listOwedGoods,
  listPlans,
  saveColumns,
  saveItemSort,
  type Category,
  type Column,
  type GoodsQuery,
  type OrderMeet,
  type SortOption,
} from '@/api/saleEntry'
import { goodsColumns } from '@/components/bill/columns'
import type { CategoryChoice } from '@/components/bill/CategoryList.vue'
import type { Goods } from '@/domain/bill/line'
import type { Plan } from '@/domain/bill/plans'
import { toast } from '@/platform/feedback'
import { emitAppEvent } from '@/runtime/appEvents'
import type { Paging } from '@/domain/paging'
import { usePagedList } from '@/use/pagedList'

/** The settings of this page among those of the user. */
const SORT_FUNCTION = '63'
const PROMOTIONS = 'CX'

/**
 * Tells the two kinds of row in the mixed list apart; goods with an empty planID still count as
 * goods.
 */
export const isPlan = (row: Goods | Plan): row is Plan => 'planID' in row && !!row.planID

interface Opening {
  billType: string
  customerID: string
  warehouseID: string
  keyWords: string
}

/** The goods that the server offers for a part of the bill, and how they are filtered, sorted and shown. */
export function useCatalogue({ billType, customerID, warehouseID, keyWords }: Opening) {
  const isReturn = billType === 'XST'
  const isOwed = billType === 'HHD'

  const query = reactive<GoodsQuery>({
    customerID,
    warehouseID,
    billType,
    itemSort: 'A',
    filterInvItem: 'N',
    keyWords,
    firstType: '',
    firstValue: '',
    secondType: '',
    secondValue: '',
  })
  const categories = shallowRef<readonly Category[]>([])
  const meets = shallowRef<readonly OrderMeet[]>([])
  const meet = shallowRef<OrderMeet>()
  const sortList = shallowRef<readonly SortOption[]>([])
  const goodsSet = shallowRef<readonly Column[]>([])
  const categorySet = shallowRef<readonly Column[]>([])

  const list = usePagedList<Goods | Plan>(
    async (paging) => {
      if (isOwed) return loadOwed(paging)
      // Promotions are chosen like a category, but their rows come from another request.
      return query.firstValue === PROMOTIONS ? listPlans(query, paging) : listGoods(query, paging)
    },
    { size: 15, start: 'manual' },
  )

  /** Goods are owed from an order meeting; without one there are none. */
  async function loadOwed(paging: Paging) {
    // The meetings are read with the first page and the first one is preselected; later pages
    // reuse it. While there is none, each load asks again.
    if (!meet.value) {
      meets.value = await listOrderMeets(customerID)
      meet.value = meets.value[0]
    }
    return meet.value ? listOwedGoods(query, meet.value.salOrderMeetID, paging) : []
  }

  // The categories are those of the whole part, whatever is chosen among them.
  const whole = { ...query }
  async function loadCategories() {
    // A failed reading keeps the former categories, so callers need no handling of their own.
    categories.value = await listCategories(whole).catch(() => categories.value)
  }

  /** Stock says nothing about goods that come back. */
  function takeGoodsSet(rows: readonly Column[]) {
    goodsSet.value = isReturn
      ? rows.filter(({ prop }) => prop !== 'displayInventoryItems' && prop !== 'inventory')
      : rows
    // The stock filter follows the column setting: on unless the row says N, off when the row is
    // missing. Returns have just lost that row, so their filter is always N.
    const stocked = goodsSet.value.find(({ prop }) => prop === 'displayInventoryItems')
    query.filterInvItem = stocked && stocked.isShow !== 'N' ? 'Y' : 'N'
  }

  /** The settings say how the goods are asked for; when they can't be read, the goods come all the same. */
  async function start() {
    // Not awaited, so slow categories don't hold up the goods.
    if (!isOwed) void loadCategories()
    const [sort, goodsRows, categoryRows] = await Promise.allSettled([
      fetchItemSort(SORT_FUNCTION),
      listColumns(350),
      listColumns(356),
    ])
    if (sort.status === 'fulfilled') {
      sortList.value = sort.value.sortList ?? []
      // The ticked option wins, then the first one offered, then the initial A.
      query.itemSort = sort.value.tickValue || sortList.value[0]?.value || query.itemSort
    }
    if (categoryRows.status === 'fulfilled') categorySet.value = categoryRows.value
    if (goodsRows.status === 'fulfilled') takeGoodsSet(goodsRows.value)
    // Must come after the settings above, or the first page would be asked for with the wrong
    // order and stock filter.
    await list.reload()
  }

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
    meets,
    meet,
    sortList,
    goodsSet,
    categorySet,
    columns: computed(() => goodsColumns(goodsSet.value)),
    start,

    choice: computed<CategoryChoice>({
      get: () => query,
      // Writes into the existing query instead of replacing it, because the list's loader holds
      // that same object.
      set(chosen) {
        Object.assign(query, chosen)
        void list.reload()
      },
    }),
    chooseMeet(chosen: OrderMeet) {
      meet.value = chosen
      void list.reload()
    },
    search(text: string) {
      query.keyWords = text
      void list.reload()
    },

    chooseSort(value: string) {
      query.itemSort = value
      void list.reload()
      // Marks the chosen option with 1 and blanks the others, in copies; sortList itself stays as
      // loaded.
      const options = sortList.value.map((option) => ({ ...option, remark: option.value === value ? 1 : '' }))
      // The list doesn't wait for this, and a refused save leaves the new order in use on the
      // page.
      void isSaved(saveItemSort(SORT_FUNCTION, options))
    },
    async changeSettings(funcCode: 350 | 356, rows: readonly Column[]) {
      // After a refusal, columns, categories and list stay as they were.
      if (!(await isSaved(saveColumns(funcCode, rows)))) return
      if (funcCode === 350) {
        // Runs before the reload below, since showing or hiding the stock column changes which
        // goods are asked for.
        takeGoodsSet(rows)
        emitAppEvent('goodsColumns')
      } else {
        categorySet.value = rows
        await loadCategories()
      }
      await list.reload()
    },
  }
}
