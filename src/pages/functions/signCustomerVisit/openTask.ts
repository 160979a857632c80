/*
 * Carries out the tasks that can be begun at a visited shop. openTask works out the route, notes
 * the menu and calls the task's own `open`, which is mostly one of the functions below. These
 * check what they need, then navigate, and emit the customer's data once navigateTo has given the
 * page back. Settings are read from the session when a task is tapped, so one row can lead to
 * different pages.
 */
import { findVehicleWarehouse, type VehicleWarehouse } from '@/api/menus'
import { isVisitRated } from '@/api/visitRating'
import type { VisitedShop } from '@/api/visits'
import { mayPickGoods } from '@/business/fee/goodsCart'
import { noteLending } from '@/business/lending/begun'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { navigateTo, type Query } from '@/runtime/navigation'
import { openOverlay } from '@/runtime/overlay'
import { hold } from '@/runtime/waiting'
import { readPower, readUser, readUserType } from '@/store/session'
import { readVisitNumber, vehicleFound } from '@/store/visit'
import { toLinkUrl } from '@/use/menuRouter'
import { offerToResume } from '@/use/resumeOrder'
import { noteMenu } from '@/use/rights'
import type { VisitTask } from './tasks'

export interface Visited {
  shop: VisitedShop
  /** Something was saved for the shop: its card is read anew. */
  reload(): unknown
}

export function openTask({ page, menu, open }: VisitTask, visited: Visited): unknown {
  // A function is called at the tap, not when the list of tasks is built, so it sees the current
  // settings. A task without a page gets an empty route.
  const route = typeof page === 'function' ? page() : page
  // Has to come before `open`, so that the rights are noted by the time the page is there.
  if (menu) noteMenu(menu)
  return open(visited, route ?? '')
}

export const customerOf = ({ shop }: Visited) => ({ customerID: shop.id, customerName: shop.customerName })
export const visitNumber = ({ shop }: Visited) => readVisitNumber(shop.id)

/** Opens a page and tells it whose visit it is. */
export async function openFor(visited: Visited, route: string, query: Query, event: string, more = {}) {
  const page = await navigateTo(route, query)
  // `more` is spread last and would win over the customer's fields of the same name.
  page.emit(event, { ...customerOf(visited), ...more })
}

/** Begins a function that works with the user's own vehicle. */
async function withVehicle(begin: (vehicle: VehicleWarehouse) => unknown) {
  const vehicle = await hold(findVehicleWarehouse())
  if (!vehicle) return
  // An array in place of a single record means that no warehouse is bound; `begin` then doesn't
  // run.
  return Array.isArray(vehicle) ? toast('没有绑定仓库') : begin(vehicle)
}

/** `prepare`: makes room in the carts; false when the user would rather not. */
export const sellFromVehicle = (route: string, prepare?: () => unknown, query?: Query) =>
  withVehicle(async (vehicle) => {
    // Noted before `prepare` is asked, so the vehicle stays noted even when the user declines.
    vehicleFound(vehicle)
    // Nothing but `false` stops the sale: a missing `prepare`, or one that returns nothing, lets
    // it go on.
    if ((await prepare?.()) === false) return
    const page = await navigateTo(route, query)
    page.emit('defaultParams', {})
  })

export const lend = (visited: Visited, route: string) =>
  withVehicle(({ warehouseID, warehouseName, isOverOut, isOverInv }) => {
    const warehouse = { warehouseID, warehouseName, isOverOut, isOverInv }
    // The loan is noted before the page opens, since the query carries no customer or warehouse.
    noteLending({ ...customerOf(visited), ...warehouse, type: 1 })
    return navigateTo(route, { type: 1 })
  })

/** Some enterprises book what a customer owes on an account, which several shops may share. */
const hasAccounts = () => {
  const { isSettlementCustomer, enterpriseVersion } = readPower()
  // The version is compared as a number; a missing or unreadable one becomes NaN and counts as no
  // accounts.
  return isSettlementCustomer === 'Y' && Number(enterpriseVersion) >= 100
}
export function debtsPage() {
  // Accounts come first and outweigh isStrikePerOrder, which matters just for enterprises without
  // them.
  if (hasAccounts()) return '/pages/functions/collect/arrears'
  return readPower().isStrikePerOrder === 'Y'
    ? '/pages/functions/collect/collectionBillList'
    : '/pages/functions/advance/receiptDetail'
}
export const advancesPage = () =>
  hasAccounts() ? '/pages/functions/collect/advance' : '/pages/functions/advance/advanceDetail'

/** `onAccount`: what the page of an account wants to know besides. */
export async function collect(visited: Visited, route: string, onAccount: object = {}) {
  const { id: salesmanID, userName: salesmanName } = readUser() ?? {}
  const usual = {
    shopSalesBillNo: visitNumber(visited),
    ...(readUserType() === '004' && { salesmanID, salesmanName }),
  }
  const page = await navigateTo(route, {}, { updateSign: visited.reload })
  // The page gets either the account's extras or the visit number with the salesman, not both. The
  // same hasAccounts rule picks the route in debtsPage and advancesPage, so the two must stay in
  // step.
  page.emit('customerInfo', { ...customerOf(visited), ...(hasAccounts() ? onAccount : usual) })
}

const FEES = ['现金', '冲抵欠款', '货物冲抵']
export async function payFee({ reload }: Visited, route: string) {
  const chosen = await openOverlay<string>(ChoiceSheet, { title: '费用', choices: FEES })
  if (!chosen) return
  if (chosen === '货物冲抵') return sellFromVehicle('/pages/functions/shoplist', mayPickGoods)
  // The place in FEES is what the page receives: 现金 sends price 0 and 冲抵欠款 sends 1. Reordering the
  // choices would change these values.
  const page = await navigateTo(route, { price: FEES.indexOf(chosen) }, { uploadPage: reload })
  page.emit('defaultParams', {})
}

export async function order({ shop }: Visited, route: string) {
  const query = { id: shop.id, name: shop.customerName }
  // A draft counts as this shop's when it has no `order` of its own and the same customer.
  const isBegunHere = (head: { customerID?: string; order?: unknown }) =>
    !head.order && isSameId(head.customerID, shop.id)
  const startAnew = () => toLinkUrl(`${route}?${new URLSearchParams(query)}`, 13)
  // The plain way is taken when offerToResume answers with something falsy; otherwise the opening
  // has been dealt with there.
  if (!(await offerToResume(isBegunHere, startAnew))) await navigateTo(route, query)
}

export const takePhotos = () => navigateTo('/pages/functions/displayPhoto')

/** Rates the visit, or changes the rating that was sent. */
export async function rate(visited: Visited) {
  const { customerID } = customerOf(visited)
  const isEdit = await hold(isVisitRated({ customerID, shopSalesBillNo: visitNumber(visited) }))
  // Undefined means that the question got no answer, which must not pass for "not rated yet".
  if (isEdit === undefined) return
  if (isEdit && !(await confirm({ text: '已经提交过拜访评分，确认对已提交的评分进行修改？' }))) return
  if (!isEdit) noteMenu(83)
  await openFor(visited, '/pages/functions/visitRating', {}, 'params', isEdit ? { isEdit } : {})
}
