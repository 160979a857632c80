import type { LendBill } from '@/api/lending'

/** What can be done with a lend bill in its state. One that was settled by force has ended. */
export function lendWords({ billStatus, isPayOff }: Pick<LendBill, 'billStatus' | 'isPayOff'>) {
  if (billStatus === 'DRAFT') return ['修改', '作废', '审核']
  return billStatus === 'REVIEW' && isPayOff !== 'UN_SETTLED' ? ['红冲', '终止还货'] : []
}
