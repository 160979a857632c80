import type { LendBill } from '@/api/lending'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { isSameId } from '@/domain/values'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { writeDraft } from '@/store/drafts'
import { emptyCart, readCart, removeCart, writeCart } from '@/use/classic/cart'

export const LENDING = CLASSIC_KINDS.lending[0]!
export const CART = LENDING.cart!

/** From whom goods are borrowed, and for which warehouse. */
export interface LendingContext {
  customerID: string
  customerName: string
  warehouseID?: string
  warehouseName?: string
  isOverOut?: string
  isOverInv?: string
  /** A new bill, begun among all customers (0) or for this one (1); or a draft that is changed (2). */
  type: 0 | 1 | 2
  /** The draft, and what else it says. */
  id?: string
  remark?: string
  reDate?: string
  lendReason?: string
}

const CONTEXT = 'borrowInfo'
/** Whose goods lie in the cart: several roads lead to the function, and each notes its own context. */
const OWNER = 'borrowOwner'
type Owner = Pick<LendingContext, 'customerID' | 'customerName' | 'warehouseID' | 'id'>

export const readLending = () => readStored<LendingContext>(CONTEXT) ?? ({} as LendingContext)
export const noteLending = (context: LendingContext) => writeDraft(CONTEXT, context, 'waits')

/** Whether the cart can take another bill. What is left of a changed draft still lies with the server. */
async function mayEmpty(owner: Owner | undefined, { customerID, id }: Owner) {
  if (!readCart(CART).length || owner?.id) return true
  const text =
    owner && (id || !isSameId(owner.customerID, customerID))
      ? `${owner.customerName}有未提交的单据，继续将清空购物车。`
      : '如需切换仓库，将清空购物车。'
  return confirm({ title: '清空', text })
}

/** Begins a bill, or goes on with the one for the same customer and warehouse. Answers whether the user agrees. */
export async function beginLending(context: LendingContext): Promise<boolean> {
  const { customerID, customerName, warehouseID, id } = context
  const owner = readStored<Owner>(OWNER)
  const isSame =
    !!owner &&
    !owner.id &&
    !id &&
    isSameId(owner.customerID, customerID) &&
    isSameId(owner.warehouseID, warehouseID)
  if (!isSame) {
    if (!(await mayEmpty(owner, context))) return false
    emptyCart(CART)
  }
  noteLending(context)
  writeDraft(OWNER, { customerID, customerName, warehouseID, id }, 'waits')
  return true
}

/** Puts a draft into the cart, to be changed there. */
export async function editLending(bill: LendBill): Promise<boolean> {
  const { id, customerID, customerName, warehouseID, warehouseName, lendReason } = bill
  const { remark = '', reDate = '', detailList } = bill
  const context = { customerID, customerName, warehouseID, warehouseName, remark, reDate, id, lendReason }
  if (!(await beginLending({ ...context, type: 2 }))) return false
  writeCart(CART, { list: detailList.map((line) => ({ ...line, amt: line.totalAmt })) })
  return true
}

/** The bill has been saved. */
export function lendingSaved() {
  removeCart(CART)
  removeStored(OWNER)
}
