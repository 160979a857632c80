import { computed, reactive, shallowRef } from 'vue'
import { fetchSettlementUnit, listBrandBalances, type SettlementUnit } from '@/api/settlement'
import { renewing, unlessLost } from '@/common/request'
import type { BillLine } from '@/domain/bill/line'
import {
  BANK_ONLINE,
  brandsFound,
  CASH,
  isOnline,
  newSettlement,
  ONLINE,
  tabChanged,
  type BrandLists,
} from '@/domain/settlement/payment'
import { readPower } from '@/store/session'
import { offerRetry } from '@/use/loaded'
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
  const { settlement, net, change, toTab } = payment

  const unit = shallowRef<SettlementUnit>()
  /** The server or the user has said on which tab the bill is paid; until then it stands on credit. */
  let isTabKnown = false
  async function loadUnit() {
    // What was settled before has changed what he owes.
    const answer = await fetchSettlementUnit(customerID).catch(unlessLost(undefined))
    unit.value = answer ?? unit.value ?? {}
    if (!answer) return
    if (answer.isMonthCheck !== 'Y' && !isTabKnown) toTab('cash')
    isTabKnown = true
  }

  let due: Due
  let dueOfBrands: Due | undefined
  /** Each brand has room for what falls to it of the goods. Asked again, they would undo how the user has split them. */
  async function loadBrands(asked: Due) {
    if (dueOfBrands === asked || (!asked.lines.length && !asked.returns?.length)) return
    const rows = await listBrandBalances(customerID, asked.lines, asked.returns)
    if (due !== asked || dueOfBrands === asked) return
    dueOfBrands = asked
    change(brandsFound(settlement.value, rows))
  }

  /** Without the balances a bill can be paid with money only. */
  const hasFailed = shallowRef(false)
  async function load() {
    const asked = due
    hasFailed.value = false
    const answers = await Promise.allSettled([loadUnit(), loadBrands(asked)])
    if (due === asked) hasFailed.value = answers.some(({ status }) => status === 'rejected')
  }

  offerRetry(reactive({ name: '客户余额', isFailed: hasFailed, reload: load }))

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

  return {
    ...payment,
    unit,
    /** Who pays, in place of the page's title; nothing until that is known. */
    payer: computed(() =>
      unit.value || hasFailed.value ? unit.value?.settlementCustomerName || '结算' : '',
    ),
    start,
    hasFailed,
    toTab(tab: 'credit' | 'cash') {
      // He may say so of the tab that is open: then his shares of the brands stay.
      const isOther = isTabKnown || tab !== settlement.value.tab
      isTabKnown = true
      if (isOther) toTab(tab)
    },
    async splitBrands(name: keyof BrandLists) {
      const isSplit = await payment.splitBrands(name)
      isTabKnown ||= isSplit
      return isSplit
    },
    /**
     * Money that was received must not become a debt because nobody knew how the customer pays. Where the server refuses to
     * tell, the bill goes as it stands.
     */
    check(unequal: string): string | undefined {
      if (isTabKnown || unit.value || !net.value) return payment.check(unequal)
      if (!hasFailed.value) return '正在读取客户余额，请稍候'
      void renewing(load)
      return '请选择挂账或现款'
    },
  }
}
