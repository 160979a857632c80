import { fetchOverlay } from '@/runtime/overlay'

export interface SplitOptions<R extends object> {
  title: string
  /** What is spread, and where a rest can go, in words. */
  textName: string
  textWord: string
  amount: number
  rows: readonly R[]
  columns: readonly { text: string; value: keyof R & string }[]
  /** The column that is edited. */
  field: keyof R & string
  /** The row that can take the rest; -1 when there is none. */
  restIndex: number
  /** Whether it takes what is left; usually when it ends above 0. */
  takesRest?(ends: number, left: number): boolean
  /** The most for a row. */
  limit?(row: R): number
  /** Rows may go below 0; without limits those do that are below 0 by default. */
  isSigned?: boolean
  /** The amounts that "还原默认" brings back. */
  defaults: number[]
  /** Brings back rows read anew instead, with their amounts. */
  renew?(): Promise<readonly R[]>
}

/** Lets the user spread an amount over rows; gives an amount for each, or nothing when he closed it. */
export const splitAmount = <R extends object>(options: SplitOptions<R>) =>
  fetchOverlay<number[]>(() => import('./SplitPopup.vue'), options)
