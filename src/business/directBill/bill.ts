import { saveDirectBill } from '@/api/directBills'
import { CLASSIC_KINDS, kindFor } from '@/domain/classic/kinds'
import type { ClassicLine } from '@/domain/classic/line'
import { listText } from '@/domain/settlement/classicSettlement'
import { pause } from '@/platform/feedback'
import type { OpenPage } from '@/runtime/stack'
import { readHead, type BegunBill } from '@/use/classic/beginBill'

/** A bill that is written at the counter: goods of one kind, from one warehouse, which change hands at once. */
export const CART = 'billList'

export const kindOf = ({ billType = '' }: BegunBill) => kindFor(CLASSIC_KINDS.directBill, billType)

/** Where the goods stand in the bill that is sent. */
const LISTS = {
  XSD: 'saleItemList',
  XST: 'returnItemList',
  CHD: 'exchangeItemList',
  HHD: 'returnMeetItemList',
} as const

/** How the bill was begun holds over whatever else is sent. */
export function sendBill(payment: object, goods: readonly ClassicLine[]) {
  const head = readHead()
  const lists = Object.entries(LISTS).map(([billType, list]) => [
    list,
    billType === head.billType ? listText(goods) : '',
  ])
  return saveDirectBill({ ...payment, ...head, ...Object.fromEntries(lists) })
}

/** After a save: back to where the next bill begins. */
export async function leaveBill({ close }: OpenPage, pages: number) {
  await pause()
  await close(pages)
}
