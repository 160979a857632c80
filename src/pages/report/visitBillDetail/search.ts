/*
 * Searches saved bills of one family at a time and keeps the filters, list, counts and sums in
 * step. All criteria are built once from the start; `suitFilters` then shows, hides and fills them
 * for the current family. Applying the filters reloads the list, whose loader stores the query
 * that the counts and sums share. Changing the tab goes the same way again, with the new family's
 * own states.
 */
import { computed, reactive, shallowRef } from 'vue'
import { countBills, listBills, sumBills, type BillQuery, type BillSums } from '@/api/billQuery'
import {
  among,
  customers,
  dates,
  lettered,
  more,
  printed,
  staff,
  typed,
  vehicles,
  warehouses,
} from '@/components/filter/criteria'
import type { Choice } from '@/domain/choice'
import { offer, type Criterion } from '@/domain/filterCriteria'
import type { Paging } from '@/domain/paging'
import { quotedIds } from '@/domain/quotedIds'
import { readPower, readUserType } from '@/store/session'
import { useFilters } from '@/use/filters'
import { useLoaded } from '@/use/loaded'
import { usePagedList } from '@/use/pagedList'
import type { Family } from './families'
import type { Start } from './start'

/** These suit every kind of bills; the others show where a kind names them. */
const COMMON = ['range', 'more', 'billNoNew', 'createUser', 'remark', 'billTypeSelect']
/**
 * Hidden from users who are limited to their own bills, even where a family names them.
 */
const OWN_BILLS_HIDE = ['salesman', 'handle', 'deliverUser', 'entryUser']

/** The server takes these as a list, not in quotes. */
const plain = { selectFormat: undefined }
/**
 * An empty text must give an empty list, as splitting it would give one empty entry.
 */
const listOf = (text: unknown) => (text ? String(text).split(',') : [])

function criteriaFor({ range, days, person }: Start) {
  const criteria = {
    range: { ...dates(days), nextLimit: 1, ...(range && { selected: range }) },
    customer: customers(),
    salesman: staff(),
    handle: staff('handleID', '经手人'),
    deliverUser: staff('deliverUserID', '配送员'),
    entryUser: staff('entryUserID', '盘点人'),
    billStatus: among('billStatus', '单据状态'),
    more,
    vehicle: vehicles(),
    billNoNew: typed('billNoNew', '单号'),
    cleanSearchType: among(
      'cleanSearchType',
      '清欠情况',
      lettered('现结', '已清欠', '未清欠未对账', '未清欠已对账'),
    ),
    inWarehouse: warehouses('inWarehouseID', '入货仓库'),
    outWarehouse: warehouses('outWarehouseID', '出货仓库'),
    warehouse: warehouses(),
    createUser: staff('createUserID', '制单人'),
    billTypeSelect: { ...among('billTypeSelect', '单据类型'), ...plain },
    signOrderStatus: among('signOrderStatus', '签收状态', lettered('全量签收', '部分签收', '拒收', '未签收')),
    promotionType: {
      ...among(
        'promotionType',
        '明细状态',
        lettered('仅销售', '仅退货', '仅换货', '混合', '升价', '降价', '含赠', '兑付'),
      ),
      ...plain,
    },
    remark: typed('remark', '备注'),
    isPrintEd: printed,
  } satisfies Record<string, Criterion>
  // The filter's name may come from the page's address, so the cast proves nothing: an unknown
  // name finds no criterion, and the person is ignored.
  const asked = criteria[person?.filter as 'salesman'] as Criterion | undefined
  if (asked) asked.list = person!.list
  return criteria
}

