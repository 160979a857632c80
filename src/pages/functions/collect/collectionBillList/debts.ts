import { computed, reactive, ref, shallowRef } from 'vue'
import { listOpenDebts, type OpenDebt } from '@/api/collections'
import type { IsPage } from '@/components/bill/list/LoadedBar.vue'
import { num } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import type { DateRange } from '@/domain/dates'
import { toFixedRe } from '@/domain/rounding'
import { sumOf } from '@/domain/settlement/amounts'
import { GENERAL_BRAND } from '@/domain/settlement/payment'
import { isSameId } from '@/domain/values'
import { usePagedList } from '@/use/pagedList'
import { useTicks } from '@/use/ticks'

export interface Filter {
  range: DateRange
  customer: readonly Choice[]
  salesman: readonly Choice[]
  brand: readonly Choice[]
  billNo: string
}
export const noFilter = (): Filter => ({
  range: ['', ''],
  customer: [],
  salesman: [],
  brand: [{ text: '综合品牌', value: GENERAL_BRAND }],
  billNo: '',
})
const idsOf = (list: readonly Choice[]) => list.map(({ value }) => value).join(',')

/** Whose debts are listed. */
export type Debtor = Pick<Filter, 'customer' | 'brand'>
const NOBODY: Debtor = { customer: [], brand: [] }

/** The bills that a customer hasn't paid under a financial brand; those that are ticked are collected. */
export function useDebts() {
  const filter = shallowRef(noFilter())
  const debtor = shallowRef(NOBODY)
  const isPage = ref<IsPage>()
  let visit: { customerID?: Choice['value']; shopSalesBillNo?: string } = {}
  /** The number of the visit, as long as its customer isn't changed for another. */
  const visitNumber = (customer?: Choice) =>
    customer && isSameId(customer.value, visit.customerID) ? visit.shopSalesBillNo : undefined

  const list = usePagedList<OpenDebt>(
    async (paging): Promise<OpenDebt[]> => {
      const { customer, brand } = debtor.value
      // Without either the server would list what others owe.
      if (!customer.length || !brand.length) return []
      const { range, salesman, billNo } = filter.value
      const totalAmt = total.value
      const shopSalesBillNo = visitNumber(customer[0])
      if (paging.page === 1) ticks.tick([])
      const query = {
        beginDate: range[0] ?? '',
        endDate: range[1] ?? '',
        customerID: idsOf(customer),
        financialBrandID: idsOf(brand),
        salesmanID: idsOf(salesman),
        ...{ billNo, totalAmt },
        ...(shopSalesBillNo && { shopSalesBillNo }),
        ...(isPage.value !== undefined && { isPage: isPage.value }),
      }
      return listOpenDebts(query, paging)
    },
    { size: 20, id: 'soureBillNo', isWhole: () => isPage.value === 'N' },
  )

  const rows = (): readonly OpenDebt[] => list.rows
  const ticks = useTicks(rows, ({ soureBillNo }) => soureBillNo)
  const total = computed(() => sumOf(ticks.ticked.value, ({ strikAmt }) => toFixedRe(num(strikAmt))))

  /** With what the filter says now. */
  function ask() {
    const { customer, brand } = filter.value
    debtor.value = { customer, brand }
    return list.reload()
  }

  return reactive({
    filter,
    debtor,
    isPage,
    list,
    ...ticks,
    total,
    ask,
    /** On a visit the customer is known. */
    begin(customer: Choice, shopSalesBillNo?: string) {
      filter.value = { ...noFilter(), customer: [customer] }
      visit = { customerID: customer.value, shopSalesBillNo }
      return ask()
    },
    /** Another customer or brand is about to be chosen: until then nobody's bills are there. */
    leave(field: keyof Debtor) {
      debtor.value = { ...debtor.value, [field]: [] }
      isPage.value = ''
      return list.reload()
    },
    setAmount: (bill: OpenDebt, strikAmt: OpenDebt['strikAmt']) =>
      (list.rows = rows().map((row) => (row === bill ? { ...row, strikAmt } : row))),

    /** What is to be settled, with whom. */
    chosen() {
      const [customer] = debtor.value.customer
      const [brand] = debtor.value.brand
      return {
        totalAmt: total.value,
        strikePerOrder: JSON.stringify(ticks.ticked.value.map((row) => ({ ...row, checked: true }))),
        shopSalesBillNo: visitNumber(customer) ?? '',
        customerID: customer?.value,
        customerName: customer?.text,
        financialBrandID: brand?.value,
        financialBrandName: brand?.text,
      }
    },
  })
}
