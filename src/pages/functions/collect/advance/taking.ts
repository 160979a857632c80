/*
 * Keeps what a unit pays in advance as one list of brand rows, from which the sums are computed.
 * Choosing, typing and removing all go through `change`, which replaces the list and tells the
 * accounts when the money differs. The submission shares these rows: `problem` looks them over,
 * and `send` turns them into the request together with the accounts' own fields.
 */
import { computed, reactive, shallowRef } from 'vue'
import { saveUnitAdvance } from '@/api/advances'
import { listUnitBrands, type UnitBrand } from '@/api/collections'
import { chooseBrands, useUnit } from '@/business/collection/unit'
import { useUnitSubmit } from '@/business/collection/unitSubmit'
import { useAccounts } from '@/components/settlement/accounts'
import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { sumOf } from '@/domain/settlement/amounts'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { readUser } from '@/store/session'

/** What a unit pays in advance under a brand: in money, and as a discount that it is given. */
export interface BrandRow extends UnitBrand {
  payAmt: Figure
  discountAmt: Figure
}
/** The server may have amounts for it already. */
const newRow = (brand: Partial<BrandRow> & UnitBrand) => ({
  ...brand,
  checked: true,
  payAmt: brand.payAmt ?? 0,
  discountAmt: brand.discountAmt ?? 0,
})
/**
 * A row with 80 in money and 20 as a discount totals 100; `problem` refuses a row for which this
 * is 0.
 */
export const totalOf = ({ payAmt, discountAmt }: BrandRow) => toFixedRe(num(payAmt) + num(discountAmt))

const ALL = { page: 1, size: 9999 }
const QUESTION = '更改财务品牌将会清空录入金额，是否继续此操作？'

export function useTaking() {
  const rows = shallowRef<readonly BrandRow[]>([])
  const payAmt = computed(() => sumOf(rows.value, (row) => row.payAmt))
  const discountAmt = computed(() => sumOf(rows.value, (row) => row.discountAmt))
  const total = computed(() => toFixedRe(payAmt.value + discountAmt.value))

  const accounts = useAccounts()
  /** Money that is another amount now is in cash again. */
  function change(next: readonly BrandRow[]) {
    // The rows go first, because `payAmt` is computed from them. Moving 50 from one brand to
    // another leaves the sum alike, so a split over accounts survives, as it does when only a
    // discount is typed.
    rows.value = next
    if (payAmt.value !== accounts.amount.value) accounts.receive(payAmt.value)
  }
  // Rows belong to the unit they were entered for, so another unit starts with none.
  const unit = useUnit({ menuID: 49, hasData: () => rows.value.length > 0, changed: () => change([]) })

  /** The amounts stay, the balances beside them are read anew. */
  async function renewBalances() {
    // A failed read counts as an empty list: the balances become undefined, but the typed amounts
    // stay and `readAnew` isn't rejected by it.
    const brands = await listUnitBrands(unit.unit!.id, ALL).catch(() => [])
    const balances = new Map(brands.map((brand) => [brand.financialBrandID, brand.prePayAmt]))
    rows.value = rows.value.map((row) => ({ ...row, prePayAmt: balances.get(row.financialBrandID) }))
  }

  function problem(): string | undefined {
    if (!unit.unit) return '请先选择结算单位'
    if (!rows.value.length) return '请先选择品牌'
    if (rows.value.some((row) => !totalOf(row))) return '请填写[实收金额]或[折扣分摊]'
    if (!readUser()?.id) return '经手人获取失败。'
    // An advance that consists of discounts alone brings no money, so its accounts aren't checked.
    return payAmt.value ? accounts.check() : undefined
  }
  const submission = useUnitSubmit({
    unit,
    check: problem,
    total: () => total.value,
    readAnew: () => Promise.all([unit.reload(), renewBalances()]),
    page: '/pages/functions/collect/advanceDetails',
    send(fields) {
      // The assertions here and on the unit rest on `problem`, which stops without a user or a
      // unit.
      const { id: handleID, userName: handleName } = readUser()!
      return saveUnitAdvance({
        ...fields,
        settlementCustomerName: unit.unit!.name,
        discountAmt: discountAmt.value,
        payAmt: payAmt.value,
        detail: rows.value.map((row) => ({ ...row, totalAmt: totalOf(row) })),
        payList: accounts.fields(),
        ...{ handleID, handleName },
        type: 2,
      })
    },
  })

  const taking = reactive({
    unit,
    rows,
    payAmt,
    discountAmt,
    total,
    accounts: accounts.rows,

    async chooseBrands() {
      if (!unit.isThere()) return
      const isSure =
        !rows.value.length || (await confirm({ title: '操作', text: QUESTION, closeOnOverlay: false }))
      // The question is skipped while there are no rows, since nothing could be lost.
      if (!isSure) return
      const brands = await chooseBrands({
        unitID: unit.unit!.id,
        chosen: rows.value,
        balance: 'prePayAmt',
        size: ALL.size,
      })
      // Without an answer from the choice the present rows stay as they are.
      if (brands) change(brands.map(newRow))
    },
    enter: (at: number, typed: Partial<Pick<BrandRow, 'payAmt' | 'discountAmt'>>) =>
      change(rows.value.map((row, index) => (index === at ? { ...row, ...typed } : row))),
    remove: (at: number) => change(rows.value.filter((_, index) => index !== at)),

    splitMoney() {
      if (!unit.isThere()) return
      if (payAmt.value <= 0) return toast('实收合计必须大于0')
      return accounts.split()
    },
  })
  return { taking, submission }
}
