import type { CartEntry } from '@/domain/classic/cart'
import { notesOf } from '@/domain/classic/saved'
import { isSameId } from '@/domain/values'
import { readStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import type { BeforeCopy } from '../bill'
import type { OrderHead } from '../resumeOrder'
import { emptyCart, readCart, writeCart } from './cart'

/** The carts of sales orders and direct bills stand under one head. */
const CARTS = ['orderList', 'billList']
const IDENTITY = ['userID', 'customerID', 'warehouseID', 'billType'] as const

export interface BegunBill extends OrderHead {
  /** Whether lines may exceed the stock: of a direct bill, and of an order. */
  isOverOut?: string
  isOverInv?: string
  /** The order that is being delivered, and whose it is. */
  billNo?: string
  billDate?: string
  originSalesmanID?: string
  originSalesmanName?: string
}

/** For whom the bill in the cart was begun, and from where. */
export const readHead = () => readStored<BegunBill>('wareHouse') ?? {}

/** An order as it was before its driver changed anything. */
const UNTOUCHED = 'untouchedOrder'

/** Puts an order into its cart that is to be delivered, after `beginBill`. */
export function placeDelivery(cart: string, entries: readonly CartEntry[]) {
  writeStored(UNTOUCHED, notesOf(entries))
  writeCart(cart, { list: entries })
}

/** Whether something was entered that would be missed. Who just looked into an order has entered nothing. */
export const isBegun = ({ isDelivery } = readHead()) =>
  CARTS.map(readCart).some(
    (entries) => entries.length && !(isDelivery && notesOf(entries) === readStored(UNTOUCHED)),
  )

/**
 * Notes whom the next order or direct bill is for. One that was begun for the same goes on, unless the new one is a
 * copy; another one is thrown away only with the user's consent. Answers whether the bill can begin.
 */
export async function beginBill(
  head: BegunBill,
  { isCopy, first }: { isCopy?: boolean; first?: BeforeCopy } = {},
): Promise<boolean> {
  const begun = readHead()
  const isNew = isCopy || !!begun.isDelivery
  const differs = (field: (typeof IDENTITY)[number]) => !isSameId(begun[field], head[field])
  const isSame = !isNew && !IDENTITY.some(differs)
  if (!isSame && isBegun(begun)) {
    const isOther = begun.customerName && (isNew || differs('customerID') || differs('userID'))
    const text = isOther
      ? `${begun.customerName}有未提交的单据，继续将清空购物车。`
      : '如需切换仓库，将清空购物车。'
    if (!(await confirm({ title: '清空', text }))) return false
  }
  await first?.()
  writeStored('wareHouse', head)
  if (!isSame) CARTS.forEach(emptyCart)
  return true
}
