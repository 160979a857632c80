import { computed, shallowRef } from 'vue'
import {
  queryCapital,
  queryCustomerAccount,
  queryOrderAccount,
  queryWarehouseAccount,
  type CustomerAccount,
  type PeriodQuery,
} from '@/api/home'
import { getNowFormatDate, periodRange } from '@/domain/dates'
import { navigateTo } from '@/runtime/navigation'
import { useLoaded } from '@/use/loaded'
import { periodsOf } from './period'

/** What the user looks at. Homes stay open past midnight: he sees today until he has picked another day. */
interface Choice {
  /** Of the period. */
  index: number
  today: string
  /** The values that he has picked, by period. */
  picked: Record<number, string | undefined>
}

/** The company's figures of a day, a month or a year. */
export function useOverview() {
  const choice = shallowRef<Choice>({ index: 0, today: getNowFormatDate(new Date()), picked: {} })
  const periods = computed(() =>
    periodsOf(choice.value.today).map((period, at) => ({
      ...period,
      value: choice.value.picked[at] ?? period.value,
    })),
  )
  const index = computed(() => choice.value.index)
  const period = computed(() => periods.value[index.value]!)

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

  /** The choice whose figures are on the page; it comes back when another one gets no answer. */
  let shown = { choice: choice.value, value: period.value.value }
  async function choose(index: number, value?: string) {
    const { picked } = choice.value
    const today = getNowFormatDate(new Date())
    // The current day, month or year goes on with the time.
    const isCurrent = value === periodsOf(today)[index]!.value
    const asked = {
      index,
      today,
      picked: value ? { ...picked, [index]: isCurrent ? undefined : value } : picked,
    }
    choice.value = asked
    const answered = await Promise.all(parts.map((each) => each.reload()))
    if (choice.value !== asked) return
    if (!answered.some(Boolean)) {
      choice.value = shown.choice
      return
    }
    // The former period's figure must not stand under this one.
    if (period.value.value !== shown.value)
      for (const each of parts) if (each.isFailed) each.value = undefined
    shown = { choice: asked, value: period.value.value }
  }

  /** What an answer leaves out is as it was before, for the same period. */
  const customers: ReturnType<typeof newPart<CustomerAccount>> = part(async (asked) => {
    const answer = await queryCustomerAccount(asked)
    return answer && asked.queryDate === shown.value ? { ...customers.value, ...answer } : answer
  })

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
    customers,
    stock: part(queryWarehouseAccount),
    orders: part(queryOrderAccount),
    hasFailed: computed(() => parts.some(({ isFailed }) => isFailed)),
    load: () => choose(index.value),
    choose,
    pick: (value: string) => choose(index.value, value),
    range,
    openCashFlow: () => open('/pages/report/cashFlow?isJump=Y'),
    openReceivables: () => open('/pages/report/customerRecord'),
  }
}
