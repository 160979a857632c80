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
import { findVehicleWarehouse, type VehicleWarehouse } from '@/api/menus'
import { isVisitRated } from '@/api/visitRating'
import type { VisitedShop } from '@/api/visits'
import { mayPickGoods } from '@/business/fee/goodsCart'
import { takeCarts } from '@/business/vehicleSale/carts'
import { openFunction } from '@/business/visit/openFunction'
import type { Tint } from '@/components/TintedIcon.vue'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { hasPage, navigateTo, type Query } from '@/runtime/navigation'
import { fetchOverlay } from '@/runtime/overlay'
import { readPower, readUser, readUserType } from '@/store/session'
import { readVisit, readVisitNumber, vehicleFound } from '@/store/visit'
import { toLinkUrl } from '@/use/menuRouter'
import { offerToResume } from '@/use/resumeOrder'
import { noteMenu } from '@/use/rights'
import { COMPOSITE, takeBill, VISIT_ORDER } from './bills'
import { openHistory, openStatement } from './figures'
import { showMallCode } from './mallCode'

export interface Visited {
  shop: VisitedShop
  /** Something was saved for the shop: its card is read anew. */
  reload(): unknown
}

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
  open(visited: Visited): unknown
}

const customerOf = ({ shop }: Visited) => ({ customerID: shop.id, customerName: shop.customerName })
const visitNumber = () => readVisitNumber() ?? readVisit().vehicleNo

/** Begins a function that works with the user's own vehicle. */
async function withVehicle(route: string, begin: (vehicle: VehicleWarehouse) => unknown) {
  if (!hasPage(route)) return navigateTo(route)
  const vehicle = await findVehicleWarehouse()
  return Array.isArray(vehicle) ? toast('没有绑定仓库') : begin(vehicle)
}

const sellFromVehicle = (route: string, prepare?: () => void, query?: Query) =>
  withVehicle(route, async (vehicle) => {
    vehicleFound(vehicle)
    prepare?.()
    const page = await navigateTo(route, query)
    page.emit('defaultParams', {})
  })

const BORROW = '/pages/functions/borrow/borrowIndex'
const lend = (visited: Visited) =>
  withVehicle(BORROW, ({ warehouseID, warehouseName, isOverOut, isOverInv }) => {
    const warehouse = { warehouseID, warehouseName, isOverOut, isOverInv }
    writeStored('borrowList', { list: [] })
    writeStored('borrowInfo', { ...customerOf(visited), ...warehouse, type: 1 })
    return navigateTo(BORROW, { type: 1 })
  })

/** Debts and advances: on accounts of their own where customers settle through others. */
async function collect(visited: Visited, onAccount: string, usual: string, more: object = {}) {
  const { isSettlementCustomer, enterpriseVersion } = readPower()
  const isOnAccount = isSettlementCustomer === 'Y' && Number(enterpriseVersion) >= 100
  const { id: salesmanID, userName: salesmanName } = readUser() ?? {}
  const page = await navigateTo(isOnAccount ? onAccount : usual, {}, { updateSign: visited.reload })
  page.emit('customerInfo', {
    ...customerOf(visited),
    ...(isOnAccount
      ? more
      : {
          shopSalesBillNo: visitNumber(),
          ...(readUserType() === '004' && { salesmanID, salesmanName }),
        }),
  })
}

const FEES = ['现金', '冲抵欠款', '货物冲抵']
async function payFee({ reload }: Visited) {
  const chosen = await fetchOverlay<string>(() => import('@/components/ChoiceSheet.vue'), {
    title: '费用',
    choices: FEES,
  })
  if (!chosen) return
  if (chosen === '货物冲抵') return (await mayPickGoods()) && sellFromVehicle('/pages/functions/shoplist')
  const price = FEES.indexOf(chosen)
  const page = await navigateTo('/pages/functions/storecost', { price }, { uploadPage: reload })
  page.emit('defaultParams', {})
}

async function order({ shop }: Visited) {
  const route = '/pages/functions/order/chooseWareHouse'
  const query = { id: shop.id, name: shop.customerName }
  const isBegunHere = (head: { customerID?: string; order?: unknown }) =>
    !head.order && isSameId(head.customerID, shop.id)
  const startAnew = () => toLinkUrl(`${route}?${new URLSearchParams(query)}`, 13)
  if (!(await offerToResume(isBegunHere, startAnew))) await navigateTo(route, query)
}

async function materials(visited: Visited, route: string) {
  const page = await navigateTo(route, { type: 1 })
  page.emit('defaultParams', customerOf(visited))
}

