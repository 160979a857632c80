import { fetchDefaultWarehouses, listBillingSettings } from '@/api/saleEntry'
import { slotFields, type CompositeBill } from '@/business/compositeBill/cart'
import { takeDefaultCustomer } from '@/components/bill/entry/changeCustomer'
import type { BillingChoice } from '@/domain/bill/billingSettings'
import type { CompositeCart, WarehouseSlot } from '@/domain/bill/compositeCart'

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

const SLOTS: WarehouseSlot[] = [
  ...(['sale', 'return', 'exchange', 'exchangeIn', 'orderMeetBack'] as const),
  ...(['materialRecovery', 'materialPut'] as const),
]

/**
 * Fills a bill with the warehouses that the user has set as defaults. They come late: a slot that has been filled
 * meanwhile, by the user or from a draft, stays as it is.
 */
export async function fillWarehouses({ cart, change }: CompositeBill, isVisit: boolean) {
  const found = await fetchDefaultWarehouses(isVisit)
  const empty = SLOTS.filter((slot) => !cart.value[`${slot}WarehouseID`] && found[`${slot}WarehouseID`])
  const fields = empty.flatMap((slot) => Object.values(slotFields(slot)))
  change(Object.fromEntries(fields.map((field) => [field, found[field] ?? ''])) as Partial<CompositeCart>)
}

/** The same for a new bill, and its customer. */
export async function fillDefaults(bill: CompositeBill, isVisit: boolean) {
  const { saleWarehouseID, customerID } = bill.cart.value
  const fillCustomer = async () => takeDefaultCustomer(bill, await listBillingSettings(settingsCode(isVisit)))
  await Promise.allSettled([
    !saleWarehouseID && fillWarehouses(bill, isVisit),
    !customerID && !isVisit && fillCustomer(),
  ])
}
