/** The states of a bill, by their letters from "A" on. */
interface States {
  states: readonly string[]
  /** In these it has changed stock and money; in others not yet, or no longer. */
  booked: string
  /** Undone after it was booked, and called off before. */
  struck?: string
  void: string
}

/** Nothing moves before somebody has approved it. */
const REVIEWED: States = {
  states: ['待审核', '已审核', '已红冲', '已作废'],
  booked: 'B',
  struck: 'C',
  void: 'D',
}
/** Goods and money have changed hands in the shop; the office only looks it over. */
const ON_THE_SPOT: States = { ...REVIEWED, booked: 'AB' }
const PAID_OUT: States = {
  states: ['草稿', '已支付', '已审核', '已红冲', '已作废'],
  booked: 'BC',
  struck: 'D',
  void: 'E',
}
/** An order changes nothing itself: the bill of its delivery does. */
const ORDER: States & { done: string } = {
  states: ['待调度', '待配送', '已发货', '已作废'],
  booked: '',
  void: 'D',
  done: 'C',
}
const VISIT_ORDER: typeof ORDER = {
  states: ['待审核', '待出库', '待装车', '待配送', '已签收', '已作废'],
  booked: '',
  void: 'F',
  done: 'E',
}
/** Holds other bills, which do the work. */
const COVER: States = { ...REVIEWED, booked: '' }

interface Kind extends States {
  name: string
  /** Its goods leave `outWarehouseID`, come into `inWarehouseID`, or both. */
  goods?: 'out' | 'in' | 'both'
  /** It adds to what a customer has to get from an order meeting, or hands some of it over. */
  owedGoods?: 1 | -1
  /** The state in which an order is delivered, and the bill that it became. */
  done?: string
  becomes?: 'XSD' | 'XST' | 'CHD' | 'HHD' | 'JRD' | 'FHD'
  /** Nobody pays for its goods: they were paid for, promised or lent. */
  isFree?: boolean
}

/** All that tells one type of bill from another in the books. */
export const BILL_KINDS = {
  XSD: { name: '销售单', ...ON_THE_SPOT, goods: 'out' },
  XST: { name: '销售退货单', ...ON_THE_SPOT, goods: 'in' },
  CHD: { name: '换货单', ...ON_THE_SPOT, goods: 'both', isFree: true },
  HHD: { name: '还货单', ...ON_THE_SPOT, goods: 'out', owedGoods: -1, isFree: true },
  DHD: { name: '订货单', ...ON_THE_SPOT, owedGoods: 1 },
  /** From a customer, and from a unit that settles for several. */
  SKD: { name: '收款单', ...ON_THE_SPOT },
  SKJ: { name: '收款单', ...ON_THE_SPOT },
  FYD: { name: '费用单', ...PAID_OUT, goods: 'out', isFree: true },
  /** What an agreement promises for a period, in money or in goods. */
  FHD: { name: '协议兑付单', ...REVIEWED, goods: 'out', isFree: true },
  XSY: { name: '销售订单', ...ORDER, becomes: 'XSD' },
  XTY: { name: '退货订单', ...ORDER, becomes: 'XST' },
  HDD: { name: '还货订单', ...ORDER, becomes: 'HHD', isFree: true },
  CHDD: { name: '换货订单', ...ORDER, becomes: 'CHD', isFree: true },
  JOD: { name: '借还货订单', ...ORDER, becomes: 'JRD', isFree: true },
  FOD: { name: '协议兑付订单', ...ORDER, becomes: 'FHD', isFree: true },
  FX: { name: '访销单', ...VISIT_ORDER, becomes: 'XSD' },
  DH: { name: '还货订单', ...VISIT_ORDER, becomes: 'HHD', isFree: true },
  CGD: { name: '采购单', ...REVIEWED, goods: 'in' },
  CGT: { name: '采购退货单', ...REVIEWED, goods: 'out' },
  DBD: { name: '调拨单', ...REVIEWED, goods: 'both' },
  /** Goods that a shop lends, and that go back to it. */
  JHD: { name: '借货单', ...REVIEWED, goods: 'in', isFree: true },
  JRD: { name: '借还货单', ...REVIEWED, goods: 'out', isFree: true },
  PKD: { name: '盘点单', ...REVIEWED, goods: 'in' },
  /** Display materials that go to a shop, and those that come back. */
  WLTF: { name: '物料投放单', ...REVIEWED },
  WLHS: { name: '物料回收单', ...REVIEWED },
  /** A composite bill, and a run of sales from a vehicle. */
  ZHD: { name: '综合单据', ...COVER },
  CXD: { name: '车销单', ...COVER },
} satisfies Record<string, Kind>

export type BillType = keyof typeof BILL_KINDS

/** Orders that a driver takes to the customer, or back from him. */
export const SALES_ORDERS = ['XSY', 'XTY', 'HDD', 'CHDD', 'JOD', 'FOD'] as const satisfies BillType[]

/** "A" and on, as `states` of the kind tells. */
export type BillStatus = 'A' | 'B' | 'C' | 'D' | 'E' | 'F'

interface Stated {
  billType: BillType
  billStatus?: BillStatus
}

export const kindOf = ({ billType }: Pick<Stated, 'billType'>): Kind => BILL_KINDS[billType]

/** Whether it counts: for stock, for balances and for every figure. */
export const isBooked = (bill: Stated) => kindOf(bill).booked.includes(bill.billStatus ?? 'B')

/** The state of an order that waits for its delivery. */
export const stateBefore = (order: Pick<Stated, 'billType'>) =>
  String.fromCharCode(kindOf(order).done!.charCodeAt(0) - 1) as BillStatus

export const isVoid = (bill: Stated) => bill.billStatus === kindOf(bill).void
export const isUndone = (bill: Stated) => isVoid(bill) || bill.billStatus === kindOf(bill).struck
/** An order that its customer has still to get. */
export const isOpenOrder = (bill: Stated) => {
  const { done } = kindOf(bill)
  return !!done && bill.billStatus !== done && !isUndone(bill)
}

/** Of bills that were written as one, those that count: what was struck apart no longer does. */
export function standing<B extends Stated>(bills: readonly B[]): readonly B[] {
  const valid = bills.filter((bill) => !isUndone(bill))
  return valid.length ? valid : bills
}

export const statusText = (bill: Stated) =>
  kindOf(bill).states[(bill.billStatus ?? 'B').charCodeAt(0) - 65] ?? ''
