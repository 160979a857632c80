import type { BillingSetting } from '@/api/saleEntry'
import type { BillLine } from '@/domain/bill/line'
import { linesOf, type BillPart } from '@/domain/bill/parts'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { markPlace } from '@/runtime/stack'
import type { CustomerBill } from './customerBill'
import { rereadLines } from './reread'

export interface NewCustomer {
  id: string
  /** The customer's name. */
  data: string
}

/** What becomes of the lines when the customer changes. */
export type CustomerChange = 'reprice' | 'keep' | 'empty'

export const CHANGES: { text: string; change?: CustomerChange; needsPrices?: boolean }[] = [
  { text: '切换客户，刷新价格', change: 'reprice', needsPrices: true },
  { text: '切换客户，不刷新价格', change: 'keep', needsPrices: true },
  { text: '切换客户，清空商品', change: 'empty' },
  { text: '取消' },
]

/** The bill's new customer. How the former one pays goes, and what he was to be let off: of that the user is told. */
function nameOf({ id, data }: NewCustomer, { cart }: CustomerBill) {
  const { customerID, discountAmt } = cart.value
  const named = { customerID: id, customerName: data }
  if (isSameId(id, customerID)) return named
  const isCut = !!Number(discountAmt)
  if (isCut) toast('原优惠金额已取消')
  return { ...named, paymentTypeDesc: undefined, ...(isCut && { discountAmt: 0 }) }
}

/** Goods that are owed are owed to one customer. */
const withoutOwed = ({ rules }: CustomerBill) =>
  Object.fromEntries(
    rules.parts.filter((part: BillPart) => rules.kindOf(part).isOwed).map(({ list }: BillPart) => [list, []]),
  )

/** Whether a list holds goods that another customer may not want, or not at these prices. */
export const isBound =
  ({ rules, cart }: CustomerBill) =>
  (part: BillPart) =>
    !rules.kindOf(part).isOwed && linesOf(cart.value, part).length > 0

/**
 * Takes the customer at once where no line stands against it; answers false when the user has to say first
 * what becomes of his lines. An empty bill takes up the customer's draft.
 */
export function takeCustomer(bill: CustomerBill, customer: NewCustomer, isVisit: boolean): boolean {
  const { rules, cart, change, restoreDraft } = bill
  const isOther = !isSameId(customer.id, cart.value.customerID)
  // Only owed goods may be left then, which go.
  const isFree = isOther || bill.isEmpty()
  const hasExtras = rules.extras?.some((part: Pick<BillPart, 'list'>) => linesOf(cart.value, part).length)
  if (isOther && (rules.parts.some(isBound(bill)) || hasExtras)) return false
  if (!isVisit && !cart.value.billNo && isFree && restoreDraft(customer.id)) return true
  change({ ...nameOf(customer, bill), ...(isOther && withoutOwed(bill)) })
  return true
}

/** The customer that the user wants new bills to begin with, unless there is one by now. */
export function takeDefaultCustomer(bill: CustomerBill, settings: readonly BillingSetting[]) {
  const found = settings.find(({ code }) => code === 'defaultCustomer')
  if (found?.remark && !bill.cart.value.customerID)
    takeCustomer(bill, { id: String(found.remark), data: found.remarkName ?? '' }, false)
}

const isPromised = ({ isLargess }: BillLine) => isLargess === 'F' || isLargess === 'T'

/**
 * Changes the customer of a bill with lines. A failed reading leaves everything as it was, and so does one for which the
 * user wouldn't wait.
 */
export async function changeCustomer(bill: CustomerBill, customer: NewCustomer, how: CustomerChange) {
  const { rules, cart, change, contextOf, setLines, leaveFormer } = bill
  const isStillHere = markPlace()
  if (how === 'empty') return bill.changeEmptied(nameOf(customer, bill))

  const renewed: [BillPart, BillLine[]][] = []
  for (const part of rules.parts as readonly BillPart[]) {
    const { hasAmount } = rules.kindOf(part)
    if (!hasAmount) continue
    // Promotion sets and promised goods belong to the former customer.
    const lines = linesOf(cart.value, part).filter((line) => !line.planID && !isPromised(line))
    const context = { ...contextOf(part), customerID: customer.id }
    const renew =
      how === 'reprice' && (await rereadLines(lines, context, rules.reread, rules.kindOf(part), () => true))
    renewed.push([part, renew ? lines.flatMap((line) => renew(line) ?? []) : lines])
  }
  if (!isStillHere()) return
  const before = cart.value
  change({ ...nameOf(customer, bill), ...withoutOwed(bill) })
  for (const [part, lines] of renewed) setLines(part, lines)
  leaveFormer(before)
}
