import { listBillingSettings } from '@/api/saleEntry'
import { fetchWarehouseSwitches } from '@/api/visitOrders'
import type { useOrderCart } from '@/business/visitOrder/cart'
import { takeDefaultCustomer } from '@/components/bill/entry/changeCustomer'
import type { BillingChoice } from '@/domain/bill/billingSettings'

/** The function under which the server keeps the settings. */
export const SETTINGS_CODE = 9

/** A visit fixes the customer. */
export const billingChoices = (isVisit: boolean): BillingChoice[] => [
  ...(isVisit ? [] : [{ text: '客户', code: 'defaultCustomer', tag: 'customer' as const, word: '客户' }]),
  { text: '仓库', code: 'defaultWarehouse', tag: 'warehouse', word: '仓库' },
]

/** Fills a new order with what the user has set. What was chosen until the answers come stays. */
export async function fillDefaults(bill: ReturnType<typeof useOrderCart>, isVisit: boolean) {
  const { cart, change } = bill
  if (cart.value.warehouseID && (isVisit || cart.value.customerID)) return
  const settings = await listBillingSettings(SETTINGS_CODE)
  if (!isVisit) takeDefaultCustomer(bill, settings)

  const house = settings.find(({ code }) => code === 'defaultWarehouse')
  if (!house?.remark || cart.value.warehouseID) return
  const warehouseID = String(house.remark)
  const switches = await fetchWarehouseSwitches(warehouseID).catch(() => undefined)
  if (cart.value.warehouseID) return
  const { isOverInv, isOverOut } = switches ?? {}
  change({ warehouseID, warehouseName: house.remarkName ?? '', isOverInv, isOverOut })
}
