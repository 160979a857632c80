import { ref } from 'vue'
import { hasMenuRights } from '@/domain/edition'
import { readPower } from '@/store/session'
import { getBtnPower } from '../rights'

const PRINT = '9'

/** Whether a bill can be printed on its page: newer editions have a right for it in each menu. */
export function usePrintRight() {
  const canPrint = ref(!hasMenuRights(readPower()))
  void getBtnPower().then((ids) => (canPrint.value ||= ids.includes(PRINT)))
  return canPrint
}
