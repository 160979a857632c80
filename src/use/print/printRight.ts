import { computed } from 'vue'
import { hasMenuRights } from '@/domain/edition'
import { readPower } from '@/store/session'
import { useRights } from '../rights'

const PRINT = '9'

/** Whether a bill can be printed on its page: newer editions have a right for it in each menu. */
export function usePrintRight() {
  const rights = useRights()
  return computed(() => !hasMenuRights(readPower()) || rights.value.includes(PRINT))
}
