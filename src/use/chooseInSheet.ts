import { defineAsyncComponent } from 'vue'
import type { ChooserSheet } from '@/domain/filterCriteria'
import { openOverlay } from '@/runtime/overlay'
import type { Choice } from './picker'

const ChooserPopup = defineAsyncComponent(() => import('@/components/ChooserPopup.vue'))

/** Lets the user choose at the bottom of the page; undefined when he closed it without a choice. */
export const chooseInSheet = (popupData: ChooserSheet) => openOverlay<Choice[]>(ChooserPopup, { popupData })
