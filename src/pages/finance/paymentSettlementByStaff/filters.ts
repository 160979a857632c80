/*
 * Builds the criteria that narrow down hand-in bills, and keeps a text of those in force. Three
 * small makers shape the fields, and one table holds those whose keys the query also needs. The
 * summary is worked out once at setup and again after each apply, while the query is put together
 * only when it is called for.
 */
import { shallowRef } from 'vue'
import { SOURCES } from '@/api/filterSources'
import { lettered, more, period } from '@/components/filter/criteria'
import { withLists, type ChooserOptions, type Criterion } from '@/domain/filterCriteria'
import { endedParts, filterSummary } from '@/domain/filterSummary'
import { useFilters } from '@/use/filters'

const chooser = (submitText: string, source: ChooserOptions): Criterion => ({
  type: 'select',
  showSearch: true,
  submitText,
  ...source,
})
const among = (submitText: string, ...words: string[]): Criterion => ({
  type: 'select',
  submitText,
  options: lettered(...words),
})
const tick = (text: string): Criterion => ({
  type: 'single-check',
  options: [{ value: 'Y', text }],
  selected: 'N',
  defaultValue: 'N',
})

/**
 * The keys serve twice: as criteria in the panel and as the names handed to withLists. A key added
 * here therefore reaches the query as well.
 */
const LISTS = {
  settlementCustomerIDList: chooser('结算单位', SOURCES.handInCustomers),
  customerIDList: chooser('客户', SOURCES.handInCustomers),
  billAndPayList: among('状态', '待交单', '待交款', '已交单', '已交款'),
  confirmCheckoutTypeList: among('交款类型', '现款', '预收款', '挂账'),
  label: chooser('标签', SOURCES.handInLabels),
  confirmBillUserIDList: chooser('确认交单人', SOURCES.staff),
  confirmCheckoutUserIDList: chooser('确认交款人', SOURCES.staff),
}

/** What narrows down the bills of one salesman. The number is typed in the bar. */
export function useHandInFilters(hasUnits: boolean) {
  // Must follow the spread of LISTS, since the later key wins. It works on a copy, so the shared
  // table keeps no trace of hasUnits.
  const filters = useFilters({
    sourceBillNo: { type: 'custom', placement: 'out', submitText: '单号' },
    date: period(),
    more,
    ...LISTS,
    settlementCustomerIDList: { ...LISTS.settlementCustomerIDList, hide: !hasUnits },
    isRed: tick('过滤红冲单据'),
    dealDate: tick('仅展示单据日期与制单日期不一致单据'),
  })
  // The few that are told first stand last in the panel, or not in it.
  const { date, sourceBillNo, isRed, dealDate, ...others } = filters.criteria
  const told = () => [date, sourceBillNo, isRed, dealDate, ...Object.values(others)]
  const summary = shallowRef('')
  const tell = () => (summary.value = endedParts(filterSummary(told()), ';'))
  tell()
  filters.onApply(tell)

  return {
    filters,
    summary,
    query: () => withLists(filters.fields, ...Object.keys(LISTS)),
  }
}
