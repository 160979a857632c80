import { ref } from 'vue'
import { saveUnitCollection } from '@/api/collections'
import NoteDialog from '@/components/bill/NoteDialog.vue'
import { num } from '@/domain/bill/units'
import { toast } from '@/platform/feedback'
import { redirectTo } from '@/runtime/navigation'
import { openOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { readUser, readUserType } from '@/store/session'
import { readVisitNumber } from '@/store/visit'
import { useSubmit } from '@/use/submit'
import type { Collecting } from './collecting'

/** Who has taken the money: the user, unless the owner names somebody else. */
export interface Handler {
  handleID: string
  handleName: string
}
export const isOwner = () => readUserType() === '001'
export function ownHandler(): Handler {
  const { id: handleID = '', userName: handleName = '' } = readUser() ?? {}
  return { handleID, handleName }
}

const PAUSE = 1000
const LONG = 3000

export function useCollectionSubmit(collecting: Collecting, handler: () => Handler) {
  const { channel } = usePage()
  let remark = ''

  /** What stands against it, and how long that may be read. */
  function problem(): [text: string, ms?: number] | undefined {
    const { collection, differences, amounts, accounts, isSpreading } = collecting
    if (!collecting.unit.unit) return ['请先选择结算单位']
    if (!handler().handleID) return [isOwner() ? '请先选择经手人' : '经手人获取失败']
    if (!collection.bills.length) return ['请先匹配单据']
    if (differences.difference)
      return ['本次结算合计金额与本次收款合计金额不等，请修改金额或者自动匹配单据', LONG]
    if (differences.discountDifference) return ['折扣金额与折扣分摊总金额不一致', LONG]
    if (collection.bills.some(({ thisPayAmt }) => !num(thisPayAmt)))
      return ['请手动删除本次结算为0的单据', LONG]
    if (isSpreading) return ['正在读取预收余额，请稍候']
    // Without the accounts the money would be on none.
    const missing = amounts.payAmt ? accounts.check() : undefined
    return missing ? [missing] : undefined
  }

  const submission = useSubmit<string>({
    check: () => undefined,
    async ask() {
      const answer = await openOverlay<string>(NoteDialog, {
        title: '操作',
        question: '确定要提交审核吗？',
        placeholder: '备注（选填）',
        isOptional: true,
      })
      remark = answer ?? ''
      return answer !== undefined
    },
    describe: () => `${collecting.unit.unit?.name ?? ''} ￥${collecting.amounts.totalAmt}`,
    unanswered: ref(),
    lost() {
      void collecting.unit.reload()
      channel.emit('updateSign')
    },
    send() {
      const { collection, amounts, unit, accounts } = collecting
      const shopSalesBillNo = readVisitNumber()
      return saveUnitCollection({
        settlementCustomerId: unit.unit!.id,
        discountAmt: amounts.discountAmt,
        payAmt: amounts.payAmt,
        prePayAmt: amounts.prePayAmt,
        arrearsList: collection.bills,
        payList: accounts.fields(),
        prepayList: collection.advances,
        ...handler(),
        remark,
        ...(shopSalesBillNo && { shopSalesBillNo }),
      })
    },
    success: ({ message }) => message,
    saved: () => channel.emit('updateSign'),
    async leave(billNo) {
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
      const type = collecting.unit.visited ? 1 : ''
      await redirectTo('/pages/functions/collect/arrearsDetails', { type, billNo })
    },
  })
  return {
    ...submission,
    submit() {
      const found = problem()
      if (found) toast(...found)
      else void submission.submit()
    },
  }
}
