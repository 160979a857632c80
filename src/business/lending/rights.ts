import { ref } from 'vue'
import { mayDo } from '@/domain/bill/billMenu'
import { hasMenuRights } from '@/domain/edition'
import { readPower } from '@/store/session'
import { getBtnPower } from '@/use/rights'

/** What the page of a bill hears of its menu: those words that the user may do. */
export async function menuOf(words: readonly string[]): Promise<{ operationMenu?: string[] }> {
  const rights = await getBtnPower(1)
  const context = { rights, power: readPower() }
  return words.length ? { operationMenu: words.filter((word) => mayDo(word, context, ['isAllowRed'])) } : {}
}

const PRINT = '9'

/** Whether the bills can be printed: newer editions have a right for it. */
export function usePrintRight() {
  const canPrint = ref(!hasMenuRights(readPower()))
  void getBtnPower().then((ids) => (canPrint.value ||= ids.includes(PRINT)))
  return canPrint
}
