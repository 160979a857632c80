/*
 * Lists the tasks a user can carry out at a shop as plain data: how each looks, what it requires,
 * and how it begins. openTask reads a row, resolves `page`, notes `menu` and calls `open` with the
 * visit and the route. Rows with simple needs write `open` in place, while the others point to
 * functions shared with the tap handling. Bills, agreements and vehicle sales have to be prepared
 * or noted before their page opens, so the order inside those closures matters.
 */
import type { Component } from 'vue'
import IconExchange from '~icons/tabler/arrows-exchange'
import IconStore from '~icons/tabler/building-store'
import IconMeeting from '~icons/tabler/calendar-event'
import IconCamera from '~icons/tabler/camera'
import IconCash from '~icons/tabler/cash'
import IconStock from '~icons/tabler/clipboard-data'
import IconOrder from '~icons/tabler/clipboard-list'
import IconAgreement from '~icons/tabler/file-text'
import IconHistory from '~icons/tabler/history'
import IconPlace from '~icons/tabler/package-export'
import IconRecycle from '~icons/tabler/package-import'
import IconAdvance from '~icons/tabler/pig-money'
import IconVisitOrder from '~icons/tabler/receipt'
import IconFee from '~icons/tabler/receipt-refund'
import IconStatement from '~icons/tabler/report-money'
import IconBill from '~icons/tabler/shopping-cart'
import IconStar from '~icons/tabler/star'
import IconVehicle from '~icons/tabler/truck-delivery'
import { noteAgreementCustomer } from '@/business/agreement/customer'
import { takeCarts } from '@/business/vehicleSale/carts'
import type { Tint } from '@/components/TintedIcon.vue'
import { navigateTo } from '@/runtime/navigation'
import { COMPOSITE, takeBill, VISIT_ORDER } from './bills'
import { openHistory, openStatement } from './figures'
import { showMallCode } from './mallCode'
import {
  advancesPage,
  collect,
  customerOf,
  debtsPage,
  lend,
  openFor,
  order,
  payFee,
  rate,
  sellFromVehicle,
  takePhotos,
  visitNumber,
  type Visited,
} from './openTask'

/**
 * `page` is kept apart from `open` so that openTask can resolve it and pass it on. Functions that
 * take fewer arguments, such as `rate`, fit `open` as well.
 */
export interface VisitTask {
  /** By which the server grants it; without one the enterprise's settings decide. */
  id?: number
  label: string
  icon: Component
  tint: Tint
  /** Not before the user has signed in. */
  needsVisit?: boolean
  /** What may lie unsent under it. */
  draft?: 'photos' | 'rated'
  /** Whose button rights the opened page has. */
  menu?: number
  /** Where something is written for the page first: which one it is. */
  page?: string | (() => string)
  /**
   * `page` is the resolved route here, and an empty string for a row that has none.
   */
  open(visited: Visited, page: string): unknown
}

