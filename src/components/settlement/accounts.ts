import { computed, ref, shallowRef } from 'vue'
import { listOwnAccounts, type Account } from '@/api/settlement'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { accountFields, CASH, onAccount, type AccountRow } from '@/domain/settlement/payment'
import { openOverlay } from '@/runtime/overlay'
import { hold } from '@/runtime/waiting'
import { useLoaded } from '@/use/loaded'
import { splitAmount, type SplitOptions } from './splitAmount'

export async function chooseAccount(rows: readonly AccountRow[]): Promise<AccountRow | undefined> {
  const choices = rows.map(({ text }) => text)
  const chosen = await openOverlay<string>(ChoiceSheet, { title: '支付方式', choices })
  return rows.find(({ text }) => text === chosen)
}

/** Money over several accounts, by hand. What is left over can go to cash. */
export function splitOverAccounts(
  rows: readonly AccountRow[],
  options: Pick<SplitOptions<AccountRow>, 'amount' | 'defaults' | 'renew' | 'takesRest'>,
  restText = '现金支付',
) {
  const cashAt = rows.findIndex((row) => row.value === CASH)
  return splitAmount<AccountRow>({
    ...options,
    title: '实收明细',
    textName: '实收',
    textWord: cashAt < 0 ? (rows[0]?.text ?? '') : restText,
    rows,
    columns: [
      { text: '类别名称', value: 'text' },
      { text: '收款￥', value: 'payAmt' },
    ],
    field: 'payAmt',
    restIndex: Math.max(0, cashAt),
    // Who gets money back may get it from several accounts, and one of them may make up for another.
    ...(options.amount > 0 ? { limit: () => options.amount } : { isSigned: true, takesRest: () => false }),
  })
}

/** The accounts that received money goes to. It is in cash until the user divides it, and again after each change. */
export function useAccounts() {
  const amount = ref(0)
  const rows = shallowRef<readonly AccountRow[]>([])
  const inCash = (accounts: readonly Account[]) =>
    onAccount(
      accounts.map((account) => ({ ...account, payAmt: 0 })),
      CASH,
      amount.value,
    )
  async function readAccounts() {
    const own = await listOwnAccounts()
    // Money is on one of them: without any the answer is none.
    return own.length ? inCash(own) : undefined
  }
  const accounts = useLoaded(async () => {
    const found = await readAccounts()
    return found && (rows.value = found)
  }, undefined)
  /** Those that didn't come are asked for again with a tap. */
  const isThere = async () => rows.value.length > 0 || hold(accounts.reload())

  return {
    rows,
    /** The last attempt to read them. */
    isFailed: computed(() => accounts.isFailed),
    reload: accounts.reload,
    amount: computed(() => amount.value),
    receive(received: number) {
      amount.value = received
      rows.value = inCash(rows.value)
    },
    /** As they were divided before. */
    restore(former: readonly Pick<AccountRow, 'value' | 'payAmt'>[]) {
      const amounts = new Map(former.map(({ value, payAmt }) => [value, payAmt]))
      rows.value = rows.value.map((row) => ({ ...row, payAmt: amounts.get(row.value) ?? row.payAmt }))
    },

    /** All the money on one account. */
    async choose() {
      const account = (await isThere()) && (await chooseAccount(rows.value))
      if (account) rows.value = onAccount(rows.value, account.value, amount.value)
    },
    async split() {
      if (!(await isThere())) return
      let offered = rows.value
      const defaults = inCash(offered).map(({ payAmt }) => payAmt)
      const renew = async () => (offered = (await readAccounts()) ?? offered)
      const amounts = await splitOverAccounts(
        offered,
        { amount: amount.value, defaults, renew },
        '现金支付方式',
      )
      if (amounts) rows.value = offered.map((row, at) => ({ ...row, payAmt: amounts[at]! }))
    },

    /** Why the money can't be sent yet. After a failure the tap reads the accounts again. */
    check(): string | undefined {
      if (rows.value.length) return undefined
      if (!accounts.isFailed) return '正在读取支付方式，请稍候'
      void accounts.reload()
      return '支付方式读取失败，正在重新读取'
    },
    /** For the server: all accounts, those without money too. */
    fields: () => accountFields(rows.value),
  }
}

export type Accounts = ReturnType<typeof useAccounts>
