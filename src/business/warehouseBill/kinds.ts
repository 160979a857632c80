import { listInbound, listOutbound } from '@/api/warehouseBills'
import { MOVE_KINDS, type MoveKind } from '@/domain/bill/movedLine'

/** Goods that leave a warehouse, or come into one: the keeper's pages for both are the same. */
export interface WarehouseKind {
  type: 'CK' | 'RK'
  /** As the lists ask for it. */
  way: 'O' | 'I'
  word: '出库' | '入库'
  move: MoveKind
  list: typeof listOutbound
  /** The settings of what the rows show: of a bill that waits, and of an old one. */
  columns: { editing: number; reading: number }
  /** The states of its old bills. */
  done: readonly string[]
}

export const OUTBOUND: WarehouseKind = {
  type: 'CK',
  way: 'O',
  word: '出库',
  move: MOVE_KINDS.CK!,
  list: listOutbound,
  columns: { editing: 462, reading: 463 },
  done: ['B', 'C'],
}

export const INBOUND: WarehouseKind = {
  type: 'RK',
  way: 'I',
  word: '入库',
  move: MOVE_KINDS.RK!,
  list: listInbound,
  columns: { editing: 464, reading: 465 },
  done: ['B'],
}
