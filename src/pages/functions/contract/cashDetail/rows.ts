import type { PaidPeriod, Progress, RunningAgreement } from '@/api/agreements'
import { goodsText, isRunning, paysGoods } from '@/business/agreement/terms'
import { num } from '@/domain/bill/units'
import { periodOf } from './payment'

type Row = readonly [label: string, value: string]
const UNKNOWN = '–'

/** "5大2小", of what is still to be handed over. */
export const awaitedText = ({ salAwaitQty, midAwaitQty, invAwaitQty }: Progress) =>
  goodsText({ cashCountSalQty: salAwaitQty, cashCountMidQty: midAwaitQty, cashCountInvQty: invAwaitQty })
/** Nothing is known of the periods when they couldn't be read. */
function openText(progress?: Progress) {
  if (!progress) return UNKNOWN
  return num(progress.waitingMoney) ? `${progress.waitingMoney}元` : awaitedText(progress)
}

/** While a period is paid: which one it is, and what is still to come. */
export const openRows = (agreement: RunningAgreement, progress?: Progress): Row[] => [
  [paysGoods(agreement) ? '待兑付量' : '待兑金额', openText(progress)],
  ['兑付状态', `本次兑付为第${periodOf(agreement)}期兑付，共${agreement.cashPeriod}期`],
]

const STATES: Partial<Record<number, string>> = { 1: '尚未兑付', 3: '已终止', 4: '已还清', 5: '已作废' }
const doneText = (progress?: Progress) =>
  progress ? `已兑付${num(progress.countDone)}期, 进度${progress.doneSchedule || '0%'}` : UNKNOWN

/** What has been paid so far. */
export const historyRows = (agreement: RunningAgreement, progress?: Progress): Row[] => [
  ...(isRunning(agreement.checkState)
    ? [[paysGoods(agreement) ? '待兑数量' : '待兑金额', openText(progress)] as const]
    : []),
  ['兑付状态', agreement.checkState === 6 ? doneText(progress) : (STATES[agreement.checkState] ?? '')],
]

/** What a period was paid with. */
export const periodText = (period: PaidPeriod, agreement: RunningAgreement) =>
  paysGoods(agreement)
    ? goodsText({
        cashCountSalQty: period.billSalQty,
        cashCountMidQty: period.billMidQty,
        cashCountInvQty: period.billInvQty,
      })
    : `${num(period.payAmt)}元`
