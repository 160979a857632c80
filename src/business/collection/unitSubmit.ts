import type { Envelope } from '@/common/request'
import NoteDialog from '@/components/bill/NoteDialog.vue'
import { pause } from '@/platform/feedback'
import { redirectTo } from '@/runtime/navigation'
import { openOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { readVisitNumber } from '@/store/visit'
import { useSubmit } from '@/use/submit'
import { useUnansweredMoney } from './unansweredMoney'
import type { UnitChoice } from './unit'

interface Submission {
  unit: UnitChoice
  check(): string | undefined
  total(): number
  /** `fields` are what all of them have. The answer is the number of the new bill. */
  send(fields: object): Promise<Envelope<string>>
  /** Balances, and what else another bill changes: after a lost answer, and when a colleague may have been quicker. */
  readAnew(): unknown
  /** Shows the new bill. */
  page: string
}

const PAUSE = 1000

/** Sends money that a unit has paid, with a remark, and goes on to the bill that it has become. */
export function useUnitSubmit({ unit, check, total, send, readAnew, page }: Submission) {
  const here = usePage()
  const { channel } = here
  const unanswered = useUnansweredMoney(() => `${page}/${unit.unit?.id}`)
  let remark = ''
  return useSubmit<string>({
    check,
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
    describe: () => `${unit.unit?.name ?? ''} ￥${total()}`,
    listedIn: '“更多-历史数据”',
    unanswered,
    lost() {
      channel.emit('updateSign')
      void readAnew()
    },
    refused: () => void readAnew(),
    send() {
      const shopSalesBillNo = readVisitNumber(unit.visited?.customerID)
      return send({
        settlementCustomerId: unit.unit!.id,
        remark,
        ...(shopSalesBillNo && { shopSalesBillNo }),
      })
    },
    success: ({ message }) => message,
    saved() {
      unanswered.value = undefined
      channel.emit('updateSign')
    },
    async leave(billNo) {
      await pause(PAUSE)
      await redirectTo(here, page, { type: unit.visited ? 1 : '', billNo })
    },
  })
}
