import { findVehicleWarehouse } from '@/api/menus'
import { findOpenVisit } from '@/api/visits'
import { isMenu } from '@/domain/menuGroups'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { markPlace } from '@/runtime/stack'
import { bring, hold } from '@/runtime/waiting'
import { readPower, readUser, readUserType } from '@/store/session'
import { noVisitFound, resumeVisit } from '@/store/visit'
import { noteMenu } from './rights'

/** Opens the page of a menu that was chosen on the work-bench or as a shortcut. */
export async function toLinkUrl(url: string | undefined, menu: string | number) {
  try {
    await open(url, menu)
  } catch {
    // The request client has told the user.
  }
}

async function open(url: string | undefined, menu: string | number) {
  noteMenu(menu)
  if (!url) return toast('该功能尚未开发，尽请期待')
  if (isMenu(menu, 18) || isMenu(menu, 20) || isMenu(menu, 33)) return openWithVehicle(url, menu)
  if (isMenu(menu, 24)) return openVisit(url)
  if (isMenu(menu, 34)) return openHandIn(url)

  const isBillByBill = readPower().isStrikePerOrder !== 'N'
  const target = isMenu(menu, 14) && !isBillByBill ? '/pages/functions/advance/receiptDetail' : url
  const page = await navigateTo(target)
  if (target.includes('collectionBillList')) page.emit('customerInfo')
}

/** Loading and return transfers, and the stock of the vehicle. */
async function openWithVehicle(url: string, menu: string | number) {
  const data = await bring(findVehicleWarehouse())
  if (!data) return
  const isStock = isMenu(menu, 33)
  if (Array.isArray(data)) {
    if (isStock || readUserType() === '004') return toast('没有绑定仓库')
  } else if (isStock) {
    const { warehouseID, warehouseName } = data
    await navigateTo(url, { source: 1, warehouseID, warehouseName })
    return
  }
  const page = await navigateTo(url)
  page.emit('wareHouseInfo', { data, id: menu })
}

/** The visit that is under way, else the list of shops. */
async function openVisit(url: string) {
  const isStillHere = markPlace()
  const visit = await hold(findOpenVisit({}))
  if (!isStillHere()) return
  if (!visit) {
    noVisitFound()
    await navigateTo(url)
    return
  }
  resumeVisit(visit)
  const page = await navigateTo('/pages/functions/signCustomerVisit?isSignedIn=1')
  page.emit('customerDetail', { id: visit.customerID })
}

/** An owner looks at everybody's bills and money, the others at their own; a keeper has none. */
async function openHandIn(url: string) {
  const isQuery = url.includes('paymentDetail')
  const type = readUserType()
  if (type === '005') return
  if (type === '001') {
    await navigateTo(isQuery ? '/pages/define/userList?type=1' : '/pages/finance/paymentSettlement')
    return
  }
  await openOwnHandIn(
    isQuery ? '/pages/functions/paymentQuery?isSale=1' : '/pages/finance/paymentSettlementByStaff',
  )
}

/** Either page hears one of the two events. */
export async function openOwnHandIn(target: string) {
  const { id, userName } = readUser() ?? {}
  const page = await navigateTo(target)
  page.emit('selectedSalesman', { salesmanName: userName, salesmanID: id })
  page.emit('paymentSalesman', { id, title: userName })
}
