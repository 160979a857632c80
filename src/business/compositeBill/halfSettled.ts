import { nextTick } from 'vue'
import type { SavedBill } from '@/api/settlement'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { Settlement } from '@/domain/settlement/payment'
import { readStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { openOverlay } from '@/runtime/overlay'
import { writeDraft } from '@/store/drafts'
import { billParts } from './bill'

/** Where sales and returns are settled apart: a saved bill of which one part is still open. */
export interface HalfSettled {
  menuID: number
  /** As it was sent. */
  cart: CompositeCart
  answer: SavedBill
  /** The settled part, and how it was. */
  partIndex: number
  settlement: Settlement
  remark: string
  photos: string[]
  /** How the other part was sent and had no answer, in words. */
  unanswered?: string
}

const KEY = 'halfSettledBills'
const readAll = () => readStored<HalfSettled[]>(KEY) ?? []
const isSame = (one: HalfSettled, other: HalfSettled) => one.answer.ZHD === other.answer.ZHD

export const openPartOf = ({ cart, partIndex }: HalfSettled) => billParts(cart)[1 - partIndex]!

export const findHalfSettled = (billNo?: string) => readAll().find(({ answer }) => answer.ZHD === billNo)
const others = (bill: HalfSettled) => readAll().filter((each) => !isSame(each, bill))
const writeAll = (bills: readonly HalfSettled[]) => writeDraft(KEY, bills, 'waits')
export const forgetHalfSettled = (bill: HalfSettled) => writeAll(others(bill))
/** Kept until the other part is settled, whatever happens to the page and the app. */
export const keepHalfSettled = (bill: HalfSettled) => writeAll([...others(bill), bill])

const SETTLE = '现在结算'
const FORGET = '不再提醒'

/** Reminds the user, on a page that opens, of the parts that he left open. */
export async function offerHalfSettled(menuID: number) {
  // A sheet lies in its page, which has to be there.
  await nextTick()
  for (const bill of readAll().filter((each) => each.menuID === menuID)) {
    const { text, amount } = openPartOf(bill)
    const title = `${bill.cart.customerName ?? ''} ${text}￥${amount}还没有结算`
    const chosen = await openOverlay<string>(ChoiceSheet, { title, choices: [SETTLE, FORGET] })
    if (chosen === FORGET) forgetHalfSettled(bill)
    if (chosen !== SETTLE) continue
    return navigateTo('/pages/functions/entry/orderSettlement', { menuID, billNo: bill.answer.ZHD })
  }
}