/** Rates the visit, or changes the rating that was sent. */
export async function rate(visited: Visited) {
  const customer = customerOf(visited)
  const isEdit = await isVisitRated({ customerID: customer.customerID, shopSalesBillNo: visitNumber() })
  if (isEdit && !(await confirm({ text: '已经提交过拜访评分，确认对已提交的评分进行修改？' }))) return
  if (!isEdit) noteMenu(83)
  const page = await navigateTo('/pages/functions/visitRating')
  page.emit('params', { ...customer, ...(isEdit && { isEdit }) })
}

export const takePhotos = () => navigateTo('/pages/functions/displayPhoto')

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
    open: ({ shop }) => sellFromVehicle('/pages/functions/car/carExhibition', () => takeCarts(shop)),
  },
  {
    id: 83,
    label: '综合开单',
    icon: IconBill,
    tint: 'red',
    needsVisit: true,
    menu: 83,
    open: ({ shop }) =>
      sellFromVehicle('/pages/functions/entry/orderShopping', () => takeBill(shop, COMPOSITE), {
        menuID: 83,
      }),
  },
  {
    id: 70,
    label: '收欠款',
    icon: IconCash,
    tint: 'green',
    needsVisit: true,
    menu: 70,
    open: (visited) =>
      collect(
        visited,
        '/pages/functions/collect/arrears',
        readPower().isStrikePerOrder === 'Y'
          ? '/pages/functions/collect/collectionBillList'
          : '/pages/functions/advance/receiptDetail',
        { arrearAmt: visited.shop.arrearAmt },
      ),
  },
  {
    id: 71,
    label: '收预收',
    icon: IconAdvance,
    tint: 'green',
    needsVisit: true,
    menu: 71,
    open: (visited) =>
      collect(visited, '/pages/functions/collect/advance', '/pages/functions/advance/advanceDetail'),
  },
  { id: 72, label: '费用', icon: IconFee, tint: 'orange', needsVisit: true, open: payFee },
  { id: 73, label: '订单', icon: IconOrder, tint: 'blue', needsVisit: true, menu: 73, open: order },
  {
    id: 93,
    label: '访销单',
    icon: IconVisitOrder,
    tint: 'blue',
    needsVisit: true,
    menu: 93,
    open: ({ shop }) =>
      openFunction('/pages/newEntry/promotion/promotionShopping', {
        query: { menuID: 93 },
        prepare: () => takeBill(shop, VISIT_ORDER),
      }),
  },
  {
    id: 74,
    label: '订货',
    icon: IconMeeting,
    tint: 'orange',
    needsVisit: true,
    menu: 74,
    async open(visited) {
      const page = await navigateTo('/pages/functions/booking/orderFirst')
      page.emit('customerInfo', { ...customerOf(visited), shopSalesBillNo: visitNumber() })
    },
  },
  { id: 75, label: '借还货', icon: IconExchange, tint: 'green', needsVisit: true, menu: 75, open: lend },
  {
    id: 76,
    label: '陈列协议',
    icon: IconAgreement,
    tint: 'blue',
    needsVisit: true,
    menu: 76,
    open: (visited) =>
      openFunction('/pages/functions/contract/contractIndex', {
        query: { type: 1 },
        prepare: () => writeStored('contractInfo', customerOf(visited)),
      }),
  },
  {
    id: 77,
    label: '物料投放',
    icon: IconPlace,
    tint: 'orange',
    needsVisit: true,
    menu: 77,
    open: (visited) => materials(visited, '/pages/material/placement/placementIndex'),
  },
  {
    id: 78,
    label: '物料回收',
    icon: IconRecycle,
    tint: 'green',
    needsVisit: true,
    menu: 78,
    open: (visited) => materials(visited, '/pages/material/recyclingRecord/recyclingRecordIndex'),
  },
  {
    id: 79,
    label: '历史单据',
    icon: IconHistory,
    tint: 'blue',
    menu: 79,
    open: ({ shop }) => openHistory(shop, { billType: 'CXD', current: 0 }),
  },
  {
    id: 80,
    label: '库存上报',
    icon: IconStock,
    tint: 'orange',
    menu: 80,
    open: ({ shop }) =>
      navigateTo('/pages/functions/inventoryReporting', { id: shop.id, name: shop.customerName }),
  },
  {
    id: 81,
    label: '往来查询',
    icon: IconStatement,
    tint: 'green',
    open: ({ shop }) => openStatement(shop, 0),
  },
  { id: 82, label: 'zu微商城', icon: IconStore, tint: 'red', open: ({ shop }) => showMallCode(shop) },
  { label: '拜访评分', icon: IconStar, tint: 'red', needsVisit: true, draft: 'rated', open: rate },
]
