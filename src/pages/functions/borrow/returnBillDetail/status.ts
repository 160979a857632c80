import type { ReturnBill } from '@/api/lending'
import type { StatusColor } from '@/domain/bill/statusColors'

const BILL: Record<string, StatusColor> = { DRAFT: 'orange', REVIEW: 'orange', RED: 'green', CANCEL: 'grey' }
const ORDER: Record<string, StatusColor> = {
  A: 'orange',
  B: 'orange',
  C: 'orange',
  D: 'orange',
  E: 'green',
  F: 'grey',
}

type Stated = Pick<
  ReturnBill,
  'billType' | 'billStatus' | 'billStatusStr' | 'billOrderStatus' | 'billOrderStatusStr'
>

/** How far a return has come. An order has steps of its own where visit-sale orders are in use. */
export function returnStatus(bill: Stated, power: { isOpenPromotionSale?: string }) {
  const isOrder = bill.billType === 'JOD' && power.isOpenPromotionSale === 'Y'
  const { [isOrder ? 'billOrderStatus' : 'billStatus']: status = '' } = bill
  return {
    status,
    text: isOrder ? bill.billOrderStatusStr : bill.billStatusStr,
    color: (isOrder ? ORDER : BILL)[status] ?? 'red',
  }
}
