import type { TransferRow } from '@/api/transfers'
import type { MenuContext } from '@/domain/bill/billMenu'
import { hasMenuRights } from '@/domain/edition'

/** By status, in older editions, which have no rights for each menu. */
const WORDS: Partial<Record<string, string[]>> = { A: ['复制', '作废', '编辑', '审核'], B: ['复制', '红冲'] }

/** What the user may do with a transfer. Whoever may copy one may also change it while it is open. */
export function transferMenu({ billStatus }: TransferRow, { rights, power }: MenuContext): string[] {
  const words = WORDS[billStatus] ?? ['复制']
  return hasMenuRights(power)
    ? words.filter((word) => rights.includes(word === '编辑' ? '复制' : word))
    : words.filter((word) => word !== '红冲' || power.isAllowRed !== 'N')
}
