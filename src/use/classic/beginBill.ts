import { isSameId } from '@/domain/values'
import { readStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import type { OrderHead } from '../resumeOrder'
import { emptyCart, readCart } from './cart'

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

/**
 * Notes whom the next order or direct bill is for. One that was begun for the same goes on, unless the new one is a
 * copy; another one is thrown away only with the user's consent. Answers whether the bill can begin.
 */
export async function beginBill(head: BegunBill, { isCopy = false } = {}): Promise<boolean> {
  const begun = readHead()
  // A delivery that was broken off lies with its order.
  const isOpen = !begun.isDelivery
  const isSame = !isCopy && isOpen && IDENTITY.every((field) => isSameId(begun[field], head[field]))
  if (!isSame && isOpen && CARTS.some((key) => readCart(key).length)) {
    const isOther = begun.customerName && (isCopy || !isSameId(begun.customerID, head.customerID))
    const text = isOther
      ? `${begun.customerName}有未提交的单据，继续将清空购物车。`
      : '如需切换仓库，将清空购物车。'
    if (!(await confirm({ title: '清空', text }))) return false
  }
  writeStored('wareHouse', head)
  if (!isSame) CARTS.forEach(emptyCart)
  return true
}
