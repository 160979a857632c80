/*
 * Holds the state of a page that receives one sum from a customer against a balance. Choosing a
 * customer or brand changes the receipt and reads the balance anew; entering amounts changes the
 * total and puts the money back in cash. Submitting checks the receipt, sends it through the
 * `save` of the kind, tells the opening page and closes. `BalanceKind` supplies the wording, the
 * balance field and the rules that differ between such pages.
 */
import { computed, ref, shallowRef } from 'vue'
import { fetchCustomerBalance } from '@/api/customerFile'
import type { Envelope } from '@/common/request'
import { divideMoney } from '@/components/settlement/receipt'
import { num, type Figure } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import { toFixedRe } from '@/domain/rounding'
import { inCash, type MoneySplit } from '@/domain/settlement/moneySplit'
import { GENERAL_BRAND } from '@/domain/settlement/payment'
import { pause } from '@/platform/feedback'
import { type Query } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { readVisitNumber } from '@/store/visit'
import { askPage } from '@/use/askPage'
import type { Complaint } from '@/use/complaint'
import { useLoaded } from '@/use/loaded'
import { pick } from '@/use/picker'
import { useSubmit } from '@/use/submit'
import { usualHandler, type Handler } from './handler'
import { useUnansweredMoney } from './unansweredMoney'

/** One sum for what a customer owes under a financial brand, or in advance; no bills are named. */
export interface BalanceKind {
  words: { balances: string; balance: string; received: string; submit: string }
  /**
   * Picks the field of the customer's balance that is read, and is also part of the key for
   * unanswered money.
   */
  balance: 'customerArrearAmt' | 'customerPrePayAmt'
  brands: Query
  /** The chooser of brands shows what the customer owes under each. */
  isBrandOfCustomer?: boolean
  /** Where nothing is kept by brand, the general one is there from the start and stays. */
  isBrandGiven?: boolean
  /** Something has to be received, and no more than the balance. */
  isLimited?: boolean
  save(receipt: object): Promise<Envelope>
}

/** The receipt as the server knows it. */
interface Receipt extends Handler, MoneySplit {
  customerID: string
  customerName: string
  financialBrandID: string
  financialBrandName: string
  payAmt: number
  discountAmt: number
  remark: string
}
interface VisitedCustomer {
  customerID: string
  customerName: string
  /** The number of the visit. */
  shopSalesBillNo?: string
}

/**
 * Spread into a new receipt and over an old one when another customer is chosen, so that amounts
 * never pass from one customer to the next.
 */
const NO_MONEY = { payAmt: 0, discountAmt: 0, ...inCash(0) }

