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
  /** The button that agrees is red. */
  isDangerous?: boolean
  /** An information sign above the title. */
  isNotice?: boolean
  /** Done after the confirming tap: the box closes with its end, and stays open when it throws. */
  run?: () => Promise<unknown>
}

const load = () => import('./ModalBox.vue')

/** Fetches the box, so that it can ask without a network, too. */
export const fetchModalAhead = () => void load().catch(() => {})

/** Asks on the top page. Undefined: neither button, but the back key, a tap outside, or the page was closed. */
export const confirm = (options: ModalOptions) => fetchOverlay<boolean>(load, options)
