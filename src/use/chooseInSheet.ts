import type { ChooserSheet } from '@/domain/filterCriteria'
import { fetchOverlay } from '@/runtime/overlay'
import type { Choice } from '@/domain/choice'

/** Lets the user choose at the bottom of the page; undefined when he closed it without a choice. */
export const chooseInSheet = (popupData: ChooserSheet) =>
  fetchOverlay<Choice[]>(() => import('@/components/ChooserPopup.vue'), { popupData })