export function useBalanceReceipt(kind: BalanceKind) {
  const { channel, close } = usePage()
  /** The shop on whose visit the money is received. */
  const visited = shallowRef<VisitedCustomer>()
  const isGeneralOnly = readPower().brandArrear === 'N'
  // Both must hold: the user's power leaves out balances by brand, and the page gives the general
  // one from the start.
  const isBrandFixed = isGeneralOnly && !!kind.isBrandGiven

  // Takes the customer from the visit, if there is one, so a reset during a visit keeps the shop.
  const begin = (hasBrand: boolean): Receipt => ({
    customerID: visited.value?.customerID ?? '',
    customerName: visited.value?.customerName ?? '',
    financialBrandID: hasBrand ? GENERAL_BRAND : '',
    financialBrandName: hasBrand ? '综合品牌' : '',
    ...NO_MONEY,
    ...usualHandler(),
    remark: '',
  })
  const receipt = ref(begin(isBrandFixed))
  // The discount counts as settled, too: 90 paid and 10 discount make a total of 100.
  const total = computed(() => toFixedRe(receipt.value.payAmt + receipt.value.discountAmt))
  // Writes into the existing object; fields that aren't named keep their values.
  const change = (fields: Partial<Receipt>) => void Object.assign(receipt.value, fields)

  /** Under the chosen brand; nothing while it isn't known. */
  const balance = useLoaded<Figure | undefined>(
    async () => {
      const { customerID, financialBrandID } = receipt.value
      // Without a customer or a brand there is nothing to ask the server for, and the balance is
      // 0.
      if (!customerID || !financialBrandID) return 0
      return (await fetchCustomerBalance(customerID, financialBrandID))[kind.balance] || 0
    },
    0,
    { start: 'manual' },
  )
  function readBalance() {
    // That of another customer or brand says nothing.
    balance.value = undefined
    void balance.reload()
  }

  // The opening page sends the shop being visited. From then on `visited` is set, and
  // `chooseCustomer` does nothing.
  channel.on('customerInfo', (customer?: VisitedCustomer) => {
    if (!customer?.customerID) return
    visited.value = customer
    change({ customerID: customer.customerID, customerName: customer.customerName })
    readBalance()
  })

  async function chooseCustomer() {
    if (visited.value) return
    const [customer] =
      (await askPage<Choice[]>(
        '/pages/functions/signList',
        { order: 4 },
        { customerInfo: ({ data }) => data },
      )) ?? []
    // Leaving the list without a choice changes nothing, not even the amounts.
    if (!customer) return
    change({ customerID: String(customer.value), customerName: customer.text, ...NO_MONEY })
    readBalance()
  }
  async function chooseBrand() {
    if (isBrandFixed) return
    const { customerID, financialBrandID, financialBrandName } = receipt.value
    // The brand chosen so far is handed over so that the chooser can show it; the customer goes
    // along only where the kind asks for brands of the customer.
    const [brand] =
      (await pick('financialBrand', {
        query: kind.brands,
        isSingle: true,
        ...(kind.isBrandOfCustomer && { params: { customerID } }),
        ...(financialBrandID && { list: [{ value: financialBrandID, text: financialBrandName }] }),
      })) ?? []
    if (!brand) return
    change({ financialBrandID: String(brand.value), financialBrandName: brand.text })
    readBalance()
  }

  /** Money that may be another amount now is in cash again. */
  function enter(field: 'payAmt' | 'discountAmt', amount: number) {
    // The amount has to be set first, since the next line reads `payAmt` back. If 100 was divided
    // into 60 and 40 and 80 is entered, all 80 are in cash. A new discount ends the division as
    // well.
    change({ [field]: amount })
    change(inCash(receipt.value.payAmt))
  }
  const fields = () => ({ ...receipt.value, totalAmt: total.value })
  async function divide() {
    const split = await divideMoney(fields())
    // No split means that the division was given up, and the earlier one stays.
    if (!split) return
    const { cashsPayAmt, othersPayAmt } = split
    // The two amounts are made numbers again, as `Receipt` declares them.
    change({ ...split, cashsPayAmt: num(cashsPayAmt), othersPayAmt: num(othersPayAmt) })
  }

  function reset() {
    receipt.value = begin(isGeneralOnly)
    // Nothing is received before the customer or the brand has been chosen anew.
    if (kind.isLimited) balance.value = 0
    else readBalance()
  }

  // An unknown balance blocks the receipt: while it is being read the user is asked to wait, and
  // after a failure it is read again. With a balance of 100, 90 paid and 20 discount give 110 and
  // are refused. A total of 0 is refused last.
  function overLimit() {
    if (balance.value === undefined) {
      if (!balance.isFailed) return `正在读取${kind.words.balance}，请稍候`
      readBalance()
      return `${kind.words.balance}读取失败，正在重新读取`
    }
    if (total.value > num(balance.value)) return `合计金额不能超过${kind.words.balance}`
    return total.value ? undefined : '请输入金额'
  }
  // Gives the first complaint only, in the order customer, brand, handler, limit. Kinds without
  // `isLimited` accept a total of 0 and amounts above the balance.
  function problem(): Complaint | string | undefined {
    const { customerID, financialBrandID, salesmanID } = receipt.value
    if (!customerID) return '请选择客户'
    if (!financialBrandID) return '请选择品牌'
    if (!salesmanID) return ['salesmanID', '请选择经手人']
    return kind.isLimited ? overLimit() : undefined
  }
  // The key joins the kind of balance and the customer, and is a function because the customer can
  // change while the page is open.
  const unanswered = useUnansweredMoney(() => `${kind.balance}/${receipt.value.customerID}`)
  const submission = useSubmit({
    check: problem,
    describe: () => `${receipt.value.customerName} ￥${total.value}`,
    unanswered,
    // The balance is read again and the opening page gets the same event as after a saved receipt.
    lost() {
      readBalance()
      channel.emit('updateSign')
    },
    refused: readBalance,
    send() {
      // The visit number stored for the chosen customer goes before the one that the opening page
      // sent. With neither, the field is left out of the request.
      const shopSalesBillNo = readVisitNumber(receipt.value.customerID) || visited.value?.shopSalesBillNo
      return kind.save({ ...fields(), ...(shopSalesBillNo && { shopSalesBillNo }) })
    },
    // The note of unanswered money is cleared here, once the receipt is known to be saved.
    saved() {
      unanswered.value = undefined
      channel.emit('updateSign')
    },
    async leave() {
      await pause()
      await close()
    },
  })

  return {
    receipt,
    total,
    balance,
    submission,
    isCustomerFixed: computed(() => !!visited.value),
    isBrandFixed,
    readBalance,
    chooseCustomer,
    chooseBrand,
    enter,
    divide,
    reset,
  }
}
