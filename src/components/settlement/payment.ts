import { computed, shallowRef } from 'vue'
import { listAccounts, type Account } from '@/api/settlement'
import {
  accountChosen,
  accountsFound,
  accountsSplit,
  addsUp,
  fieldLeft,
  GENERAL_BRAND,
  isOnline,
  netOf,
  onAccount,
  spreadAdvance,
  spreadDebt,
  tabChanged,
  type AmountField,
  type BrandLists,
  type BrandRow,
  type Settlement,
} from '@/domain/settlement/payment'
import { toast } from '@/platform/feedback'
import { hold } from '@/runtime/waiting'
import { chooseAccount, splitOverAccounts } from './accounts'
import { splitAmount } from './splitAmount'

/** How a bill is paid, and all that the user does about it. Money goes to the accounts that `isOffered` lets through. */
export function usePayment(start: Settlement, isOffered: (account: Account) => boolean) {
  const settlement = shallowRef(start)
  const net = computed(() => netOf(settlement.value))
  const change = (next: Settlement) => void (settlement.value = next)

  async function loadAccounts() {
    const accounts = await listAccounts().catch(() => [])
    const isFirst = !settlement.value.cashList.length
    if (isFirst && accounts.length) change(accountsFound(settlement.value, accounts.filter(isOffered)))
    return settlement.value.cashList.length > 0
  }
  void loadAccounts()
  /** Those that didn't come are asked for again with a tap. */
  const areAccountsThere = async () => settlement.value.cashList.length > 0 || hold(loadAccounts())

  const isWithin = (amount: number, name: string) => {
    if (amount <= net.value) return true
    toast(`${name}金额不能大于结算金额`)
    return false
  }

  return {
    settlement,
    net,
    change,

    /** Why the bill can't go yet. Money without accounts to go to asks for them again. */
    check(unequal: string): string | undefined {
      const { tab, cashAmt, cashList } = settlement.value
      if (addsUp(settlement.value)) return undefined
      if (tab === 'credit' || !cashAmt || cashList.length) return unequal
      void loadAccounts()
      return '正在读取支付方式，请稍候'
    },

    toTab(tab: Settlement['tab']): void {
      change(tabChanged(settlement.value, tab))
    },
    enter: (field: AmountField, typed: string | number) => change(fieldLeft(settlement.value, field, typed)),

    /** All the money on one account. */
    async chooseAccount() {
      const { cashAmt } = settlement.value
      if (!cashAmt) return toast('请先输入现款金额')
      if (!isWithin(cashAmt, '现款')) return
      if (!(await areAccountsThere())) return
      const account = await chooseAccount(settlement.value.cashList)
      if (account) change(accountChosen(settlement.value, account.value))
    },

    /** The money over several accounts. Returns are not paid out online: those accounts keep nothing. */
    async splitCash() {
      const { cashAmt, account, defaultAccount, isReceivable } = settlement.value
      if (!cashAmt) return toast('请输入现款金额')
      if (!isWithin(cashAmt, '现款')) return
      if (!(await areAccountsThere())) return
      const rows = settlement.value.cashList.filter((row) => isReceivable || !isOnline(row))
      const amounts = await splitOverAccounts(rows, {
        amount: cashAmt,
        takesRest: (ends) => ends >= 0,
        defaults: onAccount(rows, account ?? defaultAccount, cashAmt).map((row) => row.payAmt),
      })
      if (!amounts) return
      change(accountsSplit(settlement.value, new Map(rows.map((row, at) => [row.value, amounts[at]!]))))
    },

    /** An amount over the financial brands: all the credit, a part of it, or the advances. Tells whether the user did it. */
    async splitBrands(name: keyof BrandLists) {
      const { debtAmt, advanceAmt, isReceivable, brands } = settlement.value
      const rows = brands![name]
      const isAdvance = name === 'advanceList'
      const amount = isAdvance ? advanceAmt : name === 'debtList' ? debtAmt : net.value
      if (!isWithin(amount, isAdvance ? '预收' : '挂账')) return false
      const field = isAdvance ? 'prePayAmt' : 'arrearAmt'
      const anew = isAdvance ? spreadAdvance(rows, amount, isReceivable) : spreadDebt(rows, amount)
      const amounts = await splitAmount<BrandRow>({
        title: isAdvance ? '预收明细' : '挂账明细',
        textName: isAdvance ? '预收款' : '挂账款',
        textWord: '综合品牌',
        amount,
        rows,
        columns: [
          { text: '品牌名称', value: 'financialBrandName' },
          { text: isAdvance ? '预收￥' : '挂账￥', value: field },
          isAdvance
            ? { text: '余额￥', value: 'oldPrePayAmt' }
            : { text: '挂账余额￥', value: 'oldArrearAmt' },
        ],
        field,
        restIndex: rows.findIndex((row) => row.financialBrandID === GENERAL_BRAND),
        // It only gives back what is too much.
        takesRest: (_, left) => left < 0,
        defaults: anew.map((row) => Number(row[field])),
      })
      if (!amounts) return false
      const spread = rows.map((row, at) => ({ ...row, [field]: amounts[at]! }))
      change({ ...settlement.value, brands: { ...settlement.value.brands!, [name]: spread } })
      return true
    },
  }
}

export type Payment = ReturnType<typeof usePayment>
