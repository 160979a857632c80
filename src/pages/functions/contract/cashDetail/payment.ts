import { computed, customRef, nextTick, ref } from 'vue'
import type { Progress, RunningAgreement } from '@/api/agreements'
import type { Envelope } from '@/common/request'
import { num } from '@/domain/bill/units'
import { pause } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { usePage } from '@/runtime/page'
import { readVisitNumber } from '@/store/visit'
import { useSubmit } from '@/use/submit'
import { useUnansweredIn } from '@/use/unanswered'

/** What the forms know that pay a period, in money or in goods. */
export interface PeriodProps {
  agreement: RunningAgreement
  progress: Progress
  /** Reads the agreement and its periods anew; tells whether all came. */
  reload(): Promise<boolean>
  /** The list of agreements was opened on a visit. */
  isVisit: boolean
}

export const periodOf = ({ expect }: RunningAgreement) => num(expect) || 1

interface Payment {
  /** What stands against it, in words. */
  check(): string | undefined
  /** What the period is paid with, in words. */
  describe(): string
  send(period: object): Promise<Envelope>
}

/**
 * Pays the period that is due, and no other one: the server takes whichever is next. After a lost answer the periods are
 * read anew before anything can be paid, and the question names the one that would be.
 */
export function usePayment(
  { agreement, reload }: Pick<PeriodProps, 'reload'> & { agreement(): RunningAgreement },
  own: Payment,
) {
  const { channel, close } = usePage()
  const about = computed(() => `第${periodOf(agreement())}期`)
  const note = useUnansweredIn('unansweredPeriods', () => agreement().id)
  /** What was sent for the period that is due. */
  const unanswered = customRef<string | undefined>(() => ({
    get: () => (note.value?.startsWith(`${about.value}，`) ? note.value : undefined),
    set: (sent) => (note.value = sent),
  }))
  /** An answer was lost: nobody knows yet which period is due. */
  const isUnclear = ref(false)

  /** Another period is due than the one that had no answer: the user may still think of that one. */
  const askForNext = async () =>
    !note.value ||
    !!unanswered.value ||
    confirm({
      title: '操作',
      text: `上一次提交没有收到结果：${note.value}。确定要兑付${about.value}么？`,
    })

  async function catchUp() {
    if (!(await reload())) return false
    // The form looks first what has become of the period.
    await nextTick()
    isUnclear.value = false
    return true
  }

  const submission = useSubmit<unknown>({
    check: own.check,
    ask: askForNext,
    describe: () => `${about.value}，${own.describe()}`,
    listedIn: '“兑付历史”',
    unanswered,
    send() {
      const { id, billNo, customerID } = agreement()
      const shopSalesBillNo = readVisitNumber(customerID)
      return own.send({ id, billNo, ...(shopSalesBillNo && { shopSalesBillNo }) })
    },
    lost() {
      isUnclear.value = true
      channel.emit('updateBorrow')
      void catchUp()
    },
    saved() {
      unanswered.value = undefined
      channel.emit('updateBorrow')
    },
    async leave() {
      await pause()
      await close()
    },
  })

  return {
    isBusy: submission.isBusy,
    state: submission.state,
    /** While it is read anew, what was typed for the same period stays. */
    isUnclear,
    async submit() {
      if (!isUnclear.value || (await catchUp())) await submission.submit()
    },
  }
}
