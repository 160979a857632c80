import { computed, reactive, shallowRef } from 'vue'
import {
  listEntryCategories,
  listEntryGoods,
  listPlans,
  listPromisedGoods,
  type BillHead,
  type DetailQuery,
  type GoodsQuery,
  type ListedGoods,
} from '@/api/classicGoods'
import type { Category } from '@/api/saleEntry'
import type { CategoryChoice } from '@/components/bill/CategoryList.vue'
import type { BillType } from '@/domain/bill/billType'
import type { ClassicKind } from '@/domain/classic/kind'
import type { ClassicLine } from '@/domain/classic/line'
import type { OfferedPlan } from '@/domain/classic/sets'
import type { Paging } from '@/domain/paging'
import { usePagedList } from '@/use/pagedList'
import { useSearchText } from '@/use/searchText'

/** How the server lists the goods of a business. */
export interface GoodsSource {
  saleType: string
  /** All goods. */
  searchType: string
  /** Further lists that stand among the categories, by value or name, such as what the customer bought before. */
  tags: readonly string[]
  /** Without categories there is one list. */
  hasCategories: boolean
  /** The business sorts its goods in its own way. */
  hasOwnCategories?: boolean
  /** The type of bill under which the server lists the goods, where the bill itself names none. */
  listedFor?: string
  /** What the server wants to know besides about a goods that is opened. */
  detail?: Pick<DetailQuery, 'saleType' | 'searchType'>
  /** Every line begins with the remark that the enterprise wants on it. */
  hasUsualRemark?: boolean
  /** What is typed or scanned is looked for in the list that is open, such as what was bought before. */
  staysInTag?: boolean
  /** They are added to an order that is being delivered. */
  isDelivery?: boolean
  /** Who turns to all goods sees them all, whatever he looked for. */
  tagsEndSearch?: boolean
  /** What is scanned is looked for among all goods, whatever is open. */
  scansAll?: boolean
  /** The line of a goods that is opened with prices of the business. */
  priced?(goods: ClassicLine): ClassicLine
}

export type ListedRow = ListedGoods | OfferedPlan
export const isPlan = (row: ListedRow): row is OfferedPlan => !!(row as OfferedPlan).planID

/** Lists of what is offered beside the goods, by the value of their tag or its name. They can't be searched. */
type Offers = (query: object, paging: Paging, options: { showLoading: boolean }) => Promise<ListedRow[]>
const OFFERS: Partial<Record<string, Offers>> = {
  Z: listPlans,
  促销: listPlans,
  DF: listPromisedGoods,
  商品兑付: listPromisedGoods,
}
const offersOf = (tag?: Category) => tag && (OFFERS[tag.value] ?? OFFERS[tag.text])

/** A row without categories is a list of its own. */
const isTag = ({ secondList }: Category) => !secondList

/** The goods that can go into a bill, by category, by what was typed or by what was scanned. */
export function useGoodsList(
  {
    searchType,
    saleType,
    tags,
    hasCategories,
    hasOwnCategories,
    staysInTag,
    tagsEndSearch,
    scansAll,
    isDelivery,
    listedFor,
  }: GoodsSource,
  head: BillHead,
  { hasSets }: ClassicKind,
  /** What is looked for at first. */
  keyWords = '',
) {
  const all: CategoryChoice = { firstValue: searchType, firstType: '', secondType: '', secondValue: '' }
  const query = reactive<GoodsQuery>({
    ...head,
    ...(listedFor && { billType: listedFor }),
    saleType,
    searchType,
    keyWords,
    barCode: '',
    brandID: '',
    itemTypeID: '',
  })
  const list = usePagedList<ListedRow>(
    async (paging): Promise<ListedRow[]> => {
      // Those that didn't come are asked for with the next list.
      if (hasCategories && paging.page === 1 && !categories.value.length) void loadCategories()
      // Rows that are there are brought up to date without a word.
      const options = { showLoading: !list.rows.length }
      const load = (hasSets && offers.value) || listEntryGoods
      const rows = await load({ ...query }, paging, options)
      return isDelivery ? rows.map((row) => ({ ...row, isDelivery })) : rows
    },
    { size: 15, start: 'manual' },
  )
  const categories = shallowRef<readonly Category[]>([])
  const choice = shallowRef(all)
  const tag = computed(() =>
    categories.value.find((row) => isTag(row) && row.value === choice.value.firstValue),
  )
  const offers = computed(() => offersOf(tag.value))

  async function loadCategories() {
    const { outWarehouseID, warehouseID = outWarehouseID, billType } = head
    const business = { saleType: hasOwnCategories ? saleType : '', billType: billType ?? '' }
    const rows = await listEntryCategories({ warehouseID, searchType, ...business }).catch(() => [])
    const isOffered = ({ value, text }: Category) =>
      [searchType, ...tags].some((name) => name === value || name === text)
    categories.value = rows.filter((row) => !isTag(row) || isOffered(row))
  }
  void list.reload()

  function find(fields: Partial<GoodsQuery>) {
    Object.assign(query, { barCode: '' }, fields)
    void list.reload()
  }
  const leaveOffers = () => offers.value && (choice.value = all)

  const { text, now } = useSearchText((keyWords) => {
    // Elsewhere whoever types looks for any goods, also beside those that were bought before.
    if (keyWords) leaveOffers()
    find({ keyWords, searchType: ((staysInTag || !keyWords) && tag.value?.value) || searchType })
  }, keyWords)

  function showAll(fields: Partial<GoodsQuery> = {}) {
    choice.value = all
    find({ ...fields, searchType, brandID: '', itemTypeID: '' })
  }

  return {
    list,
    categories,
    choice: computed({
      get: () => choice.value,
      set(chosen) {
        choice.value = chosen
        const { firstValue: brandID, secondValue: itemTypeID } = chosen
        if (tag.value) Object.assign(query, { searchType: tag.value.value, brandID: '', itemTypeID: '' })
        else Object.assign(query, { searchType, brandID, itemTypeID })
        if (text.value && (offers.value || (tagsEndSearch && tag.value))) now('')
        else find({})
      },
    }),
    isPromised: computed(() => !!hasSets && offers.value === listPromisedGoods),
    text,
    showAll,
    search() {
      leaveOffers()
      now()
    },
    scanned(barCode: string) {
      if (scansAll) return showAll({ barCode })
      leaveOffers()
      find({ barCode, searchType: (staysInTag && tag.value?.value) || searchType })
    },
  }
}

const SEARCH_TYPES: Partial<Record<BillType, string>> = { XSD: 'B', XST: 'A', CHD: 'B', HHD: 'F' }

/** The goods that can change hands at once, by the kind of bill. */
export const spotSource = ({ billType, isOwed }: ClassicKind): GoodsSource => ({
  saleType: 'A',
  searchType: (billType && SEARCH_TYPES[billType]) ?? 'B',
  tags: ['促销', '历史', '新品', '商品兑付'],
  hasCategories: !isOwed,
  hasUsualRemark: true,
  staysInTag: true,
})
