import { shallowRef } from 'vue'
import { fetchSettlementUnit, listBrandBalances, type SettlementUnit } from '@/api/settlement'
import type { BillLine } from '@/domain/bill/line'
import { BANK_ONLINE, CASH, isOnline, newSettlement, ONLINE, tabChanged } from '@/domain/settlement/payment'
import { readPower } from '@/store/session'
import { usePayment } from './payment'

/** What is settled at once: the whole bill, or its sales or returns alone. */
export interface Due {
  amount: number
  isReceivable: boolean
  lines: readonly BillLine[]
  /** Where they don't stand among the others. */
  returns?: readonly BillLine[]
}

/** How a customer pays: balances from the server, amounts from the user. */
export function useCustomerPayment(customerID: string, isOnlineOffered: () => boolean) {
  const onlineAccount = readPower().payBank === 'D' ? BANK_ONLINE : ONLINE
  const noBrands = { debtAllList: [], debtList: [], advanceList: [] }
  const payment = usePayment(
    { ...newSettlement(0), tab: 'credit', brands: noBrands },
    (account) => !isOnline(account) || (isOnlineOffered() && account.value === onlineAccount),
  )
  const { settlement, change } = payment

  const unit = shallowRef<SettlementUnit>()
  async function loadUnit() {
    const isFirst = !unit.value
    // What was settled before has changed what he owes.
    unit.value = await fetchSettlementUnit(customerID)
    if (isFirst) change(tabChanged(settlement.value, unit.value.isMonthCheck === 'Y' ? 'credit' : 'cash'))
  }

  let due: Due
  /** Each brand has room for what falls to it of the goods. */
  async function loadBrands(asked: Due) {
    if (!asked.lines.length && !asked.returns?.length) return
    const rows = await listBrandBalances(customerID, asked.lines, asked.returns)
    if (due !== asked) return
    const brands = { debtAllList: [...rows].reverse(), debtList: rows, advanceList: rows }
    change(tabChanged({ ...settlement.value, brands }, settlement.value.tab))
  }

  /** Without the balances a bill can be paid with money only. */
  const hasFailed = shallowRef(false)
  async function load() {
    const asked = due
    hasFailed.value = false
    const answers = await Promise.allSettled([loadUnit(), loadBrands(asked)])
    if (due === asked) hasFailed.value = answers.some(({ status }) => status === 'rejected')
  }

  /** Another amount is due. The tab stays, what was entered for the former one goes. */
  function start(next: Due) {
    due = next
    const { amount: total, isReceivable } = next
    const defaultAccount = isOnlineOffered() && isReceivable ? onlineAccount : CASH
    const { cashList, tab } = settlement.value
    const begun = { ...newSettlement(total), isReceivable, defaultAccount, cashList, brands: noBrands }
    change(tabChanged(begun, tab))
    void load()
  }

  return { ...payment, unit, start, hasFailed, load }
}
