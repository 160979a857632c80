import { getNowFormatDate } from '@/domain/dates'
import { fetchOverlay } from '@/runtime/overlay'

/** Lets the user pick a day, as 2024-05-15, beginning with the given one or today; undefined when he closed it. */
export const askDay = (day: string) =>
  fetchOverlay<string>(() => import('@/components/DateSheet.vue'), {
    day: day || getNowFormatDate(new Date()),
  })
