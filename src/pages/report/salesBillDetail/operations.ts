/*
 * Gives each word in a bill's menu its question, its server call and what follows. `operationsOf`
 * picks a family by `opened.from`, the place from which the bill was opened, and `withTemplates`
 * gets the family's words. An unknown or missing `from` yields an empty family, not an error. Some
 * operations use the id that the page was opened with, others the loaded bill that `run` receives.
 */
import {
  deliverOrder,
  revokeDelivery,
  strikeDelivery,
  strikeFee,
  strikeMeetOrder,
  strikePurchase,
  strikePurchaseReturn,
  strikeTransfer,
  takeOrder,
  voidOrder,
  voidPurchase,
  voidPurchaseReturn,
  voidTransfer,
  type BillId,
  type SavedBill,
} from '@/api/bills'
import { strikeBill } from '@/api/onlinePayment'
import { withTemplates } from '@/business/billTemplates'
import { assignDelivery } from '@/business/orderDelivery/assign'
import { dropEdit, reviewTransfer } from '@/business/transfer/savedTransfer'
import type { Operation, Operations } from '@/use/bill'
import type { BillPayload } from '@/use/openBill'

type Words = Operations<SavedBill>

const STRIKE = '你确定要红冲单据么？'
const VOID = '你确定要作废单据么？'

/** `id`: number and type as the page was opened with. */
type Family = (id: BillId, opened: BillPayload) => Words

/**
 * 发货 and 现金发货 both deliver for cash. Taking an order also needs the parameters with which the page
 * was opened, an empty object if there were none.
 */
const delivery: Family = (_, { params = {} }) => {
  const asked = (word: string, run: Operation<SavedBill>['run']) => ({ ask: `你确定要${word}么？`, run })
  return {
    我要接单: asked('接单', (bill) => takeOrder(bill, params)),
    现金发货: asked('现金发货', (bill) => deliverOrder(bill, 'cash')),
    发货: asked('发货', (bill) => deliverOrder(bill, 'cash')),
    挂账发货: asked('挂账发货', (bill) => deliverOrder(bill, 'credit')),
    拒收: asked('拒收', (bill) => deliverOrder(bill, 'refused')),
    撤销配送: { ...asked('撤销配送', revokeDelivery), success: '撤销配送成功' },
    红冲: asked('红冲', strikeDelivery),
  }
}

/** The office may read a little longer what has happened. */
const forOffice = (words: Words): Words =>
  Object.fromEntries(Object.entries(words).map(([word, operation]) => [word, { ...operation!, pause: 1500 }]))

/** What the words of each family do. Those that lead into an entry page stand with the businesses. */
const FAMILIES: Partial<Record<string, Family>> = {
  exhibition: (id) => ({
    红冲: {
      // The question depends on the loaded bill, because striking one bill of a vehicle sale
      // strikes all bills of that sale; the user has to be told so first.
      ask: ({ vehicleNo }) => (vehicleNo ? '此单据是车销单，将红冲此车销全部单据' : STRIKE),
      run: () => strikeBill(id),
    },
  }),
  // Only CGT goes to the calls for returns; any other type of this family is treated as a
  // purchase.
  purchase: (id) => {
    const isReturn = id.billType === 'CGT'
    return {
      红冲: { ask: STRIKE, run: () => (isReturn ? strikePurchaseReturn : strikePurchase)(id) },
      作废: { ask: VOID, run: () => (isReturn ? voidPurchaseReturn : voidPurchase)(id) },
    }
  },
  order: (id) => ({ 作废: { ask: VOID, run: () => voidOrder(id) } }),
  book: (id) => ({ 红冲: { ask: STRIKE, run: () => strikeMeetOrder(id) } }),
  cost: (id) => ({ 红冲: { ask: STRIKE, run: () => strikeFee(id) } }),
  // Reviewing asks nothing beforehand and works on the loaded bill, while striking and voiding use
  // the id.
  invMove: (id) => ({
    红冲: { ask: STRIKE, run: () => strikeTransfer(id) },
    作废: { ask: VOID, run: () => voidTransfer(id) },
    审核: { run: reviewTransfer, done: dropEdit },
  }),
  delivery,
  // Starts from the delivery words and then replaces 拒收 and 红冲 with its own, so the spread has to
  // come first. `forOffice` wraps the finished set and thereby gives the inherited words the pause
  // of 1500 too.
  manage: (id, opened) =>
    forOffice({
      ...delivery(id, opened),
      指定车辆: { run: () => assignDelivery(id), success: '指定车辆成功' },
      作废: { ask: VOID, run: () => voidOrder(id), success: '作废成功' },
      拒收: { ask: '你确定要拒收发货么？', run: (bill) => deliverOrder(bill, 'refused') },
      红冲: { ask: STRIKE, run: strikeDelivery, success: '红冲成功' },
    }),
}

/** All that can be done with a bill, by the words of its menu. */
export const operationsOf = (id: BillId, opened: BillPayload): Words =>
  withTemplates(id.billType, FAMILIES[opened.from ?? '']?.(id, opened) ?? {}, opened.params)
