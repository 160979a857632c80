/*
 * Holds both halves of an order's menu: `menuOf` chooses the words to offer, and `operationsOf`
 * says what a word does. The words themselves join the two, so a word changed in one place must be
 * changed in the other as well. 编辑 and 复制 have no step of their own here.
 */
import type { Power } from '@/api/enterprise'
import {
  revokeApproval,
  revokeLoading,
  revokeOutbound,
  revokeSigning,
  syncToWarehouse,
  takeFromWarehouse,
  type OrderDetail,
} from '@/api/visitOrders'
import { withTemplates } from '@/business/billTemplates'
import { hasMenuRights } from '@/domain/edition'
import type { Operation, Operations } from '@/use/bill'

type Step = Operation<OrderDetail>

/** Asks before it calls the server about the order. */
const step = (word: string, call: (billNo: string) => Promise<unknown>, then?: Step['then']) => ({
  [word]: { ask: `确定要${word}吗？`, run: ({ billNo }: OrderDetail) => call(billNo), then },
})

/** What can be done with an order, beside what its entry page does with it. */
export const operationsOf = (billType: string): Operations<OrderDetail> =>
  withTemplates(billType, {
    ...step('撤销审核', revokeApproval),
    ...step('撤销出库', revokeOutbound),
    ...step('撤销装车', revokeLoading),
    ...step('撤销签收', revokeSigning),
    ...step('同步WMS', syncToWarehouse, 'reload'),
    ...step('撤销同步WMS', takeFromWarehouse, 'reload'),
  })

/** By the order's status, with the button that the user needs. */
const STEPS: Partial<Record<string, readonly [word: string, right: string]>> = {
  A: ['编辑', '2'],
  B: ['撤销审核', '39'],
  C: ['撤销出库', '40'],
  D: ['撤销装车', '41'],
  E: ['撤销签收', '42'],
}

/**
 * Words come out in the order in which they are entered below: copying, the step of the status,
 * syncing.
 */
export function menuOf(
  { billOrderStatus = '', isSyncWms }: Pick<OrderDetail, 'billOrderStatus' | 'isSyncWms'>,
  rights: readonly string[],
  power: Pick<Power, 'enterpriseVersion' | 'isControlRoleMenuView' | 'isOpenWms'>,
): string[] {
  const hasRights = hasMenuRights(power)
  // A status without a step, such as F, leaves `word` undefined, and no entry is made for it.
  const [word, right] = STEPS[billOrderStatus] ?? []
  const canSync = hasRights && power.isOpenWms === 'Y' && billOrderStatus !== 'A'
  // `isControlRoleMenuView` 'N' takes away 复制 and 编辑 but not the revoking steps: an order in state
  // B still offers 撤销审核 to a user with right 39.
  const words: Record<string, boolean> = {
    复制: power.isControlRoleMenuView !== 'N' && (!hasRights || rights.includes('3')),
    ...(word && {
      [word]: rights.includes(right!) && (word !== '编辑' || power.isControlRoleMenuView !== 'N'),
    }),
    同步WMS: canSync && isSyncWms === 'N' && rights.includes('43'),
    撤销同步WMS: canSync && isSyncWms === 'Y' && rights.includes('44'),
  }
  return Object.keys(words).filter((each) => words[each])
}
