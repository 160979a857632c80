import type { YesNo } from '@/api/enterprise'
import type { PaymentWords } from '@/components/settlement/ClassicPaymentBox.vue'
import type { ClassicKind } from '@/domain/classic/kind'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import type { CartSums } from '@/domain/classic/cart'
import type { ClassicLine } from '@/domain/classic/line'
import { listText } from '@/domain/settlement/classicSettlement'
import { headedBill } from '@/use/classic/headedBill'
import { useCostRight } from '@/use/costRight'

/** How a bill with a supplier began on the older pages; he stands in the fields of a customer. */
export interface OlderPurchase {
  billType?: string
  warehouseID?: string
  warehouseName?: string
  warehouseType?: string
  warehouseTypeStr?: string
  /** More may leave the warehouse than lies there. */
  isOverOut?: YesNo
  customerID?: string
  customerName?: string
  remark?: string
  /** 2: its lines come from a saved bill, which it replaces when it has its number. */
  type?: number
  isEdit?: boolean
  billNo?: string
  /** Addresses of its pictures, with commas between them. */
  picStr?: string
}

const CARTS = ['purchaseStockList', 'purchaseReturnList'] as const

/** Purchases and returns share their head, so that one of them is begun at a time. */
export const olderPurchase = headedBill<OlderPurchase>('purchaseInfo', CARTS, [
  'billType',
  'customerID',
  'warehouseID',
])

export const isReturn = ({ billType }: OlderPurchase) => billType !== 'CGD'
export const cartOf = (bill: OlderPurchase) => CARTS[isReturn(bill) ? 1 : 0]

/** As what goods are bought or given back: prizes have no price, others one for who may see it. */
export function kindOf(bill: OlderPurchase, { maySeeCosts = false, isPrize = false }): ClassicKind {
  const [priced, plain, prize] = CLASSIC_KINDS[isReturn(bill) ? 'purchaseReturn' : 'purchase']
  return (isPrize ? prize : maySeeCosts ? priced : plain)!
}
export const isPrize = ({ isLargess }: Pick<ClassicLine, 'isLargess'>) => isLargess === 'D'

export const useOlderCosts = (bill: OlderPurchase) =>
  useCostRight(isReturn(bill) ? 'isPurchaseReturn' : 'isPurchaseRecord')

/** The words of its payment; with a return they are those of a sale. */
export const wordsOf = (bill: OlderPurchase): PaymentWords => ({
  partner: '供应商',
  pay: isReturn(bill) ? '实收金额' : '实付金额',
  ...(!isReturn(bill) && {
    priorities: ['现款优先', '应付款优先', '预付款优先'],
    ...{ debt: '应付款', advance: '预付款', voucher: '兑奖券' },
  }),
})

/** The bill as the server takes it, but for its payment. */
export function billFields(head: OlderPurchase, { amt: totalAmt, qty, saleList }: CartSums) {
  const [billSalQty, billMedQty, billInvQty] = qty
  return { remark: '', ...head, totalAmt, billSalQty, billMedQty, billInvQty, itemList: listText(saleList) }
}