/** Saved bills, one kind at a time, with what is asked of them. */
export function useBillSearch(
  start: Start,
  tabs: readonly Family[],
  subTypes: Record<string, readonly Choice[] | undefined>,
) {
  const { isVisit = false, billNo = '', customerID } = start
  const power = readPower()
  // Any value but "N" limits the user, a missing one too; type "001" is exempt.
  const isLimited = power.isOnlyOneselfBill !== 'N' && readUserType() !== '001'

  const filters = useFilters(criteriaFor(start))
  // Without a family in the start, `tabs` must hold at least one.
  const family = shallowRef(start.family ?? tabs[0]!)
  /** Companies whose customers settle together keep their collections apart. */
  const billType = computed(() =>
    family.value.billType === 'SKD' && power.isSettlementCustomer === 'Y' ? 'SKJ' : family.value.billType,
  )

  // Called without an argument when the tab changes, so the opener's states and sub-types count
  // for the first family only.
  function suitFilters({ states, subTypes: parts }: Pick<Start, 'states' | 'subTypes'> = {}) {
    const { bar, panel, states: all, shown, done } = family.value
    const isOffered = (key: string) =>
      (bar.includes(key) || panel.includes(key)) &&
      !(isLimited && OWN_BILLS_HIDE.includes(key)) &&
      !(customerID && key === 'customer')
    for (const [key, entry] of Object.entries(filters.criteria)) {
      if (COMMON.includes(key)) continue
      entry.hide = !isOffered(key)
      entry.placement = bar.includes(key) ? 'out' : 'in'
    }

    // `isPaid` goes before the opener's states, and these before the family's letters, where "ABC"
    // spreads into A, B and C. It is read from `start`, so it outlasts a change of tab.
    const wanted = start.isPaid ? [done] : states?.length ? states : [...shown]
    const some = (options: readonly Choice[], letters: readonly unknown[]) =>
      options.filter(({ value }) => letters.includes(value))
    const { billStatus, billTypeSelect } = filters.criteria
    // Letters that the family doesn't have are dropped here.
    offer(billStatus, all, some(all, wanted))
    const found = subTypes[family.value.billType] ?? []
    offer(billTypeSelect, found, some(found, parts ?? []))
    billTypeSelect.hide = !found.length
  }
  suitFilters(start)

  /** What the server is asked, apart from the page. */
  function query(): BillQuery {
    // A visit is asked for by type and number alone; the filters don't count.
    if (isVisit) return { billType: billType.value, billNo }
    const { billTypeSelect, ...fields } = filters.fields
    const kinds = listOf(fields.promotionType)
    // The order matters: what follows the spread fields replaces them. With D and E chosen,
    // `promotionTypeNew` becomes D and `promotionType` E, and a fixed customer wins over the
    // filter's field.
    return {
      ...fields,
      billType: billType.value,
      billNo,
      billTypeSelect: billTypeSelect ? listOf(billTypeSelect) : '',
      // What an order holds, and how it sells.
      ...(!filters.criteria.promotionType.hide && {
        promotionTypeNew: kinds.filter((kind) => kind <= 'D'),
        promotionType: kinds.filter((kind) => kind > 'D'),
      }),
      ...(customerID && { customerID: quotedIds([customerID]) }),
    }
  }

  // Set by the list's loader. The counts and sums read it without a check, so they start by hand
  // and never before the list.
  let asked: BillQuery & Paging
  const counts = useLoaded(() => countBills(asked), {}, { start: 'manual' })
  const sums = useLoaded<BillSums | undefined>(() => sumBills(asked), undefined, { start: 'manual' })
  const hasSums = computed(() => !isVisit && family.value.hasSums)

  const bills = usePagedList(
    (paging) => {
      // Must be set before the two reloads below. The counts are asked for with the first page
      // only, the sums with every page, and the list waits for neither.
      asked = { ...query(), ...paging }
      if (paging.page === 1) void counts.reload()
      if (hasSums.value) void sums.reload()
      return listBills(asked)
    },
    { size: 20, start: 'manual' },
  )
  filters.onApply(() => bills.reload())
  // Nothing has loaded so far; this first search needs the handler above to be registered.
  filters.apply()

  return reactive({
    filters,
    bills,
    counts,
    sums,
    hasSums,
    family,
    turnTo(tab: Family) {
      // The family goes first, as `suitFilters` and the query read it. The old sums are cleared
      // because a family without sums would never replace them.
      family.value = tab
      sums.value = undefined
      suitFilters()
      filters.apply()
    },
  })
}
