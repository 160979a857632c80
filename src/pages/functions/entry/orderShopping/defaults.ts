import { fetchDefaultWarehouses, listBillingSettings } from '@/api/saleEntry'
import type { CompositeCart, WarehouseSlot } from '@/domain/bill/compositeCart'
import type { CompositeBill } from '@/business/compositeBill/cart'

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
    const settings = await listBillingSettings(isVisit)
    const found = settings.find((setting) => setting.code === 'defaultCustomer')
    if (found?.remark && !cart.value.customerID)
      change({ customerID: String(found.remark), customerName: found.remarkName ?? '' })
  }

  await Promise.allSettled([!saleWarehouseID && fillWarehouses(), !customerID && !isVisit && fillCustomer()])
}
