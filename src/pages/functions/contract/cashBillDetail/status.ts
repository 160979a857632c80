import type { PeriodBill } from '@/api/agreements'
import { paysGoods } from '@/business/agreement/terms'
import type { StatusColor } from '@/domain/bill/statusColors'

const BILL: Partial<Record<string, StatusColor>> = {
  DRAFT: 'orange',
  REVIEW: 'orange',
  RED: 'red',
  CANCEL: 'grey',
}
const ORDER: typeof BILL = { A: 'orange', B: 'orange', C: 'orange', D: 'orange', E: 'red', F: 'grey' }

/** How far the goods of a period have come; an order has steps of its own where visit-sale orders are in use. */
export function periodStatus(bill: PeriodBill, power: { isOpenPromotionSale?: string }) {
  if (!paysGoods(bill)) return {}
  const isOrder = bill.stillType === 'ORDER' && power.isOpenPromotionSale === 'Y'
  const status = (isOrder ? bill.billOrderStatus : bill.billStatus) ?? ''
  return {
    status,
    text: isOrder ? bill.billOrderStatusStr : bill.billStatusStr,
    color: (isOrder ? ORDER : BILL)[status] ?? ('green' as const),
  }
}
