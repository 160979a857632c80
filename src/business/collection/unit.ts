import { computed, reactive, shallowRef } from 'vue'
import { fetchPayingUnit, fetchUnitBalance, type UnitBrand } from '@/api/collections'
import type { Figure } from '@/domain/bill/units'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { fetchOverlay } from '@/runtime/overlay'
import { usePage } from '@/runtime/page'
import { askPage } from '@/use/askPage'
import { useLoaded } from '@/use/loaded'

/** The shop on whose visit the money is collected. */
export interface VisitedCustomer {
  customerID?: string
  customerName?: string
  arrearAmt?: Figure
}
interface Unit {
  id: string
  name: string
}

interface Options {
  /** The menu that the chooser of units belongs to. */
  menuID: number
  /** Whether something was entered for the former unit. */
  hasData(): boolean
  /** Another one was chosen. */
  changed(): void
}

/** Who settles for a shop, or for several: on a visit that of the visited shop, else whom the user chooses. */
export function useUnit({ menuID, hasData, changed }: Options) {
  const visited = shallowRef<VisitedCustomer>()
  const chosen = shallowRef<Unit>()
  const found = useLoaded<Unit | undefined>(
    async () => {
      const unit = await fetchPayingUnit(visited.value!.customerID!)
      if (!unit.settlementCustomerId) return void toast('该客户没有结算单位，请联系管理员')
      return { id: unit.settlementCustomerId, name: unit.settlementCustomerName }
    },
    undefined,
    { start: 'manual' },
  )
  const unit = computed(() => (visited.value ? found.value : chosen.value))
  const balance = useLoaded<Awaited<ReturnType<typeof fetchUnitBalance>> | undefined>(
    () => fetchUnitBalance(unit.value!.id),
    undefined,
    { start: 'manual' },
  )

  /** Everything that isn't there yet, and the balance as it is now. Tells whether all came. */
  async function reload() {
    return (!!unit.value || (!!visited.value && (await found.reload()))) && balance.reload()
  }

  usePage().channel.on('customerInfo', (customer: VisitedCustomer = {}) => {
    if (!customer.customerID) return
    visited.value = customer
    void reload()
  })

  /** Whether there is one. Otherwise the user hears that he has to choose it; on a visit it is read once more. */
  function isThere() {
    if (unit.value) return true
    if (visited.value) void reload()
    else toast('请先选择结算单位')
    return false
  }

  const QUESTION = '更改结算单位将会清空已选数据，是否继续此操作？'
  async function choose() {
    if (visited.value) return
    const mayClear =
      !unit.value || !hasData() || (await confirm({ title: '操作', text: QUESTION, closeOnOverlay: false }))
    if (!mayClear) return
    const next = await askPage<Unit>(
      '/pages/functions/customerListNew',
      { isSettlement: 1, menuID },
      { uploadPageTwo: ({ id, data: name }) => ({ id, name }) },
    )
    if (!next?.name) return
    chosen.value = next
    // What the former unit owes is not this one's.
    balance.value = undefined
    changed()
    void reload()
  }

  return reactive({
    visited,
    unit,
    balance: computed(() => balance.value),
    isFailed: computed(() => found.isFailed || balance.isFailed),
    isThere,
    reload,
    choose,
  })
}

export type UnitChoice = ReturnType<typeof useUnit>

/** Lets the user tick financial brands of a unit; `balance` is what stands beside them. */
export const chooseBrands = (options: {
  unitID: string
  chosen: readonly UnitBrand[]
  balance: 'arrearAmt' | 'prePayAmt'
  size?: number
}) => fetchOverlay<UnitBrand[]>(() => import('./BrandSheet.vue'), options)
