import { getNowFormatDate, type DateRange } from '@/domain/dates'
import { fetchOverlay } from '@/runtime/overlay'

interface Options {
  /** Fewer of them ask for a month or a year. */
  columns?: readonly ('year' | 'month' | 'day')[]
  /** The first year that is offered. */
  since?: number
  /** The first day, and the last one that is offered. */
  from?: string
  until?: string
}

/** Lets the user pick a day and an hour that is still to come, as "2024-05-15 14:00"; undefined when he closed it. */
export const askHour = (hour: string) =>
  fetchOverlay<string>(() => import('@/components/HourSheet.vue'), { hour })

/** Lets the user pick coming days, from one to another; both are empty when he cleared them. */
export const askComingDays = (title: string, [startDate, endDate]: DateRange) =>
  fetchOverlay<DateRange>(() => import('@/components/ComingDaysSheet.vue'), { title, startDate, endDate })

/** Lets the user pick a day, as 2024-05-15, beginning with the given one or today; undefined when he closed it. */
export const askDay = (day: string, options: Options = {}) =>
  fetchOverlay<string>(() => import('@/components/DateSheet.vue'), {
    day: day || getNowFormatDate(new Date()),
    ...options,
  })
