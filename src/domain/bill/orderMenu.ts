import { hasMenuRights } from '@/domain/edition'
import { mayDo, type MenuContext, type Switch } from './billMenu'

/** A sales order as the lists know it that bring it to the customer. */
interface OrderRef {
  billType: string
  /** "A" waits for a driver, "B" for its delivery, "C" is delivered, "D" void. */
  billStatus?: string
  /** "Y": the customer wrote it in the company's online shop. */
  isMallOrder?: string
}

/** The office's list, and the driver's. */
export type OrderList = 'manage' | 'delivery'

const DELIVER = ['现金发货', '挂账发货', '发货', '拒收', '转单', '撤销配送']

const WORDS: Record<OrderList, { states: Record<string, readonly string[]>; others: readonly string[] }> = {
  manage: {
    states: {
      A: ['指定车辆', '作废', '复制', '作废并复制'],
      B: [...DELIVER, '复制'],
      C: ['红冲', '复制'],
    },
    others: ['复制'],
  },
  delivery: { states: { A: ['我要接单'], B: DELIVER, C: ['红冲'] }, others: [] },
}
const SWITCHES: readonly Switch[] = ['isAllowRed', 'isControlRoleMenuView', 'isOrderInvalid']
const RIGHTS: Partial<Record<string, string>> = { 我要接单: '接单' }

/** Goods lent or promised are handed over, but not sold. */
const isPromised = ({ billType }: OrderRef) => billType === 'JOD' || billType === 'FOD'

function fits(word: string, order: OrderRef) {
  const isMall = order.isMallOrder === 'Y'
  if (word === '发货') return isPromised(order)
  if (word.endsWith('发货')) return !isPromised(order)
  if (word === '红冲') return !isMall
  // Neither kind can be written on the phone.
  return !/复制|转单/.test(word) || (!isMall && !isPromised(order))
}

/** What the office or a driver can do with an order. */
export function orderMenu(
  order: OrderRef,
  list: OrderList,
  context: Pick<MenuContext, 'rights' | 'power'>,
): string[] {
  const { states, others } = WORDS[list]
  const words = (states[order.billStatus ?? ''] ?? others).filter(
    (word) => fits(word, order) && mayDo(RIGHTS[word] ?? word, context, SWITCHES),
  )
  // With rights the copy comes first.
  return hasMenuRights(context.power) && words.includes('复制')
    ? ['复制', ...words.filter((word) => word !== '复制')]
    : words
}
