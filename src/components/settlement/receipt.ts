import { shallowRef } from 'vue'
import type { Tail } from '@/domain/settlement/amounts'
import type { MoneySplit } from '@/domain/settlement/moneySplit'
import {
  discountTyped,
  newReceipt,
  rateTyped,
  receivedTyped,
  tailLeftOff,
  type Receipt,
} from '@/domain/settlement/receipt'
import { toast } from '@/platform/feedback'
import { askPage } from '@/use/askPage'

/** Lets the user divide money between cash and one other account. `fields`: the receipt as the server knows it. */
export const divideMoney = (fields: object) =>
  askPage<MoneySplit>('/pages/functions/paymentWay', {}, { wayInfo: (split) => split }, [
    'defaultParams',
    // Money that is paid back is divided, too.
    { ...fields, type: 2 },
  ])

/** Money for a total, and what the user takes off it. */
export function useReceipt() {
  const receipt = shallowRef(newReceipt(0))
  const change = (next: Receipt) => void (receipt.value = next)
  function take({ receipt: next, problem }: { receipt: Receipt; problem?: string }) {
    change(next)
    if (problem) toast(problem)
  }
  return {
    receipt,
    change,
    begin: (total: number) => change(newReceipt(total)),
    enterDiscount: (typed: number) => take(discountTyped(receipt.value, typed)),
    enterRate: (percent: number) => take(rateTyped(receipt.value, percent)),
    leaveTailOff: (tail: Tail) => take(tailLeftOff(receipt.value, tail)),
    enterReceived: (typed: number) => take(receivedTyped(receipt.value, typed)),
  }
}
