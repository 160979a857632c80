import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import type { ClassicLine } from '@/domain/classic/line'
import { isSameId } from '@/domain/values'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { writeDraft } from '@/store/drafts'
import type { BeforeCopy } from '@/use/bill'
import { readCart, removeCart, writeCart } from '@/use/classic/cart'

/** What a customer orders at a meeting, and pays ahead. Three records hold it until it is saved. */
export const ORDER_MEETING = CLASSIC_KINDS.orderMeeting[0]!
export const CART = 'cartList'

export interface Meeting {
  text?: string
  data?: string
}
export interface Customer {
  data?: string
  id?: string
}

export const readMeeting = () => readStored<Meeting>('textData') ?? {}
export const readCustomer = () => readStored<Customer>('variable') ?? {}
export const hasLines = () => readCart(CART).length > 0

/** Whom the unfinished order is for, and at which meeting. Lines without either belong to nobody, and go. */
export function takeUpOrder(): { meeting: Meeting; customer: Customer } | undefined {
  const [meeting, customer] = [readMeeting(), readCustomer()]
  if (hasLines() && meeting.data && customer.id) return { meeting, customer }
  removeCart(CART)
  return undefined
}

/** Puts another order in place of the stored one. One that is unfinished gives way only with the user's consent. */
export async function replaceOrder(
  meeting: Meeting,
  customer: Customer,
  lines: readonly ClassicLine[] = [],
  first?: BeforeCopy,
): Promise<boolean> {
  const text = `${readCustomer().data ?? ''}有未提交的订货单，继续将清空购物车。`
  if (hasLines() && !(await confirm({ title: '清空', text }))) return false
  await first?.()
  removeCart(CART)
  writeDraft('textData', meeting, 'waits')
  writeDraft('variable', customer, 'waits')
  if (lines.length) writeCart(CART, { list: lines })
  return true
}

/** Notes whom the order is for. One that was begun for the same goes on. */
export async function beginOrder(meeting: Meeting, customer: Customer): Promise<boolean> {
  const isSame = isSameId(readCustomer().id, customer.id) && isSameId(readMeeting().data, meeting.data)
  return isSame || replaceOrder(meeting, customer)
}

/** The order has been saved. */
export function finishOrder() {
  removeCart(CART)
  removeStored('textData', 'variable')
}
