/*
 * Keeps what a form needs to settle one period of an agreement in money: the way, the amount, its
 * split between cash and another account, and the brand whose balance is shown. A new agreement
 * sets the amount from its cashMoney, puts it all in cash and reads the balance; the user's
 * changes then work on the same refs. usePayment drives the sending and calls check, describe and
 * send, which read those refs only when called.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { payPeriod, type RunningAgreement } from '@/api/agreements'
import { fetchCustomerBalance } from '@/api/customerFile'
import { paymentText } from '@/business/agreement/terms'
import { divideMoney } from '@/components/settlement/receipt'
import { num } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import { inCash } from '@/domain/settlement/moneySplit'
import { useLoaded } from '@/use/loaded'
import { pick } from '@/use/picker'
import { periodOf, usePayment, type PeriodProps } from './payment'

/** What becomes of the money: it is paid out, taken off what the shop owes, or kept for it. */
export const WAYS = [
  { value: 1, text: '现款支付' },
  { value: 2, text: '挂账', label: '欠款余额', balance: 'customerArrearAmt' },
  { value: 3, text: '转预收', label: '预收余额', balance: 'customerPrePayAmt' },
] as const

/**
 * Balances are read by brand, so one has to be set before the user picks any. The id stays a
 * string because it is longer than a number can hold exactly.
 */
const GENERAL: Choice = { value: '2010010101010000000', text: '综合品牌' }

/** A period that is paid in money. */
export function useMoneyPeriod(props: PeriodProps) {
  const payState = ref<(typeof WAYS)[number]['value']>(1)
  const payAmt = ref(0)
  const split = shallowRef(inCash(0))
  // The split doesn't follow payAmt by itself: after a change of the amount, this or divide has to
  // run.
  const allInCash = () => void (split.value = inCash(payAmt.value))
  /** What another account takes. */
  function others() {
    const { accountID, accountName, othersPayAmt } = split.value
    const { billType, billNo } = props.agreement
    return num(othersPayAmt) > 0 ? [{ accountID, accountName, payAmt: othersPayAmt, billType, billNo }] : []
  }

  const brand = shallowRef(GENERAL)
  const balance = useLoaded<Awaited<ReturnType<typeof fetchCustomerBalance>> | undefined>(
    () => fetchCustomerBalance(props.agreement.customerID, String(brand.value.value)),
    undefined,
    { start: 'manual' },
  )
  // Nothing is read at the start by itself, so whatever changes the customer or the brand has to
  // call this.
  function readBalance() {
    // What another brand has must not stand here when this one's can't be read.
    balance.value = undefined
    void balance.reload()
  }

  function begin({ cashMoney }: RunningAgreement) {
    payAmt.value = num(cashMoney)
    allInCash()
    readBalance()
  }

  const payment = usePayment(
    { agreement: () => props.agreement, reload: props.reload },
    {
      check: () => (payAmt.value ? undefined : '请填写本期支付金额'),
      describe: () => `${props.agreement.customerName} ${payAmt.value}元`,
      send: (period) =>
        payPeriod({
          ...{ payState: payState.value, payAmt: payAmt.value },
          ...{ financialBrandID: brand.value.value, financialBrandName: brand.value.text },
          ...{ billPayDetailList: others(), cash: num(split.value.cashsPayAmt), ...period },
        }),
    },
  )
  watch(
    () => props.agreement,
    (now, before) => {
      // While a lost answer is being cleared up, the agreement is read anew; if period 3 is still
      // due, what was typed stays, and if 4 is due, the form begins afresh.
      const isSame = payment.isUnclear.value && !!before && periodOf(now) === periodOf(before)
      if (!isSame) begin(now)
    },
    { immediate: true },
  )

  return {
    ...payment,
    payState,
    payAmt,
    brand,
    balance,
    readBalance,
    allInCash,
    way: computed(() => WAYS.find(({ value }) => value === payState.value)!),
    text: computed(() => {
      const { cashsPayAmt, accountName, othersPayAmt } = split.value
      return paymentText(cashsPayAmt, accountName, othersPayAmt)
    }),
    turnTo(next: typeof payState.value) {
      payState.value = next
      // The other ways leave the split as it is.
      if (next === 1) allInCash()
    },
    async divide() {
      // The defaults cover the empty list that others gives when no other account takes anything.
      const [{ payAmt: othersPayAmt = 0, accountID = '', accountName = '' } = {}] = others()
      const cashsPayAmt = String(split.value.cashsPayAmt)
      const fields = { payAmt: payAmt.value, othersPayAmt, accountID, accountName, cashsPayAmt }
      // Without an answer the earlier split stays.
      split.value = (await divideMoney(fields)) ?? split.value
    },
    async chooseBrand() {
      const [chosen] = (await pick('financialBrand', { query: { from: 'define' } })) ?? []
      if (!chosen) return
      brand.value = chosen
      readBalance()
    },
    submit: payment.submit,
  }
}
