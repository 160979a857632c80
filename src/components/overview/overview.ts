import { computed, reactive, ref } from 'vue'
import {
  queryCapital,
  queryCustomerAccount,
  queryOrderAccount,
  queryWarehouseAccount,
  type PeriodQuery,
} from '@/api/home'
import { getNowFormatDate, periodRange } from '@/domain/dates'
import { navigateTo } from '@/runtime/navigation'
import { useLoaded } from '@/use/loaded'
import { periodsOf } from './period'

/** The company's figures of a day, a month or a year. */
export function useOverview() {
  let today = getNowFormatDate(new Date())
  const periods = reactive(periodsOf(today))
  /** A home stays open past midnight. What the user hasn't chosen himself is the new day. */
  function followDay() {
    const former = periodsOf(today)
    today = getNowFormatDate(new Date())
    periodsOf(today).forEach(({ value }, at) => {
      if (periods[at]!.value === former[at]!.value) periods[at]!.value = value
    })
  }
  const index = ref(0)
  const period = computed(() => periods[index.value]!)

  const newPart = <T>(query: (asked: PeriodQuery) => Promise<T>) =>
    useLoaded<T | undefined>(
      () => query({ periodType: period.value.periodType, queryDate: period.value.value }),
      undefined,
      { start: 'manual' },
    )
  const parts: ReturnType<typeof newPart<unknown>>[] = []
  /** Further figures of the same period. */
  function part<T>(query: (asked: PeriodQuery) => Promise<T>) {
    const added = newPart(query)
    parts.push(added)
    return added
  }

  const ask = () =>
    Promise.all(parts.map((each) => each.reload())).then((answered) => answered.some(Boolean))
  function load() {
    followDay()
    return ask()
  }

  /** The period whose figures are on the page; it comes back when another one gets no answer. */
  let shown = { at: 0, value: period.value.value }
  async function choose(at: number, chosen?: string) {
    followDay()
    const value = chosen ?? periods[at]!.value
    index.value = at
    period.value.value = value
    const isAnswered = await ask()
    if (index.value !== at || period.value.value !== value) return
    const isNew = at !== shown.at || value !== shown.value
    if (isAnswered) {
      shown = { at, value }
      // The former period's figure must not stand under this one.
      for (const each of parts) if (isNew && each.isFailed) each.value = undefined
    }
    index.value = shown.at
    period.value.value = shown.value
  }

  const range = () => periodRange(period.value.value)
  async function open(route: string) {
    const page = await navigateTo(route)
    page.emit('defaultParams', { range: range() })
  }

  return {
    periods,
    index,
    period,
    part,
    capital: part(queryCapital),
    customers: part(queryCustomerAccount),
    stock: part(queryWarehouseAccount),
    orders: part(queryOrderAccount),
    hasFailed: computed(() => parts.some(({ isFailed }) => isFailed)),
    load,
    choose,
    pick: (value: string) => choose(index.value, value),
    range,
    openCashFlow: () => open('/pages/report/cashFlow?isJump=Y'),
    openReceivables: () => open('/pages/report/customerRecord'),
  }
}
