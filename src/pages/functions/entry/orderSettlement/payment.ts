import { computed, shallowRef } from 'vue'
import { fetchSettlementUnit, listAccounts, listBrandBalances, type SettlementUnit } from '@/api/settlement'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { splitAmount } from '@/components/settlement/splitAmount'
import type { CompositeCart } from '@/domain/bill/compositeCart'
import { tailDiscount, type Tail } from '@/domain/settlement/amounts'
import {
  BANK_ONLINE,
  CASH,
  fieldLeft,
  GENERAL_BRAND,
  isOnline,
  netChanged,
  netOf,
  onAccount,
  ONLINE,
  spreadAdvance,
  spreadDebt,
  tabChanged,
  type AccountRow,
  type AmountField,
  type BrandRow,
  type Settlement,
} from '@/domain/settlement/twoTabs'
import { toast } from '@/platform/feedback'
import { openOverlay } from '@/runtime/overlay'
import { readPower } from '@/store/session'

type BrandList = 'debtAllList' | 'debtList' | 'advanceList'

/** How the bill is paid: balances and accounts from the server, amounts from the user. */
export function usePayment(cart: CompositeCart, isOnlineOffered: () => boolean) {
  const power = readPower()
  const onlineAccount = power.payBank === 'D' ? BANK_ONLINE : ONLINE
  const unit = shallowRef<SettlementUnit>({})
  const settlement = shallowRef<Settlement>({
    tab: 'credit',
    total: 0,
    isReceivable: true,
    discount: 0,
    cashAmt: 0,
    debtAmt: 0,
    advanceAmt: 0,
    debtAllList: [],
    debtList: [],
    advanceList: [],
    cashList: [],
    defaultAccount: CASH,
  })
  const net = computed(() => netOf(settlement.value))
  const change = (next: Settlement) => void (settlement.value = next)

  /** A new amount to settle: the whole bill, or one part of it. */
  const start = (total: number, isReceivable: boolean) => {
    const next = { ...settlement.value, total, isReceivable, discount: 0 }
    next.defaultAccount = isOnlineOffered() && isReceivable ? onlineAccount : CASH
    // The tab stays, what was entered for the other part goes.
    change(tabChanged(tabChanged(next, 'cash'), next.tab))
  }

  async function load() {
    const { customerID = '', saleItemList = [], returnItemList = [] } = cart
    // Each answer is used as it comes; a failed one has been told, and the sums then don't add up.
    await Promise.allSettled([
      fetchSettlementUnit(customerID).then((found) => {
        unit.value = found
        change(tabChanged(settlement.value, found.isMonthCheck === 'Y' ? 'credit' : 'cash'))
      }),
      listBrandBalances(customerID, saleItemList, returnItemList).then((rows) => {
        const lists = { debtAllList: [...rows].reverse(), debtList: rows, advanceList: rows }
        change(tabChanged({ ...settlement.value, ...lists }, settlement.value.tab))
      }),
      listAccounts().then((accounts) => {
        const offered = accounts.filter(
          (each) => !isOnline(each) || (isOnlineOffered() && each.value === onlineAccount),
        )
        change(netChanged({ ...settlement.value, cashList: offered.map((each) => ({ ...each, payAmt: 0 })) }))
      }),
    ])
  }

  function setAccounts(amounts: ReadonlyMap<string, number>) {
    const cashList = settlement.value.cashList.map((row) => ({ ...row, payAmt: amounts.get(row.value) ?? 0 }))
    change({ ...settlement.value, cashList })
  }

  const isWithin = (amount: number, name: string) => {
    if (amount <= net.value) return true
    toast(`${name}金额不能大于结算金额`)
    return false
  }

  return {
    settlement,
    unit,
    net,
    start,
    load,

    toTab: (tab: Settlement['tab']) => change(tabChanged(settlement.value, tab)),
    enter: (field: AmountField, typed: string | number) => change(fieldLeft(settlement.value, field, typed)),
    removeTail: (tail: Tail) =>
      change(netChanged({ ...settlement.value, discount: tailDiscount(settlement.value.total, tail) })),

    /** All the money on one account. */
    async chooseAccount() {
      const { cashList, cashAmt } = settlement.value
      if (!cashAmt) return toast('请先输入现款金额')
      if (!isWithin(cashAmt, '现款')) return
      const choices = cashList.map(({ text }) => text)
      const chosen = await openOverlay<string>(ChoiceSheet, { title: '支付方式', choices })
      const account = cashList.find(({ text }) => text === chosen)
      if (account) change({ ...settlement.value, cashList: onAccount(cashList, account.value, cashAmt) })
    },

    /** The money over several accounts. Returns are not paid out online: those accounts keep nothing. */
    async splitCash() {
      const { cashAmt, cashList, defaultAccount, isReceivable } = settlement.value
      if (!isWithin(cashAmt, '现款')) return
      const rows = cashList.filter((row) => isReceivable || !isOnline(row))
      const cashAt = rows.findIndex((row) => row.value === CASH)
      const amounts = await splitAmount<AccountRow>({
        title: '实收明细',
        textName: '实收',
        textWord: cashAt < 0 ? (rows[0]?.text ?? '') : '现金支付',
        amount: cashAmt,
        rows,
        columns: [
          { text: '类别名称', value: 'text' },
          { text: '收款￥', value: 'payAmt' },
        ],
        field: 'payAmt',
        restIndex: Math.max(0, cashAt),
        limit: cashAmt,
        defaults: onAccount(rows, defaultAccount, cashAmt).map((row) => row.payAmt),
      })
      if (amounts) setAccounts(new Map(rows.map((row, at) => [row.value, amounts[at]!])))
    },

    /** An amount over the financial brands: all the credit, a part of it, or the advances. */
    async splitBrands(name: BrandList) {
      const { debtAmt, advanceAmt, isReceivable } = settlement.value
      const rows = settlement.value[name]
      const isAdvance = name === 'advanceList'
      const amount = isAdvance ? advanceAmt : name === 'debtList' ? debtAmt : net.value
      if (!isWithin(amount, isAdvance ? '预收' : '挂账')) return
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
        defaults: anew.map((row) => Number(row[field])),
      })
      if (amounts)
        change({ ...settlement.value, [name]: rows.map((row, at) => ({ ...row, [field]: amounts[at]! })) })
    },
  }
}

export type Payment = ReturnType<typeof usePayment>