/** What can be done at a shop, in the order of the grid. */
export const TASKS: readonly VisitTask[] = [
  {
    id: 68,
    label: '陈列拍照',
    icon: IconCamera,
    tint: 'blue',
    needsVisit: true,
    draft: 'photos',
    open: takePhotos,
  },
  {
    id: 69,
    label: '车销',
    icon: IconVehicle,
    tint: 'orange',
    needsVisit: true,
    menu: 69,
    page: '/pages/functions/car/carExhibition',
    // takeCarts is passed as a step, not called at once: it runs after a vehicle has been found,
    // and `false` from it keeps the page closed.
    open: ({ shop }, page) => sellFromVehicle(page, () => takeCarts(shop)),
  },
  {
    id: 83,
    label: '综合开单',
    icon: IconBill,
    tint: 'red',
    needsVisit: true,
    menu: 83,
    page: '/pages/functions/entry/orderShopping',
    // The same path as 车销, but the bill is taken as COMPOSITE and the page also learns its menu
    // from the query.
    open: ({ shop }, page) => sellFromVehicle(page, () => takeBill(shop, COMPOSITE), { menuID: 83 }),
  },
  {
    id: 70,
    label: '收欠款',
    icon: IconCash,
    tint: 'green',
    needsVisit: true,
    menu: 70,
    page: debtsPage,
    // The amount owed reaches the page just when the enterprise has accounts; otherwise `collect`
    // drops it and sends the visit number.
    open: (visited, page) => collect(visited, page, { arrearAmt: visited.shop.arrearAmt }),
  },
  {
    id: 71,
    label: '收预收',
    icon: IconAdvance,
    tint: 'green',
    needsVisit: true,
    menu: 71,
    page: advancesPage,
    open: collect,
  },
  {
    id: 72,
    label: '费用',
    icon: IconFee,
    tint: 'orange',
    needsVisit: true,
    page: '/pages/functions/storecost',
    open: payFee,
  },
  {
    id: 73,
    label: '订单',
    icon: IconOrder,
    tint: 'blue',
    needsVisit: true,
    menu: 73,
    page: '/pages/functions/order/chooseWareHouse',
    open: order,
  },
  {
    id: 93,
    label: '访销单',
    icon: IconVisitOrder,
    tint: 'blue',
    needsVisit: true,
    menu: 93,
    page: '/pages/newEntry/promotion/promotionShopping',
    open: ({ shop }, page) => {
      // The bill is taken for this shop before the page opens; no vehicle is looked up, unlike
      // with 综合开单.
      takeBill(shop, VISIT_ORDER)
      return navigateTo(page, { menuID: 93 })
    },
  },
  {
    id: 74,
    label: '订货',
    icon: IconMeeting,
    tint: 'orange',
    needsVisit: true,
    menu: 74,
    page: '/pages/functions/booking/orderFirst',
    // The visit number travels with the customer, so the page can tie what it writes to this
    // visit.
    open: (visited, page) =>
      openFor(visited, page, {}, 'customerInfo', { shopSalesBillNo: visitNumber(visited) }),
  },
  {
    id: 75,
    label: '借还货',
    icon: IconExchange,
    tint: 'green',
    needsVisit: true,
    menu: 75,
    page: '/pages/functions/borrow/borrowIndex',
    open: lend,
  },
  {
    id: 76,
    label: '陈列协议',
    icon: IconAgreement,
    tint: 'blue',
    needsVisit: true,
    menu: 76,
    page: '/pages/functions/contract/contractIndex',
    open: (visited, page) => {
      // The customer goes into storage first, because the query holds no more than the type.
      noteAgreementCustomer(customerOf(visited))
      return navigateTo(page, { type: 1 })
    },
  },
  {
    id: 77,
    label: '物料投放',
    icon: IconPlace,
    tint: 'orange',
    needsVisit: true,
    menu: 77,
    page: '/pages/material/placement/placementIndex',
    // The customer follows by event after opening; unlike 订货, no visit number is sent.
    open: (visited, page) => openFor(visited, page, { type: 1 }, 'defaultParams'),
  },
  {
    id: 78,
    label: '物料回收',
    icon: IconRecycle,
    tint: 'green',
    needsVisit: true,
    menu: 78,
    page: '/pages/material/recyclingRecord/recyclingRecordIndex',
    open: (visited, page) => openFor(visited, page, { type: 1 }, 'defaultParams'),
  },
  {
    id: 79,
    label: '历史单据',
    icon: IconHistory,
    tint: 'blue',
    menu: 79,
    // Needs no sign-in and has no `page`, because openHistory knows its own route. It differs from
    // the delivery figure in bill type and in sending no status.
    open: ({ shop }) => openHistory(shop, { billType: 'CXD', current: 0 }),
  },
  {
    id: 80,
    label: '库存上报',
    icon: IconStock,
    tint: 'orange',
    menu: 80,
    page: '/pages/functions/inventoryReporting',
    // Shop and name go in the query, so no event has to follow.
    open: ({ shop }, page) => navigateTo(page, { id: shop.id, name: shop.customerName }),
  },
  {
    id: 81,
    label: '往来查询',
    icon: IconStatement,
    tint: 'green',
    // The same statement as behind the 欠款 figure, opened on the tab of what is owed.
    open: ({ shop }) => openStatement(shop, 0),
  },
  { id: 82, label: 'zu微商城', icon: IconStore, tint: 'red', open: ({ shop }) => showMallCode(shop) },
  { label: '拜访评分', icon: IconStar, tint: 'red', needsVisit: true, draft: 'rated', open: rate },
]
