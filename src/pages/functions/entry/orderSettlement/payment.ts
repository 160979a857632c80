import { shallowRef } from 'vue'
import { fetchSettlementUnit, listAccounts, listBrandBalances, type SettlementUnit } from '@/api/settlement'
import { usePayment } from '@/components/settlement/payment'
import type { BillLine } from '@/domain/bill/line'
import {
  BANK_ONLINE,
  CASH,
  isOnline,
  netChanged,
  newSettlement,
  ONLINE,
  tabChanged,
} from '@/domain/settlement/twoTabs'
import { readPower } from '@/store/session'

/** What is settled at once: the whole bill, or its sales or returns alone. */
export interface Due {
  amount: number
  isReceivable: boolean
  sales: readonly BillLine[]
  returns: readonly BillLine[]
}

/** How a customer pays: balances and accounts from the server, amounts from the user. */
export function useCustomerPayment(customerID: string, isOnlineOffered: () => boolean) {
  const onlineAccount = readPower().payBank === 'D' ? BANK_ONLINE : ONLINE
  const unit = shallowRef<SettlementUnit>({})
  const brands = { debtAllList: [], debtList: [], advanceList: [] }
  const payment = usePayment({ ...newSettlement(0), tab: 'credit', brands })
  const { settlement, change } = payment

  let current: Due | undefined
  /** Another amount is due. The tab stays, what was entered for the former one goes. */
  async function start(due: Due) {
    current = due
    const next = { ...settlement.value, brands, total: due.amount, isReceivable: due.isReceivable }
    next.discount = 0
    next.account = undefined
    next.defaultAccount = isOnlineOffered() && due.isReceivable ? onlineAccount : CASH
    change(tabChanged(tabChanged(next, 'cash'), next.tab))
    // Each brand has room for what falls to it of these goods.
    const rows = await listBrandBalances(customerID, due.sales, due.returns)
    if (current !== due) return
    const lists = { debtAllList: [...rows].reverse(), debtList: rows, advanceList: rows }
    change(tabChanged({ ...settlement.value, brands: lists }, settlement.value.tab))
  }

  async function loadUnit() {
    unit.value = await fetchSettlementUnit(customerID)
    change(tabChanged(settlement.value, unit.value.isMonthCheck === 'Y' ? 'credit' : 'cash'))
  }

  async function loadAccounts() {
    const isOffered = isOnlineOffered()
    const accounts = (await listAccounts()).filter(
      (each) => !isOnline(each) || (isOffered && each.value === onlineAccount),
    )
    change(netChanged({ ...settlement.value, cashList: accounts.map((each) => ({ ...each, payAmt: 0 })) }))
  }

  // Each answer is used as it comes; a failed one has been told, and the sums then don't add up.
  const quietly = (work: Promise<void>) => void work.catch(() => {})
  quietly(loadUnit())
  quietly(loadAccounts())

  return { ...payment, unit, start: (due: Due) => quietly(start(due)) }
}
