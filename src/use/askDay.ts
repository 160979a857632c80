import { getNowFormatDate } from '@/domain/dates'
import { fetchOverlay } from '@/runtime/overlay'

interface Options {
  /** Fewer of them ask for a month or a year. */
  columns?: readonly ('year' | 'month' | 'day')[]
  /** The first year that is offered. */
  since?: number
  /** The last day that is offered. */
  until?: string
}

/** Lets the user pick a day, as 2024-05-15, beginning with the given one or today; undefined when he closed it. */
export const askDay = (day: string, options: Options = {}) =>
  fetchOverlay<string>(() => import('@/components/DateSheet.vue'), {
    day: day || getNowFormatDate(new Date()),
    ...options,
  })
