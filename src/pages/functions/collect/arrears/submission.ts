/*
 * Submits a collection in two stages: `submit` first waits until the typed amounts are settled,
 * then lets `problem` look for an obstacle, and only without one hands over to the shared unit
 * submission. All figures are read from `collecting` at the moment of sending, so they include
 * what the wait brought.
 */
import { saveUnitCollection } from '@/api/collections'
import { useUnitSubmit } from '@/business/collection/unitSubmit'
import { num } from '@/domain/bill/units'
import { toast } from '@/platform/feedback'
import { hold } from '@/runtime/waiting'
import { readUser, readUserType } from '@/store/session'
import type { Collecting } from './collecting'

/** Who has taken the money: the user, unless the owner names somebody else. */
export interface Handler {
  handleID: string
  handleName: string
}
export const isOwner = () => readUserType() === '001'
/**
 * Without a user both fields are empty, which `problem` refuses.
 */
export function ownHandler(): Handler {
  const { id: handleID = '', userName: handleName = '' } = readUser() ?? {}
  return { handleID, handleName }
}

const LONG = 3000

export function useCollectionSubmit(collecting: Collecting, handler: () => Handler) {
  /** What stands against it, and how long that may be read. */
  function problem(): [text: string, ms?: number] | undefined {
    const { collection, differences, amounts, accounts } = collecting
    if (!collecting.unit.unit) return ['请先选择结算单位']
    if (!handler().handleID) return [isOwner() ? '请先选择经手人' : '经手人获取失败']
    if (!collection.bills.length) return ['请先匹配单据']
    if (collecting.isUnclear) {
      // The read is started but not waited for: this attempt ends, and a later one passes once
      // `isUnclear` is cleared.
      void collecting.readAnew()
      return ['正在重新读取单据，请核对后再提交']
    }
    if (differences.difference)
      return ['本次结算合计金额与本次收款合计金额不等，请修改金额或者自动匹配单据', LONG]
    if (differences.discountDifference) return ['折扣金额与折扣分摊总金额不一致', LONG]
    // One bill settled with 0 is enough to stop, even if the sums agree.
    if (collection.bills.some(({ thisPayAmt }) => !num(thisPayAmt)))
      return ['请手动删除本次结算为0的单据', LONG]
    // Without the accounts the money would be on none.
    const missing = amounts.payAmt ? accounts.check() : undefined
    return missing ? [missing] : undefined
  }

  const submission = useUnitSubmit({
    unit: collecting.unit,
    // Nothing is checked here, because `submit` below has already run `problem`, which can also
    // say how long its text is shown.
    check: () => undefined,
    total: () => collecting.amounts.totalAmt,
    page: '/pages/functions/collect/arrearsDetails',
    readAnew: collecting.readAnew,
    send(fields) {
      const { collection, amounts, accounts } = collecting
      return saveUnitCollection({
        ...fields,
        discountAmt: amounts.discountAmt,
        payAmt: amounts.payAmt,
        prePayAmt: amounts.prePayAmt,
        arrearsList: collection.bills,
        payList: accounts.fields(),
        prepayList: collection.advances,
        ...handler(),
      })
    },
  })
  return {
    ...submission,
    async submit() {
      if (!(await hold(collecting.isAsTyped()))) return
      const found = problem()
      // The spread gives `toast` the text and, for long ones, 3000 as its duration.
      if (found) toast(...found)
      else void submission.submit()
    },
  }
}
