import type { MaterialStatus } from '@/api/materials'
import { navigateTo } from '@/runtime/navigation'
import { onBackPress, usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { renewPages } from '@/use/renewal'
import { noteMenu } from '@/use/rights'
import type { MaterialKind } from './kinds'

export const STATUS: Record<
  MaterialStatus,
  readonly [text: string, colour: 'orange' | 'green' | 'red' | 'grey']
> = {
  DRAFT: ['待审核', 'orange'],
  REVIEW: ['已审核', 'green'],
  RED: ['已红冲', 'red'],
  CANCEL: ['已作废', 'grey'],
}

/** What is offered for a saved bill, by the names of the user's buttons. */
export function operationsOf(status: MaterialStatus, rights: readonly string[], from?: string): string[] {
  const may = (word: string) => (rights.includes(word) ? [word] : [])
  return [
    ...may('打印'),
    ...(from === 'history' ? [] : ['历史单据']),
    ...(readPower().isMaterialManage === 'Y'
      ? [...may('复制'), ...(status === 'REVIEW' ? may('红冲') : status === 'DRAFT' ? may('作废') : [])]
      : []),
  ]
}

export function openHistory({ billType }: MaterialKind) {
  noteMenu(29)
  return navigateTo('/pages/report/visitBillDetail', { type: 1, title: '历史单据', billType })
}

/** Lists below show a bill that was changed; a bill begun at the work-bench leads back there. */
export function useWayOut(type: string | undefined, pagesFromWorkBench: number) {
  const { close } = usePage()
  onBackPress(() => {
    if (type === '2') renewPages()
    if (type || pagesFromWorkBench === 1) return false
    void close(pagesFromWorkBench)
    return true
  })
}
