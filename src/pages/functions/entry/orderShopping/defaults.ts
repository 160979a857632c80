import { fetchDefaultWarehouses, listBillingSettings } from '@/api/saleEntry'
import type { BillingChoice } from '@/domain/bill/billingSettings'
import type { CompositeCart, WarehouseSlot } from '@/domain/bill/compositeCart'
import type { CompositeBill } from '@/business/compositeBill/cart'

/** The functions under which the server keeps the settings. */
export const settingsCode = (isVisit: boolean) => (isVisit ? 10 : 2)

const SETTINGS: BillingChoice[] = [
  { text: '客户', code: 'defaultCustomer', tag: 'customer', word: '客户' },
  { text: '销售仓', code: 'defaultSalWarehouse', tag: 'warehouse', word: '仓库' },
  { text: '退货仓', code: 'defaultReturnWarehouse', tag: 'warehouse', word: '仓库' },
  { text: '换货出仓', code: 'defaultExchangeOutWarehouse', tag: 'warehouse', word: '出仓' },
  { text: '换货入仓', code: 'defaultExchangeInWarehouse', tag: 'warehouse', word: '入仓' },
  { text: '还货仓', code: 'defaultReturnMeetWarehouse', tag: 'warehouse', word: '仓库' },
]
/** A visit fixes the customer. */
export const billingChoices = (isVisit: boolean) =>
  SETTINGS.filter(({ tag }) => !isVisit || tag !== 'customer')

const SLOTS: WarehouseSlot[] = ['sale', 'return', 'exchange', 'exchangeIn', 'orderMeetBack']
const slotFields = (slot: WarehouseSlot) =>
  [`${slot}WarehouseID`, `${slot}WarehouseName`, `${slot}IsOverOut`, `${slot}IsOverInv`] as const

/**
 * Fills a new bill with the warehouses and the customer that the user has set as defaults. The answers come late:
 * a slot that has been filled meanwhile, by the user or from a draft, stays as it is.
 */
export async function fillDefaults({ cart, change }: CompositeBill, isVisit: boolean) {
  const { saleWarehouseID, customerID } = cart.value

  async function fillWarehouses() {
    const found = await fetchDefaultWarehouses(isVisit)
    const empty = SLOTS.filter((slot) => !cart.value[`${slot}WarehouseID`] && found[`${slot}WarehouseID`])
    const fields = empty.flatMap(slotFields)
    change(Object.fromEntries(fields.map((field) => [field, found[field] ?? ''])) as Partial<CompositeCart>)
  }

  async function fillCustomer() {
    const settings = await listBillingSettings(settingsCode(isVisit))
    const found = settings.find((setting) => setting.code === 'defaultCustomer')
    if (found?.remark && !cart.value.customerID)
      change({ customerID: String(found.remark), customerName: found.remarkName ?? '' })
  }

  await Promise.allSettled([!saleWarehouseID && fillWarehouses(), !customerID && !isVisit && fillCustomer()])
}
