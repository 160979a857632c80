/*
 * Offers two ways to save a bill straight from the cart, each with its own status and right, and
 * hands sending and printing to the shared direct save.
 */
import { saveComposite, type SavedBill } from '@/api/settlement'
import { VISIT, type CompositeBill } from '@/business/compositeBill/cart'
import { directSave } from '@/business/compositeBill/checkout'
import { useDirectSave, type SaveWay } from '@/components/bill/entry/directSave'
import type { Rights } from '@/use/rights'

const WAYS: readonly SaveWay[] = [
  { text: '保存', status: 'A', right: '12' },
  { text: '结账', status: 'B', right: '23' },
]

/** Saves a bill that carries no money from the cart. */
export const useSaveWithoutMoney = (bill: CompositeBill, menuID: number, rights: Rights) =>
  useDirectSave<SavedBill>(bill, {
    menuID,
    rights,
    ways: WAYS,
    // The status comes last, so the chosen way decides it whatever directSave returns.
    send: (billStatus) => saveComposite({ ...directSave(bill.cart.value), billStatus }),
    print: ({ ZHD }) => ({ billType: 'ZHD', billNo: ZHD, delta: menuID === VISIT ? 2 : 1 }),
  })
