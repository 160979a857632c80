import { lettered } from '@/components/filter/criteria'
import type { ByBillType } from '@/domain/bill/billType'
import type { Choice } from '@/domain/choice'

/** A kind of bills, which has a tab of its own. */
export interface Family {
  name: string
  billType: string
  states: readonly Choice[]
  /** The letters of those that are shown at first. */
  shown: string
  /** What a report of paid bills leads to. */
  done: string
  /** The filters that suit it, besides those that suit all. */
  bar: readonly string[]
  panel: readonly string[]
  hasSums: boolean
}

const USUAL = lettered('待审核', '已审核', '已红冲', '已作废')
const OF_FEES = lettered('草稿', '已支付', '已审核', '已红冲', '已作废')
const OF_ORDERS = lettered('待调度', '待配送', '已发货', '已作废')
const OF_VISIT_ORDERS = lettered('待审核', '待出库', '待装车', '待配送', '已签收', '已作废')

type Tab = Omit<Family, 'billType'>

const tab = (
  name: string,
  bar: string,
  panel: string,
  more: Partial<Pick<Tab, 'states' | 'shown' | 'done' | 'hasSums'>> = {},
): Tab => ({
  name,
  states: USUAL,
  shown: 'ABC',
  done: 'B',
  hasSums: true,
  ...more,
  bar: bar.split(' '),
  panel: panel.split(' '),
})

const noSums = { hasSums: false }
const order = { states: OF_ORDERS, shown: 'ABCD', done: 'C' }
const sale = 'billStatus deliverUser warehouse cleanSearchType isPrintEd'

/** The server lists these among the bills of another tab, or not at all. */
const NO_TAB = undefined

/** In the order of the tabs. */
const TABS: ByBillType<Tab | undefined> = {
  CXD: tab('车销', 'customer salesman', 'billStatus warehouse', noSums),
  XSD: tab('销售类', 'customer salesman', sale),
  XST: tab('退换类', 'customer salesman', sale),
  DHD: tab('订货', 'customer salesman', 'billStatus isPrintEd'),
  SKD: tab('收款', 'customer salesman', 'billStatus isPrintEd'),
  FYD: tab('费用', 'customer handle', 'billStatus deliverUser isPrintEd', { states: OF_FEES, shown: 'ABCD' }),
  XSY: tab('销售类订单', 'customer salesman deliverUser', 'billStatus warehouse isPrintEd', order),
  XTY: tab('退换类订单', 'customer salesman deliverUser', 'billStatus warehouse isPrintEd', order),
  DBD: tab('调拨', 'billStatus', 'salesman inWarehouse outWarehouse isPrintEd'),
  PKD: tab('盘点', 'entryUser', 'billStatus warehouse isPrintEd', noSums),
  WLHS: tab('物料回收', 'customer handle', 'billStatus warehouse', noSums),
  WLTF: tab('物料投放', 'customer handle', 'billStatus warehouse', noSums),
  ZHD: tab('综合单据', 'customer salesman', 'warehouse', { states: [], shown: '', hasSums: false }),
  FX: tab('访销单', 'customer salesman', `${sale} vehicle signOrderStatus promotionType`, {
    states: OF_VISIT_ORDERS,
    shown: 'ABCDE',
  }),

  CHD: NO_TAB,
  HHD: NO_TAB,
  CHDD: NO_TAB,
  HDD: NO_TAB,
  DH: NO_TAB,
  CGD: NO_TAB,
  CGT: NO_TAB,
  SKJ: NO_TAB,
  JHD: NO_TAB,
  JRD: NO_TAB,
  JOD: NO_TAB,
  FHD: NO_TAB,
  FOD: NO_TAB,
  TZD: NO_TAB,
}

export const FAMILIES: readonly Family[] = Object.entries(TABS).flatMap(([billType, found]) =>
  found ? [{ billType, ...found }] : [],
)

export const familyOf = (billType?: string) => FAMILIES.find((each) => each.billType === billType)
