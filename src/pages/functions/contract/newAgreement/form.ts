/*
 * Keeps one agreement in the making as a single object behind `form` and gives the page the steps
 * that change it. The page that opened it sends `defaultParams`, which brings back a kept draft or
 * builds a form from what was given. Templates, the goods page and the day pickers then replace
 * that object with a new one. On `submit`, complaints come first, then the photos are stored, and
 * only then is the agreement saved.
 */
import { ref } from 'vue'
import { fetchAgreement, saveAgreement, type Agreement } from '@/api/agreements'
import { useChain } from '@/business/agreement/operations'
import { monthsLater, paysGoods } from '@/business/agreement/terms'
import { getNowFormatDate } from '@/domain/dates'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { readVisitNumber } from '@/store/visit'
import { askDay } from '@/use/askDay'
import { askPage } from '@/use/askPage'
import { useComplaints } from '@/use/complaint'
import { useNewRecord } from '@/use/newRecord'
import { useSend } from '@/use/send'
import { useUploads } from '@/use/upload'
import { blankAgreement, complaintOf, toAgreement, turned, withAgreement, type AgreementForm } from './terms'

const today = () => getNowFormatDate(new Date())
const CONTRACT = '/pages/functions/contract/'

/** An agreement in the making: a blank one for a shop, or one that begins as a copy. */
export function useAgreementForm() {
  const { channel } = usePage()
  const { back, tell } = useChain()
  const form = ref(blankAgreement({}, today()))
  const change = (fields: Partial<AgreementForm>) => (form.value = { ...form.value, ...fields })

  const record = useNewRecord({
    key: 'agreementDraft',
    name: () => `协议“${form.value.headline}”`,
    about: () => String(form.value.customerID),
    // Photos that are not plain strings are left out of the draft, so it holds only those known by
    // address.
    typed: () => ({ ...form.value, photos: form.value.photos.filter((photo) => typeof photo === 'string') }),
    look: () => navigateTo(`${CONTRACT}contractIndex`),
    tell: () => tell('updatePage'),
  })
  channel.on('defaultParams', (given: Partial<Agreement>) => {
    // A copy goes by the agreement it came from, a new one by its customer: "copy 91" or "7".
    // Drafts of different origins so stay apart.
    const kept = record.begin(given.agreementNumber ? `copy ${given.id}` : String(given.customerID))
    form.value = kept ?? withAgreement(blankAgreement(given, today()), given, today())
  })

  /** Nothing of what was filled in stays. */
  async function useTemplate() {
    const template = await askPage(
      `${CONTRACT}mouldList`,
      {},
      { mouldInfo: (chosen: Partial<Agreement>) => chosen },
    )
    if (!template) return
    // A failed fetch counts as no template, and the form stays as it was.
    const agreement = await fetchAgreement(template).catch(() => undefined)
    if (!agreement) return
    const { customerID, customerName } = form.value
    const blank = blankAgreement({ customerID, customerName }, today())
    // The customer is set once more at the end, since the template may carry its own and would win
    // in `withAgreement`.
    form.value = { ...withAgreement(blank, agreement, today()), customerID, customerName }
  }

  async function setUpGoods() {
    const { photos: _, ...asked } = form.value
    const answer = await askPage(
      `${CONTRACT}exchangeItem`,
      {},
      { selectInfo: (goods: Partial<AgreementForm>) => goods },
      ['defaultParams', asked],
    )
    if (!answer) return
    // A form that paid money is turned first, so its own periods move to `otherPeriods`: a money
    // period of 6 is kept there while the answer brings that of the goods. Spreading `answer`
    // first keeps it from overwriting them.
    const { otherPeriods } = paysGoods(form.value) ? form.value : turned(form.value)
    change({ ...answer, otherPeriods, cashWay: '1' })
  }

  /** Goods are chosen on a page of their own: until it has answered, the agreement pays money. */
  function take(next: AgreementForm) {
    if (next.cashWay !== form.value.cashWay) {
      if (!form.value.agreementDateSum) return toast('请填写协议周期')
      if (paysGoods(next) && !next.assignWay) return void setUpGoods()
      // Turning starts from the current form, so from `next` only the wish to change the way is
      // taken.
      next = turned(form.value)
    }
    form.value = next
  }

  const endOf = (start: string) => monthsLater(start, Number(form.value.agreementDateSum))
  async function chooseStart() {
    if (!form.value.agreementDateSum) return toast('请先填写协议周期')
    const day = await askDay(form.value.startAgreementTime)
    if (day) change({ startAgreementTime: day, endAgreementTime: endOf(day) })
  }
  async function chooseEnd() {
    const { startAgreementTime: since, endAgreementTime: end } = form.value
    if (!since) return toast('请先选择开始时间')
    const day = await askDay(end || since, { from: since })
    if (day) change({ endAgreementTime: day })
  }

  const { storePhotos } = useUploads()
  const complain = useComplaints()
  const { isBusy, send } = useSend({ success: '提交成功', back, done: () => tell('updatePage') })
  return {
    form,
    change,
    take,
    isBusy,
    useTemplate,
    setUpGoods,
    chooseStart,
    chooseEnd,
    // Meant for after the number of months has changed. An end picked by hand is overwritten;
    // without months or a start nothing happens.
    renewEnd() {
      const { agreementDateSum, startAgreementTime: start } = form.value
      if (agreementDateSum && start) change({ endAgreementTime: endOf(start) })
    },
    submit() {
      const complaint = complaintOf(form.value)
      if (complaint) return complain(complaint)
      return send(async () => {
        const photos = await storePhotos(form.value.photos)
        const visitNumber = readVisitNumber(form.value.customerID)
        return record.save(() => saveAgreement(toAgreement(form.value, photos, visitNumber)))
      })
    },
  }
}
