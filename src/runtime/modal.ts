import { defineAsyncComponent } from 'vue'
import { openOverlay } from './overlay'

export interface ModalOptions {
  title?: string
  text: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  closeOnOverlay?: boolean
  /** An information sign above the title. */
  isNotice?: boolean
}

const ModalBox = defineAsyncComponent(() => import('./ModalBox.vue'))

/** Asks on the top page. Undefined: neither button, but the back key, a tap outside, or the page was closed. */
export const confirm = (options: ModalOptions) => openOverlay<boolean>(ModalBox, options)
