import { fetchOverlay } from './overlay'

export interface ModalOptions {
  title?: string
  text: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  closeOnOverlay?: boolean
  /** The button that agrees stands on the left. */
  isReversed?: boolean
  /** An information sign above the title. */
  isNotice?: boolean
  /** Done after the confirming tap: the box closes with its end, and stays open when it throws. */
  run?: () => Promise<unknown>
}

/** Asks on the top page. Undefined: neither button, but the back key, a tap outside, or the page was closed. */
export const confirm = (options: ModalOptions) =>
  fetchOverlay<boolean>(() => import('./ModalBox.vue'), options)
