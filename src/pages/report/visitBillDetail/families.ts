import { lettered } from '@/components/filter/criteria'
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

const family = (
  name: string,
  billType: string,
  bar: string,
  panel: string,
  more: Partial<Pick<Family, 'states' | 'shown' | 'done'>> & { hasSums?: boolean } = {},
): Family => ({
  name,
  billType,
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

export const FAMILIES: readonly Family[] = [
  family('车销', 'CXD', 'customer salesman', 'billStatus warehouse', noSums),
  family('销售类', 'XSD', 'customer salesman', sale),
  family('退换类', 'XST', 'customer salesman', sale),
  family('订货', 'DHD', 'customer salesman', 'billStatus isPrintEd'),
  family('收款', 'SKD', 'customer salesman', 'billStatus isPrintEd'),
  family('费用', 'FYD', 'customer handle', 'billStatus deliverUser isPrintEd', {
    states: OF_FEES,
    shown: 'ABCD',
  }),
  family('销售类订单', 'XSY', 'customer salesman deliverUser', 'billStatus warehouse isPrintEd', order),
  family('退换类订单', 'XTY', 'customer salesman deliverUser', 'billStatus warehouse isPrintEd', order),
  family('调拨', 'DBD', 'billStatus', 'salesman inWarehouse outWarehouse isPrintEd'),
  family('盘点', 'PKD', 'entryUser', 'billStatus warehouse isPrintEd', noSums),
  family('物料回收', 'WLHS', 'customer handle', 'billStatus warehouse', noSums),
  family('物料投放', 'WLTF', 'customer handle', 'billStatus warehouse', noSums),
  family('综合单据', 'ZHD', 'customer salesman', 'warehouse', { states: [], shown: '', hasSums: false }),
  family('访销单', 'FX', 'customer salesman', `${sale} vehicle signOrderStatus promotionType`, {
    states: OF_VISIT_ORDERS,
    shown: 'ABCDE',
  }),
]

export const familyOf = (billType?: string) => FAMILIES.find((each) => each.billType === billType)
