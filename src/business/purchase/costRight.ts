import { computed, shallowRef } from 'vue'
import { withoutMoney } from '@/domain/bill/lineKind'
import { getCostPricePower } from '@/use/rights'
import type { PurchaseKind } from './kinds'

/** Whether the user may see what goods cost; until that is known he sees nothing of it. */
export function useCostRight(kind: PurchaseKind) {
  const isAllowed = shallowRef(false)
  const asked = getCostPricePower(kind.costRight).then(
    ({ allowCostPrice }) => (isAllowed.value = allowCostPrice === 'Y'),
  )
  return {
    isAllowed,
    /** Before anything depends on it. */
    answered: () => asked,
    line: computed(() => (isAllowed.value ? kind.line : withoutMoney(kind.line))),
  }
}
