/*
 * Holds the settlement of a unit's debts as one `Collection` value that is replaced, not altered;
 * amounts and differences are computed from it. Typed figures pass through `enter`, which compares
 * what was typed with what the domain functions made of it. An advance takes longer: its brand
 * balances are loaded before it can be spread, and `isAsTyped` waits for that. After an unclear
 * submission `readAnew` brings bills, unit and balances up to date.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { listAdvances, listUnitDebts, matchUnitDebts, type UnitBrand, type UnitDebt } from '@/api/collections'
import { useUnit } from '@/business/collection/unit'
import { useAccounts } from '@/components/settlement/accounts'
import { useCorrections } from '@/components/settlement/corrections'
import { splitAmount } from '@/components/settlement/splitAmount'
import { num } from '@/domain/bill/units'
import {
  advancesRead,
  amountsOf,
  amountTyped,
  billRemoved,
  billsChosen,
  billsRead,
  billTyped,
  differencesOf,
  newCollection,
  spreadAdvances,
  type Collection,
  type DebtRow,
} from '@/domain/settlement/collection'
import { toast } from '@/platform/feedback'
import { bring, hold } from '@/runtime/waiting'
import { useLoaded } from '@/use/loaded'
import { askPage } from '@/use/askPage'

/** Bills of a unit, and the money, advances and discounts that settle them. */
export function useCollecting() {
  const collection = shallowRef(newCollection())
  const amounts = computed(() => amountsOf(collection.value))
  const differences = computed(() => differencesOf(collection.value))
  const accounts = useAccounts()
  /** Whether the amounts are in sight, or only their sum. */
  const isOpen = ref(false)

  /** Money is in cash again once it may be another amount. */
  function change(next: Collection, isReceivedAnew = !next.isMatched) {
    // The collection is set before the accounts hear of it, because `amounts` is computed from it.
    // By default a matched collection leaves the accounts alone; callers that know better pass the
    // second argument.
    collection.value = next
    if (isReceivedAnew) accounts.receive(amounts.value.payAmt)
  }

  function begin(isMatched = collection.value.isMatched) {
    // Starting over clears the money in either mode, so the accounts are told even when the
    // collection is matched.
    change(newCollection(isMatched), true)
  }
  const unit = useUnit({
    menuID: 14,
    hasData: () => collection.value.bills.length > 0,
    changed: () => begin(),
  })

  const { correct, unread } = useCorrections()
  /** After `typed` was entered into `row`; an advance that no longer fits is dropped. */
  function enter(next: Collection, typed: object, row = next as object as Record<string, unknown>) {
    // Figures are compared as numbers. If 120 is typed and the row comes back with 100, the entry
    // wasn't kept and `correct` is called.
    const isKept = Object.entries(typed).every(([field, amount]) => num(row[field]) === num(amount))
    // This is the advance to expect: the typed one, or else the one from before. If it was 200 and
    // typing a discount leaves 150, that is reported too, although the discount itself was kept.
    const { prePayAmt } = { ...collection.value, ...typed }
    if (!isKept || next.prePayAmt !== prePayAmt) correct()
    // In a matched collection only typed money resets the accounts; otherwise each entry does.
    change(next, !next.isMatched || 'payAmt' in typed)
  }

  function withoutAdvance(text: string) {
    correct(text)
    toast(text)
    change({ ...collection.value, prePayAmt: 0, advances: [] })
  }
  // Numbers the loads of balances, so that an answer overtaken by a later entry is ignored.
  let latest = 0
  // The promise of the last advance entered, for `isAsTyped` to wait on.
  let spreading: unknown
  const brandBalances = useLoaded(() => listAdvances(unit.unit!.id), [], { start: 'manual' })
  async function enterAdvance(typed: number) {
    if (!unit.isThere()) return change({ ...collection.value, prePayAmt: 0, advances: [] })
    // An advance above the balance is dropped whole, not cut down: 300 typed against 250 leaves 0.
    if (typed > num(unit.balance?.customerPrePayAmt)) return withoutAdvance('不能大于客户预收')
    // The old shares go at once, since they were spread for another amount.
    enter({ ...amountTyped(collection.value, 'prePayAmt', typed), advances: [] }, { prePayAmt: typed })
    if (!collection.value.prePayAmt) return
    const mine = ++latest
    const isThere = await brandBalances.reload()
    if (mine !== latest) return
    if (isThere) return spreadAdvance()
    withoutAdvance('预收余额读取失败，请重新输入预收金额')
  }
  /** Whether all stands as it was typed. Otherwise the user hears of it. */
  async function isAsTyped() {
    // The brands of an advance may still be on their way.
    await spreading
    const text = unread()
    if (text) toast(text)
    return !text
  }
  /** What counts is the advance as it stands by then. */
  function spreadAdvance() {
    // The amount is read here and not passed in, because other entries may have changed it while
    // the balances loaded. The collection is set without `change`, as shares among brands don't
    // alter the money and its accounts must stay.
    const { prePayAmt } = collection.value
    const advances = prePayAmt ? spreadAdvances(brandBalances.value, prePayAmt) : []
    collection.value = { ...collection.value, advances }
  }

  const brands = shallowRef<readonly UnitBrand[]>([])
  /** Other bills than before. */
  function take(bills: readonly DebtRow[]) {
    isOpen.value = false
    change(billsChosen(collection.value, bills))
  }

  /**
   * After a lost answer or a refusal the bills may be paid and the advance used up: until they have been read anew,
   * nothing goes again.
   */
  const isUnclear = ref(false)
  async function readAnew() {
    // Set before the first wait, so that a submission in the meantime is held back.
    isUnclear.value = true
    const { id: settlementCustomerId, name: settlementCustomerName } = unit.unit!
    // A failed list becomes undefined, unlike an empty one, which says that no bill is open.
    // Without an advance the balances needn't be read, and `true` stands in their place.
    const [open, ...areThere] = await Promise.all([
      listUnitDebts({ settlementCustomerId, settlementCustomerName }, { page: 1, size: 9999 }).catch(
        () => undefined,
      ),
      unit.reload(),
      !collection.value.prePayAmt || brandBalances.reload(),
    ])
    // If one read failed, or the unit was changed meanwhile, the mark stays and the next
    // submission reads again.
    if (!open || !areThere.every(Boolean) || unit.unit?.id !== settlementCustomerId) return
    isUnclear.value = false
    const next = advancesRead(billsRead(collection.value, open), brandBalances.value)
    // Both sums are taken before `change` runs, so this compares new with old; money that is still
    // the same keeps its split.
    change(next, amountsOf(next).payAmt !== amounts.value.payAmt)
  }

  return reactive({
    collection,
    amounts,
    differences,
    accounts,
    unit,
    isOpen,
    isUnclear,
    readAnew,
    brands,

    turnTo(isMatched: boolean) {
      begin(isMatched)
      if (isMatched) isOpen.value = true
    },

    enterAdvance: (typed: number) => (spreading = enterAdvance(typed)),
    isAsTyped,
    enterAmount(field: 'payAmt' | 'discountAmt', typed: number) {
      // Without a unit the entry counts as 0.
      const amount = unit.isThere() ? typed : 0
      enter(amountTyped(collection.value, field, amount), { [field]: amount })
    },
    enterBill(at: number, typed: Parameters<typeof billTyped>[2]) {
      const next = billTyped(collection.value, at, typed)
      // The typed fields are compared with the bill's own row, not with the collection.
      enter(next, typed, next.bills[at]!)
    },
    removeBill: (at: number) => change(billRemoved(collection.value, at)),

    async splitAdvance() {
      // The shares must have arrived and be as typed before they are offered for splitting.
      if (!unit.isThere() || !(await hold(isAsTyped()))) return
      const { prePayAmt: amount, advances } = collection.value
      if (amount <= 0) return toast('预收合计必须大于0')
      const rows = advances.map((row) => ({
        name: row.financialBrandName || '无',
        prePayAmt: num(row.prePayAmt),
        balance: num(row.customerPrePayAmt) || num(row.oldPrePayAmt as string),
        most: Math.max(0, num(row.customerPrePayAmt)),
      }))
      const shares = await splitAmount({
        title: '预收明细',
        textName: '预收款',
        textWord: '综合品牌',
        amount,
        rows,
        columns: [
          { text: '品牌名称', value: 'name' },
          { text: '预收￥', value: 'prePayAmt' },
          { text: '余额￥', value: 'balance' },
        ],
        field: 'prePayAmt',
        restIndex: 0,
        limit: ({ most }) => most,
        defaults: spreadAdvances(advances, amount).map(({ prePayAmt }) => num(prePayAmt)),
      })
      if (!shares) return
      // Shares are matched by position, so `rows` has to keep the order of `advances`.
      const split = advances.map((row, at) => ({ ...row, prePayAmt: shares[at]! }))
      // Only the division among brands changes here, so the accounts aren't told.
      collection.value = { ...collection.value, advances: split }
    },
    splitMoney: () => unit.isThere() && accounts.split(),

    /** The user picks the bills himself. */
    async chooseBills() {
      if (!unit.isThere()) return
      const { id: customerID, name: customerName } = unit.unit!
      const bills = await askPage<UnitDebt[]>(
        '/pages/functions/collect/creditNotes',
        unit.visited ? { type: 1 } : {},
        { selectInfo: ({ data }) => data },
        [
          'selectedOrder',
          { list: [...collection.value.bills], params: { customerID, customerName, ...amounts.value } },
        ],
      )
      if (bills) take(bills)
    },
    /** The server finds the bills for what was typed. */
    async matchBills() {
      if (!unit.isThere()) return
      const { totalAmt, discountAmt, payAmt, prePayAmt } = amounts.value
      if (!totalAmt) return toast('请输入金额')
      const matched = matchUnitDebts({
        ...{ discountAmt, payAmt, prePayAmt },
        financialBrandID: brands.value.map(({ financialBrandID }) => financialBrandID).join(','),
        settlementCustomerId: unit.unit!.id,
        settlementCustomerName: unit.unit!.name,
        customerID: unit.visited?.customerID,
      })
      const found = await bring(matched)
      // Found bills replace the present ones; an empty answer is reported, and no answer leaves
      // all as it was.
      if (found?.length) take(found)
      else if (found) toast('暂未匹配到单据')
    },
  })
}
export type Collecting = ReturnType<typeof useCollecting>
