import { lastDays } from '../company/figures.ts'
import { buttonRights, menuRights } from '../company/menus.ts'
import { WAREHOUSE_TYPES } from '../company/warehouses.ts'
import { ACCOUNT, BUSINESS, Refusal, signedIn, type Area } from '../route.ts'

export const menus: Area = {
  [`${ACCOUNT}getUserMenuAuth.html`]: signedIn(({ user }) => menuRights(user.userTypeCode)),
  [`${BUSINESS}userDefineVue/selectButtonsByMenu.html`]: signedIn(({ user, body }) =>
    buttonRights(user.userTypeCode, Number(body.menuID)),
  ),

  [`${BUSINESS}sys/user/selectUserMenuAuth`]: signedIn(({ user }) => user.shortcuts),
  [`${BUSINESS}sys/user/addUserMenuAuth`]: signedIn(({ user, body }) => {
    let chosen: unknown
    try {
      chosen = JSON.parse(body.menuContent)
    } catch {
      // Refused below.
    }
    if (!Array.isArray(chosen) || chosen.length > 8) throw new Refusal('最多只能选择八个')
    user.shortcuts = chosen
  }),

  /** Nothing for a user without a vehicle. */
  [`${BUSINESS}mobile/enterSearch/selectVehicleWarehouse.html`]: signedIn(({ company, user }) => {
    const vehicle = company.warehouses.find(({ salesmanID }) => salesmanID === user.id)
    return vehicle && { ...vehicle, warehouseTypeStr: WAREHOUSE_TYPES[vehicle.warehouseType] }
  }),
  // Nobody can sign in at a shop yet, so no visit is ever open.
  '/Account/signMobile/selectSignOutCustomer.html': signedIn(() => undefined),

  [`${BUSINESS}notReadComment.html`]: signedIn(({ company, body }) => {
    const [weekAgo, today] = lastDays(company, 7)
    const visits = company.book.visitsBetween(body.beginDate || weekAgo, body.endDate || today)
    return visits.reduce(
      (count, visit) => count + (visit.userID === body.salesmanID ? visit.unreadComments : 0),
      0,
    )
  }),
}
