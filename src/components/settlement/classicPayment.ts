import { computed, shallowRef } from 'vue'
import { fetchPayMethod } from '@/api/salesOrders'
import { fetchPayBalance } from '@/api/settlement'
import { isSuccess, renewing, ServerFailure, unlessLost } from '@/common/request'
import { num, type Figure } from '@/domain/bill/units'
import { hasMenuRights } from '@/domain/edition'
import type { Tail } from '@/domain/settlement/amounts'
import type { ClassicPart, Priority } from '@/domain/settlement/classicParts'
import {
  discountTyped,
  listText,
  newClassicSettlement,
  partTyped,
  prioritised,
  rateTyped,
  resumed,
  settlementFields,
  tailLeftOff,
  type ClassicSettlement,
  type DraftPayment,
  type PayBalance,
  type SettlementRights,
} from '@/domain/settlement/classicSettlement'
import type { MoneySplit } from '@/domain/settlement/moneySplit'
import type { BrandRow } from '@/domain/settlement/payment'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { getPower } from '@/store/session'
import { useLoaded } from '@/use/loaded'
import { useCorrections } from './corrections'

/** Whose bill it is, and its goods, on which the balances of the brands depend. */
export interface SettledBill {
  customerID: string
  saleList: readonly object[]
  returnList?: readonly object[]
}

/** The letters by which the server knows how a customer usually pays. */
const PRIORITIES: Record<string, Priority> = { C: 2, D: 1 }

/** What the settlement of a bill depends on. */
interface Terms {
  balance: PayBalance
  rights: SettlementRights & { brandArrear?: string }
  /** How the partner usually pays, as the server knows it. */
  method?: string
  /** The bill goes on from a draft. */
  draft?: DraftPayment
}

async function customerTerms({ customerID, saleList, returnList }: SettledBill): Promise<Terms> {
  const goods = {
    saleItemList: listText(saleList),
    ...(returnList && { returnItemList: listText(returnList) }),
  }
  const [balance, answer] = await Promise.all([fetchPayBalance({ customerID, ...goods }), getPower()])
  if (!isSuccess(answer)) throw new ServerFailure(answer)
  const rights = answer.data
  const hasAmount = saleList.length || returnList?.length
  // Where the server doesn't tell, the bill is paid at once. A lost answer must not say that money was received.
  const method = !hasMenuRights(rights)
    ? rights.payMethod
    : hasAmount && (await fetchPayMethod(customerID).catch(unlessLost('')))
  return { balance, rights, method: method || '' }
}

/** The settlement of one of the older bills with a customer. */
export const useClassicPayment = (bill: SettledBill) => usePartPayment(() => customerTerms(bill))

/** The parts of a payment, and all that the user does about them. */
export function usePartPayment(loadTerms: () => Promise<Terms>) {
  const settlement = shallowRef(newClassicSettlement(0))
  const change = (next: ClassicSettlement) => void (settlement.value = next)

  async function load() {
    const { balance, rights, method = '', draft } = await loadTerms()
    const known = { ...settlement.value, balance, rights }
    change(draft ? resumed(known, draft) : prioritised(known, PRIORITIES[method] ?? 0))
    return rights
  }
  const rights = useLoaded(load, undefined, { start: 'manual' })

  const { correct, unread } = useCorrections()
  function take({ settlement: next, problem }: { settlement: ClassicSettlement; problem?: string }) {
    change(next)
    if (!problem) return
    toast(problem)
    correct(problem)
  }
  function enterPart(part: ClassicPart, typed: Figure) {
    // An advance or a debt may not reach that far: the rest is paid with money.
    const next = partTyped(settlement.value, part, typed)
    if (next.settlement.parts[part] !== num(typed)) correct()
    take(next)
  }

  /** A page that divides one of the parts further. */
  async function divide<A>(route: string, answer: string, taken: (answer: A) => void) {
    const page = await navigateTo(`/pages/functions/${route}`, {}, { [answer]: taken })
    const { balance } = settlement.value
    page.emit('defaultParams', { ...settlementFields(settlement.value), list: balance.balanceDetailList })
  }
  const divideBrands = (route: string, answer: string) =>
    divide<{ list: BrandRow[] }>(route, answer, ({ list }) =>
      change({ ...settlement.value, balance: { ...settlement.value.balance, balanceDetailList: list } }),
    )

  return {
    settlement,
    /** What the enterprise allows; nothing until all is read that the settlement depends on. */
    rights,
    isReady: computed(() => !!rights.value),
    begin(signed: number, isRefund?: boolean) {
      change(newClassicSettlement(signed, isRefund))
      void rights.reload()
    },

    /** Why the bill can't go yet. After a failure the tap reads again. */
    check(): string | undefined {
      if (rights.value) return unread()
      if (!rights.isFailed) return '正在读取余额，请稍候'
      void renewing(rights.reload)
      return '余额读取失败，正在重新读取'
    },

    enterDiscount: (typed: Figure) => take(discountTyped(settlement.value, typed)),
    enterRate: (typed: Figure) => take(rateTyped(settlement.value, typed)),
    leaveTailOff: (tail: Tail) => change(tailLeftOff(settlement.value, tail)),
    prioritise: (priority: Priority) => change(prioritised(settlement.value, priority)),
    enterPart,

    divideMoney: () =>
      divide<MoneySplit>('paymentWay', 'wayInfo', (split) => change({ ...settlement.value, ...split })),
    divideDebts: () => divideBrands('arrearsDetail', 'arrearInfo'),
    divideAdvances: () => divideBrands('collectDetail', 'collectInfo'),

    /** The payment as the older saves take it. */
    fields: () => ({
      ...settlementFields(settlement.value),
      brandArrearAndPrepayList: listText(settlement.value.balance.balanceDetailList),
    }),
  }
}

export type ClassicPayment = ReturnType<typeof usePartPayment>
