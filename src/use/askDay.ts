import { defineAsyncComponent } from 'vue'
import { getNowFormatDate } from '@/domain/dates'
import { openOverlay } from '@/runtime/overlay'

const DateSheet = defineAsyncComponent(() => import('@/components/DateSheet.vue'))

/** Lets the user pick a day, as 2024-05-15, beginning with the given one or today; undefined when he closed it. */
export const askDay = (day: string) =>
  openOverlay<string>(DateSheet, { day: day || getNowFormatDate(new Date()) })
