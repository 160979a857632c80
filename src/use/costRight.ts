import { shallowRef } from 'vue'
import { withoutMoney, type LineKind } from '@/domain/bill/lineKind'
import { getCostPricePower, type CostPriceCode } from './rights'

/** Whether the user may see what goods cost on such pages; until that is known he sees nothing of it. */
export function useCostRight(code: CostPriceCode) {
  const isAllowed = shallowRef(false)
  const asked = getCostPricePower(code).then(
    ({ allowCostPrice }) => (isAllowed.value = allowCostPrice === 'Y'),
  )
  return {
    isAllowed,
    /** Before anything depends on it. */
    answered: () => asked,
    /** The lines as he may see them. */
    seen: (line: LineKind) => (isAllowed.value ? line : withoutMoney(line)),
  }
}
