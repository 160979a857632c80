import { toRef } from 'vue'
import { withoutMoney, type LineKind } from '@/domain/bill/lineKind'
import { useLoaded } from './loaded'
import { getCostPricePower, type CostPriceCode } from './rights'

/** Whether the user may see what goods cost on such pages; until that is known he sees nothing of it. */
export function useCostRight(code: CostPriceCode) {
  const right = useLoaded(async () => (await getCostPricePower(code)).allowCostPrice === 'Y', false, {
    name: '权限',
  })
  return {
    isAllowed: toRef(right, 'value'),
    /** Before anything depends on it. */
    answered: right.whenRead,
    /** The lines as he may see them. */
    seen: (line: LineKind) => (right.value ? line : withoutMoney(line)),
  }
}
